// Gives the focus back to a widget that was temporarily disabled.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // If `change` disables the focused widget, focuses the nearest enabled parent. Qt would focus the next widget, so
    // the user could type into the wrong field.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Focuses the widget as soon as it is enabled, unless the user has moved the focus.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusWidgetOrEnabledParent();

    QPointer<QWidget> m_widgetToFocus; // Gets the focus once it is enabled.
    QPointer<QWidget> m_focusedParent; // The enabled parent that has the focus while m_widgetToFocus is disabled.
};
