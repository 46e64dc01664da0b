// Gives the focus back to a widget that was temporarily disabled.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // Calls `change`. If `change` disables the focused widget, the nearest enabled parent gets the focus. Qt would
    // focus the next field instead, and the user would type into that field by mistake.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Gives the widget the focus as soon as it is enabled, unless the user has gone to another widget by then.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusWidgetOrEnabledParent();

    QPointer<QWidget> m_widgetToFocus; // Gets the focus once it is enabled.
    QPointer<QWidget> m_focusedParent; // Has the focus until m_widgetToFocus is enabled.
};
