// Restores focus to a widget that was temporarily disabled.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // If `change` disables the focused widget, the focus does not move to the next field.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Focuses the widget once it is enabled, unless the user has moved the focus elsewhere in the meantime.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusWidgetOrEnabledParent();

    QPointer<QWidget> m_widgetToFocus; // Gets the focus once it is enabled.
    QPointer<QWidget> m_focusedParent; // Has the focus until m_widgetToFocus is enabled.
};
