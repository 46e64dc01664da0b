#include "platform/InterfaceTable.h"

#include "platform/RemoteObject.h"

#include <map>
#include <mutex>

namespace {

// The table is never destroyed, because detached threads may still use it after main() returns.
struct Table
{
    std::mutex mutex; // Guards the members below.
    // The registered objects, keyed by cookie.
    std::map<std::uint32_t, std::shared_ptr<RemoteObject>> entries;
    std::uint32_t lastCookie = 0;
};

Table& GetTable()
{
    static Table& table = *new Table;
    return table;
}

} // namespace

std::uint32_t InterfaceTable::Register(IUnknown* object, const GUID& interfaceId)
{
    if (!object) throw ComError(E_POINTER, {});
    const std::shared_ptr<RemoteObject> remote = RemoteObject::FromObject(object, interfaceId);

    Table& table = GetTable();
    const std::lock_guard lock(table.mutex);
    do
        ++table.lastCookie;
    while (table.lastCookie == 0 || table.entries.contains(table.lastCookie));
    table.entries.emplace(table.lastCookie, remote);
    return table.lastCookie;
}

ComPtr<IUnknown> InterfaceTable::Get(std::uint32_t cookie, const GUID& interfaceId)
{
    std::shared_ptr<RemoteObject> remote;
    {
        Table& table = GetTable();
        const std::lock_guard lock(table.mutex);
        const auto found = table.entries.find(cookie);
        if (found == table.entries.end()) return nullptr;
        remote = found->second;
    }
    const ComPtr<IUnknown> object = RemoteObject::GetForCurrentThread(remote);
    if (interfaceId == remote->InterfaceId()) return object;

    void* other = nullptr;
    if (Failed(object->QueryInterface(interfaceId, &other))) return nullptr;
    return ComPtr<IUnknown>::Adopt(static_cast<IUnknown*>(other));
}

void InterfaceTable::Revoke(std::uint32_t cookie)
{
    // Declared before `lock`, so that the object is released after the mutex is unlocked. The object's destructor may
    // call Revoke(), which locks the same mutex.
    std::shared_ptr<RemoteObject> remote;
    Table& table = GetTable();
    const std::lock_guard lock(table.mutex);
    const auto found = table.entries.find(cookie);
    if (found == table.entries.end()) return;
    remote = std::move(found->second);
    table.entries.erase(found);
}
