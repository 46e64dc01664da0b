#include "DeviceModel/parameters/Parameters.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"

#include <algorithm>

namespace {
// The key is CParameters::m_registryId. Don't use this map in ~CParameters(): when the process exits, the map may
// already have been destroyed.
thread_local std::map<std::uint64_t, IVirtualMemory*> t_selectedStores;

// Never reuse an id: t_selectedStores keeps the entries of destroyed CParameters objects, and a new object with an old
// id would use the old entry.
std::uint64_t CreateRegistryId()
{
    static std::atomic<std::uint64_t> last = 0;
    return ++last;
}

// Store names are not unique. If several stores match, the one with the lowest id wins.
template <typename Stores>
auto& FindStoreByName(const Stores& stores, const Text& name)
{
    const auto found = std::ranges::find(stores, name, [](const auto& entry) { return entry.second->GetName(); });
    if (found == stores.end()) ThrowLocalizedError(u"UNKNOWN_VIRTUAL_MEMORY");
    return *found;
}
} // namespace

CParameters::CParameters() : m_registryId(CreateRegistryId()) {}

bool CParameters::AddVirtualMemory(IVirtualMemory& store, std::uint32_t storeId)
{
    if (!m_stores.try_emplace(storeId, &store).second) return false;
    store.SetParent(this);
    store.SetID(storeId);
    return true;
}

IVirtualMemory& CParameters::SelectVirtualMemory(std::uint32_t storeId)
{
    return SelectStore(GetVirtualMemory(storeId));
}

IVirtualMemory& CParameters::SelectVirtualMemoryByName(const IVirtualMemory& store)
{
    return SelectStore(*FindStoreByName(m_stores, store.GetName()).second);
}

IVirtualMemory* CParameters::GetActiveVirtualMemory() const
{
    const auto selected = t_selectedStores.find(m_registryId);
    return selected == t_selectedStores.end() ? m_defaultStore.load() : selected->second;
}

std::uint32_t CParameters::GetActiveVirtualMemoryID() const
{
    return FindStoreByName(m_stores, GetActiveStore().GetName()).first;
}

IVirtualMemory& CParameters::GetVirtualMemory(std::uint32_t storeId) const
{
    const auto found = m_stores.find(storeId);
    if (found == m_stores.end()) ThrowLocalizedError(u"UNKNOWN_VIRTUAL_MEMORY");
    return *found->second;
}

bool CParameters::WasBeforeImageApplied(std::uint32_t storeId) const
{
    const std::lock_guard lock(m_lock);
    return GetVirtualMemory(storeId).GetBufferAdministration().WasBeforeImageApplied();
}

IVirtualMemory& CParameters::GetActiveStore() const
{
    IVirtualMemory* const active = GetActiveVirtualMemory();
    if (!active) ThrowLocalizedError(u"UNKNOWN_VIRTUAL_MEMORY");
    return *active;
}

IVirtualMemory& CParameters::SelectStore(IVirtualMemory& store)
{
    t_selectedStores[m_registryId] = &store;
    IVirtualMemory* none = nullptr;
    m_defaultStore.compare_exchange_strong(none, &store);
    return store;
}
