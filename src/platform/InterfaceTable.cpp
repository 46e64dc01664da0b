#include "platform/InterfaceTable.h"

#include "platform/RemoteObject.h"

#include <map>
#include <mutex>

namespace {

// Never destroyed, as detached threads may outlive main.
struct Table
{
    std::mutex mutex; // Guards the members below.
    std::map<std::uint32_t, std::shared_ptr<RemoteObject>> entries;
    std::uint32_t last = 0;
};

Table& TheTable()
{
    static Table& table = *new Table;
    return table;
}

} // namespace

std::uint32_t InterfaceTable::Register(IUnknown* object, const GUID& interfaceId)
{
    if (!object) throw ComError(E_POINTER, {});
    const std::shared_ptr<RemoteObject> remote = RemoteObject::Of(object, interfaceId);

    Table& table = TheTable();
    const std::lock_guard lock(table.mutex);
    do
        ++table.last;
    while (table.last == 0 || table.entries.contains(table.last));
    table.entries.emplace(table.last, remote);
    return table.last;
}

ComPtr<IUnknown> InterfaceTable::Get(std::uint32_t cookie, const GUID& interfaceId)
{
    std::shared_ptr<RemoteObject> remote;
    {
        Table& table = TheTable();
        const std::lock_guard lock(table.mutex);
        const auto found = table.entries.find(cookie);
        if (found == table.entries.end()) return nullptr;
        remote = found->second;
    }
    const ComPtr<IUnknown> object = RemoteObject::Here(remote);
    if (interfaceId == remote->InterfaceId()) return object;

    void* other = nullptr;
    if (Failed(object->QueryInterface(interfaceId, &other))) return nullptr;
    return ComPtr<IUnknown>::Adopt(static_cast<IUnknown*>(other));
}

void InterfaceTable::Revoke(std::uint32_t cookie)
{
    std::shared_ptr<RemoteObject> remote; // Let go without the lock.
    Table& table = TheTable();
    const std::lock_guard lock(table.mutex);
    const auto found = table.entries.find(cookie);
    if (found == table.entries.end()) return;
    remote = std::move(found->second);
    table.entries.erase(found);
}
