// Lets the user move the focus through all areas of a user interface with Tab and Shift+Tab. After the last widget, the
// focus returns to the first one. There are five slots for areas, and the Tab key visits the areas in the order of
// their slot numbers.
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

    // Puts an area into a slot and replaces the previous one. Returns false if the slot number is invalid.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget that accepts the Tab key. Returns false if there is none.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
