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

    // Selects a choice, or clears the selection if `index` is -1. Does nothing if `index` is too large.
    void SelectIndex(int index);

    // Selects the first choice with this tag. If there is none, clears the selection and returns -1.
    int SelectByTag(std::u16string_view tag);

    // Like SelectByTag(), but keeps the old selection if no choice has this tag.
    int TrySelectByTag(std::u16string_view tag);

    // Returns true if both collections have the same choices in the same order. The selected choice does not matter.
    friend bool operator==(const CChoiceCollection& left, const CChoiceCollection& right)
    {
        return left.m_choices == right.m_choices;
    }

private:
    std::vector<CChoice> m_choices;
    int m_selectedIndex = -1;
};
