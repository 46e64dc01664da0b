#include "platform/Proxy.h"

#include <map>
#include <mutex>

namespace {

// Never destroyed, because detached threads may still use the table after main has returned.
struct Table
{
    std::mutex mutex; // Guards `factories`.
    std::map<GUID, Proxies::Factory> factories;
};

Table& GetTable()
{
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

// Proxy<IDispatch> does not forward the methods of IDispatch, because they always return E_NOTIMPL.
const ProxyRegistration<Proxy<IUnknown>, Proxy<IDispatch>> c_proxies;

} // namespace

void Proxies::Add(const GUID& interfaceId, Factory factory)
{
    Table& table = GetTable();
    const std::lock_guard lock(table.mutex);
    table.factories[interfaceId] = factory;
}

bool Proxies::Has(const GUID& interfaceId) { return FindFactory(interfaceId) != nullptr; }

ComPtr<IUnknown> Proxies::Make(const std::shared_ptr<RemoteObject>& remote)
{
    return FindFactory(remote->InterfaceId())(remote);
}

HRESULT Proxies::QueryInterface(std::shared_ptr<RemoteObject> remote, const GUID& id, void** object)
try {
    *object = nullptr;
    if (!Has(id)) return E_NOINTERFACE;

    struct Question
    {
        const GUID& id;
        std::shared_ptr<RemoteObject> answer;
    } question{id, nullptr};
    const auto ask = [](void* context, IUnknown* asked) {
        Question& asking = *static_cast<Question*>(context);
        void* found = nullptr;
        const HRESULT result = asked->QueryInterface(asking.id, &found);
        if (Failed(result)) return result;
        const auto answer = ComPtr<IUnknown>::Adopt(static_cast<IUnknown*>(found));
        asking.answer = RemoteObject::FromObject(answer.Get(), asking.id);
        return S_OK;
    };
    const HRESULT result = remote->Call(ask, &question);
    *object = RemoteObject::GetForCurrentThread(question.answer).Detach();
    return result;
} catch (...) {
    return ResultOfCurrentException();
}
