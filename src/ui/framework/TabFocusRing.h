// Moves the focus through all areas of a user interface when the user presses Tab or Shift+Tab.
#pragma once

#include <QPointer>
#include <QWidget>

#include <array>
#include <vector>

class CTabFocusRing
{
public:
    // The areas of the window, in tab order.
    enum Slot : int
    {
        Navigation = 0,
        View = 1,
        Actions = 2
    };

    // Puts `area` into the given slot, replacing any previous one. Use slots 3 and 4 for extra areas; returns false for
    // any slot outside 0 to 4.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget that accepts the Tab key. Returns false if there is none.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
