/*
 * Maps interface ids to functions that create proxies, and answers QueryInterface() calls that a
 * proxy cannot answer itself. Such a query runs on the object's thread, where the pointer found is
 * wrapped in a RemoteObject; the calling thread then turns that into a pointer of its own.
 */
#include "platform/Proxy.h"

#include <map>
#include <mutex>

namespace {

// Deliberately never destroyed: detached threads may still need the table after main has returned.
struct Table
{
    std::mutex mutex; // Guards `factories`.
    std::map<GUID, Proxies::Factory> factories;
};

Table& GetTable()
{
    // Created on first use, because ProxyRegistration constants in other source files may register
    // before this file's globals are initialized.
    static Table& table = *new Table;
    return table;
}

Proxies::Factory FindFactory(const GUID& interfaceId)
{
    Table& table = GetTable();
    const std::lock_guard lock(table.mutex);
    const auto found = table.factories.find(interfaceId);
    return found == table.factories.end() ? nullptr : found->second;
}

// Proxy<IDispatch> does not need to forward any calls, because the methods of IDispatch return E_NOTIMPL in all our
// objects.
const ProxyRegistration<Proxy<IUnknown>, Proxy<IDispatch>> c_proxies;

} // namespace

void Proxies::AddFactory(const GUID& interfaceId, Factory factory)
{
    Table& table = GetTable();
    const std::lock_guard lock(table.mutex);
    // A later registration for the same interface replaces the earlier one.
    table.factories[interfaceId] = factory;
}

bool Proxies::HasProxyClass(const GUID& interfaceId) { return FindFactory(interfaceId) != nullptr; }

ComPtr<IUnknown> Proxies::CreateProxy(const std::shared_ptr<RemoteObject>& remote)
{
    // The interface must have a factory. RemoteObject::FromObject() checks this before it exports
    // an object.
    return FindFactory(remote->InterfaceId())(remote);
}

HRESULT Proxies::QueryInterface(std::shared_ptr<RemoteObject> remote, const GUID& id, void** object)
try {
    *object = nullptr;
    if (!HasProxyClass(id)) return E_NOINTERFACE;

    struct Query
    {
        const GUID& id;
        std::shared_ptr<RemoteObject> result;
    } query{id, nullptr};
    // Captures nothing, so that it converts to the plain function pointer Work; its data travels
    // through `context`.
    const auto runQuery = [](void* context, IUnknown* queried) {
        Query& thisQuery = *static_cast<Query*>(context);
        void* found = nullptr;
        const HRESULT result = queried->QueryInterface(thisQuery.id, &found);
        if (Failed(result)) return result;
        const auto other = ComPtr<IUnknown>::Adopt(static_cast<IUnknown*>(found));
        thisQuery.result = RemoteObject::FromObject(other.Get(), thisQuery.id);
        return S_OK;
    };
    // If the query fails, `query.result` stays null and the caller gets a null pointer.
    const HRESULT result = remote->RunOnObjectThread(runQuery, &query);
    *object = RemoteObject::GetForCurrentThread(query.result).Detach();
    return result;
} catch (...) {
    return ResultOfCurrentException();
}
