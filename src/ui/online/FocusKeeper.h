// Gives the focus back to a widget that was temporarily disabled.
//
// When the widget with the focus is disabled, Qt moves the focus to the next widget, and the user's next key could
// change another value. This class moves the focus to the nearest enabled parent instead, where keys have no effect.
// When the widget is enabled again, it gets the focus back, unless the user has moved the focus in the meantime.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // Calls `change`, which may enable and disable widgets in the window of `page`, and then corrects the focus.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Sets the focus to the widget. If the widget is disabled, it gets the focus when it is enabled.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusTargetOrParent();

    QPointer<QWidget> m_target;        // The disabled widget that gets the focus back.
    QPointer<QWidget> m_focusedParent; // The parent widget that has the focus in the meantime.
};
