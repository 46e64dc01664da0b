// Moves the focus through the navigation tree, the view and the buttons when the user presses Tab or Shift+Tab.
#pragma once

#include <QPointer>
#include <QWidget>

#include <array>
#include <vector>

class CTabFocusRing
{
public:
    // The parts of the window that can have the focus, in Tab order.
    enum Slot : int
    {
        Navigation = 0,
        View = 1,
        Actions = 2
    };

    // Sets the widget at position `slot` (0 to 4) of the Tab order. Positions 3 and 4 are for additional widgets.
    // Returns false if the position is invalid.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget that accepts the Tab key. Returns false if there is none.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
