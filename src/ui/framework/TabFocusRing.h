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

    // Sets the widget at position `slot` (0 to 4) of the Tab order. Returns false for other positions.
    bool AddWindow(int slot, QWidget* area);
    void RemoveWindow(int slot);

    // Moves the focus to the next or previous widget. Returns false if no widget accepts the Tab key.
    bool MoveFocus(bool forward) const;

private:
    std::array<QPointer<QWidget>, 5> m_areas; // The navigation tree, the view, the buttons and up to two other widgets.
};
