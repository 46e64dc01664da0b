// The entries of a list or of a group of options, and which one is selected.
#pragma once

#include "ui/framework/controls/Choice.h"

#include <vector>

class CChoiceCollection
{
public:
    int AddChoice(const CChoice& choice); // Gives its index.
    const CChoice& GetChoice(int index) const;
    int GetCount() const { return static_cast<int>(m_choices.size()); }
    void Clear() { m_choices.clear(); } // The selected index stays.

    // Without a selection the index is -1 and the choice an empty one, as for any other index beyond the ends.
    int GetSelectedIndex() const { return m_selectedIndex; }
    const CChoice& GetSelectedChoice() const { return GetChoice(m_selectedIndex); }
    void SetSelectedIndex(int index) { m_selectedIndex = index; }
    void SelectIndex(int index); // Unless it is beyond the last one.

    // The first choice with this tag: gives its index, or -1.
    int SelectByTag(std::u16string_view tag); // Nothing is selected if there is none.
    int TrySelectByTag(std::u16string_view tag);

    // The same choices in the same order, whatever is selected.
    friend bool operator==(const CChoiceCollection& left, const CChoiceCollection& right)
    {
        return left.m_choices == right.m_choices;
    }

private:
    std::vector<CChoice> m_choices;
    int m_selectedIndex = -1;
};
