/*
 * Keeps a list of choices and the index of the selected one, where -1 means no selection.
 */
#include "ui/framework/controls/ChoiceCollection.h"

#include <algorithm>

int CChoiceCollection::AddChoice(const CChoice& choice)
{
    m_choices.push_back(choice);
    return GetCount() - 1;
}

const CChoice& CChoiceCollection::GetChoice(int index) const
{
    static const CChoice none(true);
    return index >= 0 && index < GetCount() ? m_choices[static_cast<std::size_t>(index)] : none;
}

void CChoiceCollection::SelectIndex(int index)
{
    // An index past the end keeps the current selection.
    if (index < GetCount()) m_selectedIndex = index;
}

int CChoiceCollection::SelectByTag(std::u16string_view tag)
{
    // Cleared first, so an unknown tag leaves nothing selected, whereas TrySelectByTag() alone
    // would keep the old selection.
    m_selectedIndex = -1;
    return TrySelectByTag(tag);
}

int CChoiceCollection::TrySelectByTag(std::u16string_view tag)
{
    // If tags repeat, the first match wins.
    const auto found = std::ranges::find(m_choices, tag, &CChoice::GetTag);
    if (found == m_choices.end()) return -1;
    return m_selectedIndex = static_cast<int>(found - m_choices.begin());
}
