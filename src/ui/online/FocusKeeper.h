// Restores focus to a widget that was temporarily disabled.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // Calls `change`. If `change` disables the focused widget, a later KeepFocusDuring() call gives the focus back to
    // the widget once the widget is enabled again.
    void KeepFocusDuring(QWidget& page, const std::function<void()>& change);

    // Focuses the widget once it is enabled, unless the user has moved the focus elsewhere in the meantime.
    void FocusWhenEnabled(QWidget& widget);

private:
    void FocusWidgetOrEnabledParent();

    QPointer<QWidget> m_widgetToFocus;
    QPointer<QWidget> m_focusedParent; // Holds the focus temporarily, while m_widgetToFocus is disabled.
};
