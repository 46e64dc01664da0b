// The entries of a drop-down list or of a group of radio buttons, and the index of the selected entry.
#pragma once

#include "ui/framework/controls/Choice.h"

#include <vector>

class CChoiceCollection
{
public:
    int AddChoice(const CChoice& choice); // Returns the index of the new choice.
    const CChoice& GetChoice(int index) const;
    int GetCount() const { return static_cast<int>(m_choices.size()); }
    void Clear() { m_choices.clear(); } // Does not reset the selected index.

    // The selected index is -1 if nothing is selected. GetChoice and GetSelectedChoice return an empty choice if the
    // index is out of range.
    int GetSelectedIndex() const { return m_selectedIndex; }
    const CChoice& GetSelectedChoice() const { return GetChoice(m_selectedIndex); }
    void SetSelectedIndex(int index) { m_selectedIndex = index; }
    void SelectIndex(int index); // Has no effect if `index` is too large.

    // Both functions select the first choice with this tag and return its index. If there is none, they return -1, and
    // SelectByTag clears the selection, while TrySelectByTag keeps it.
    int SelectByTag(std::u16string_view tag);
    int TrySelectByTag(std::u16string_view tag);

    // Compares the choices and their order, but not which one is selected.
    friend bool operator==(const CChoiceCollection& left, const CChoiceCollection& right)
    {
        return left.m_choices == right.m_choices;
    }

private:
    std::vector<CChoice> m_choices;
    int m_selectedIndex = -1;
};
