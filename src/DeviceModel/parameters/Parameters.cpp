#include "DeviceModel/parameters/Parameters.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"

#include <algorithm>

namespace {
// What this thread has selected, by the numbers of the registries. Unlike an address, a number never comes back, so the
// selection of a registry that has ended may stay. It must: at the end of the process this may have ended first.
thread_local std::map<std::uint64_t, IVirtualMemory*> t_selected;

std::uint64_t NextNumber()
{
    static std::atomic<std::uint64_t> last = 0;
    return ++last;
}

// The store with the lowest id of those that have the name.
template <typename Stores>
auto& FindNamesake(const Stores& stores, const Text& name)
{
    const auto found = std::ranges::find(stores, name, [](const auto& entry) { return entry.second->GetName(); });
    if (found == stores.end()) ThrowLanguageText(u"UNKNOWN_VIRTUAL_MEMORY");
    return *found;
}
} // namespace

CParameters::CParameters() : m_number(NextNumber()) {}

bool CParameters::AddVirtualMemory(IVirtualMemory& store, std::uint32_t id)
{
    if (!m_stores.try_emplace(id, &store).second) return false;
    store.SetParent(this);
    store.SetID(id);
    return true;
}

IVirtualMemory& CParameters::SelectVirtualMemory(std::uint32_t id) { return Select(GetVirtualMemory(id)); }

IVirtualMemory& CParameters::SelectVirtualMemoryByName(const IVirtualMemory& namesake)
{
    return Select(*FindNamesake(m_stores, namesake.GetName()).second);
}

IVirtualMemory* CParameters::GetActiveVirtualMemory() const
{
    const auto selected = t_selected.find(m_number);
    return selected == t_selected.end() ? m_first.load() : selected->second;
}

std::uint32_t CParameters::GetActiveVirtualMemoryID() const { return FindNamesake(m_stores, Active().GetName()).first; }

IVirtualMemory& CParameters::GetVirtualMemory(std::uint32_t id) const
{
    const auto found = m_stores.find(id);
    if (found == m_stores.end()) ThrowLanguageText(u"UNKNOWN_VIRTUAL_MEMORY");
    return *found->second;
}

bool CParameters::WasBeforeImageApplied(std::uint32_t id) const
{
    const std::lock_guard lock(m_lock);
    return GetVirtualMemory(id).GetBufferAdministration().WasBeforeImageApplied();
}

IVirtualMemory& CParameters::Active() const
{
    IVirtualMemory* const active = GetActiveVirtualMemory();
    if (!active) ThrowLanguageText(u"UNKNOWN_VIRTUAL_MEMORY");
    return *active;
}

IVirtualMemory& CParameters::Select(IVirtualMemory& store)
{
    t_selected[m_number] = &store;
    IVirtualMemory* none = nullptr;
    m_first.compare_exchange_strong(none, &store);
    return store;
}
