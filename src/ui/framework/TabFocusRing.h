// Lets Tab and Shift+Tab move the focus through the widgets in all areas of a user interface. After the last widget,
// the focus returns to the first one. Each area is assigned to one of five slots, and the slot numbers define the order
// of the areas.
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

    // Assigns an area to a slot and replaces the previous area. Returns false if the slot number is invalid.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget that the Tab key can reach. Returns false if there is no such
    // widget.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
