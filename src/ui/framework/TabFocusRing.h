// Moves the focus through all areas of a user interface when the user presses Tab or Shift+Tab.
#pragma once

#include <QPointer>
#include <QWidget>

#include <array>
#include <vector>

class CTabFocusRing
{
public:
    // The focus visits the areas in this order.
    enum Slot : int
    {
        Navigation = 0,
        View = 1,
        Actions = 2
    };

    // Sets or replaces the area. `slot` is a Slot, or 3 or 4 for additional areas. Returns false if it is invalid.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget that accepts the Tab key. Returns false if there is none.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
