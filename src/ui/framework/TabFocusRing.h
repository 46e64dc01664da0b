// Tab and Shift+Tab go round through all that can be used in a user interface: from one area to the next, and back to
// the first one. An area stands in one of five slots, whose numbers give the order.
#pragma once

#include <QPointer>
#include <QWidget>

#include <array>
#include <vector>

class CTabFocusRing
{
public:
    enum Slot : int
    {
        Navigation = 0,
        View = 1,
        Actions = 2
    };

    bool AddWindow(int slot, QWidget* area); // In place of the one that was there. False for a number beyond the five.
    void RemoveWindow(int slot);

    // Gives the focus to the next or previous stop. False if there is none.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
