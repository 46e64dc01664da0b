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

    // Puts `area` into the given slot, replacing any previous one. Returns false if `slot` is neither a Slot value nor
    // 3 or 4, which are free for extra areas.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget that accepts the Tab key. Returns false if there is none.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas;
};
