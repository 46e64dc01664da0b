// The choices of a drop-down list or a group of radio buttons, and the index of the selected choice.
#pragma once

#include "ui/framework/controls/Choice.h"

#include <vector>

class CChoiceCollection
{
public:
    int AddChoice(const CChoice& choice);      // Returns the index of the new choice.
    const CChoice& GetChoice(int index) const; // Returns an empty choice if `index` is out of range.
    int GetCount() const { return static_cast<int>(m_choices.size()); }

    // Removes all choices but keeps the selected index. Call SetSelectedIndex(-1) to clear the selection as well.
    void Clear() { m_choices.clear(); }

    int GetSelectedIndex() const { return m_selectedIndex; }                        // -1 if nothing is selected.
    const CChoice& GetSelectedChoice() const { return GetChoice(m_selectedIndex); } // Empty if nothing is selected.
    void SetSelectedIndex(int index) { m_selectedIndex = index; }

    // Selects the choice at `index`. Does nothing if `index` is too large.
    void SelectIndex(int index);

    // Both functions return -1 if no choice has this tag. In that case, SelectByTag() also clears the selection.
    int SelectByTag(std::u16string_view tag);
    int TrySelectByTag(std::u16string_view tag);

    // Compares the choices, but not which choice is selected.
    friend bool operator==(const CChoiceCollection& left, const CChoiceCollection& right)
    {
        return left.m_choices == right.m_choices;
    }

private:
    std::vector<CChoice> m_choices;
    int m_selectedIndex = -1;
};
