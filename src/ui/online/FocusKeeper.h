// Gives the focus back to a widget that was temporarily disabled.
//
// When the focused widget is disabled, Qt moves the focus to the next widget, and the user's next key could change
// another value. This class moves the focus to the nearest enabled parent instead, where keys have no effect. Once the
// widget is enabled again, it gets the focus back, unless the user moved the focus in the meantime.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // Calls `change`, which may enable or disable widgets in the window of `page`. If the focused widget is disabled,
    // its nearest enabled parent gets the focus. The scroll position of `page` does not change.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Focuses the widget now, or once it is enabled.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusWidgetOrEnabledParent();

    QPointer<QWidget> m_widgetToFocus; // Gets the focus once it is enabled.
    QPointer<QWidget> m_focusedParent; // The parent that has the focus until then.
};
