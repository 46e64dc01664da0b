#include "DeviceModel/descriptions/MenuItem.h"

#include <algorithm>

IMenuItem* CMenuItemBase::GetChildMenu(std::uint32_t index) const
{
    return index < m_childMenus.size() ? m_childMenus[index].get() : nullptr;
}

const MenuEntry* CMenuItemBase::GetEntry(std::uint32_t index) const
{
    return index < m_entries.size() ? &m_entries[index] : nullptr;
}

const MenuEntry* CMenuItemBase::FindEntry(std::uint32_t parameterId) const
{
    const auto found = std::ranges::find(m_entries, parameterId, &MenuEntry::parameterId);
    return found != m_entries.end() ? &*found : nullptr;
}
