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

    // Adds a part of the window at position `slot` in the Tab order. Pass a constant of the enum Slot, or 3 or 4 for
    // any other part.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    bool MoveFocus(bool forward) const; // Returns false if the Tab key cannot reach any widget.

private:
    std::array<QPointer<QWidget>, 5> m_areas; // Indexed by Slot. Slots 3 and 4 are currently unused.
};
