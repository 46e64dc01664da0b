// Gives the focus back to a widget that was temporarily disabled.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // Calls `change`. If this disables the widget that has the focus, focuses its nearest enabled parent. Otherwise, Qt
    // would focus the next widget, and the user could type into the wrong field.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Gives the widget the focus as soon as it is enabled. Does nothing if the user has moved the focus to another
    // widget in the meantime.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusWidgetOrEnabledParent();

    QPointer<QWidget> m_widgetToFocus; // Gets the focus once it is enabled.
    QPointer<QWidget> m_focusedParent; // The enabled parent that has the focus while m_widgetToFocus is disabled.
};
