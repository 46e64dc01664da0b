#include "ui/online/FocusKeeper.h"

#include <QScrollArea>
#include <QScrollBar>

void FocusKeeper::KeepFocusDuring(QWidget& page, const std::function<void()>& change)
{
    const QPointer<QWidget> window = page.window();
    const QPointer<QWidget> before = window->focusWidget();
    const auto* const scrolled = qobject_cast<const QScrollArea*>(&page);
    const int top = scrolled ? scrolled->verticalScrollBar()->value() : 0;
    change();
    // Qt scrolls the page when the focus moves, so restore the old scroll position.
    if (scrolled) scrolled->verticalScrollBar()->setValue(top);
    // If the focused field was disabled, Qt has focused the next field, where the user might type by accident.
    // FocusWhenEnabled() moves the focus to a parent widget until the old field is enabled again.
    if (before && before->isVisible() && !before->isEnabled()) return FocusWhenEnabled(*before);
    if (window && m_focusedParent && window->focusWidget() == m_focusedParent) FocusWidgetOrEnabledParent();
}

void FocusKeeper::FocusWhenEnabled(QWidget& widget)
{
    m_widgetToFocus = &widget;
    m_focusedParent = &widget;
    FocusWidgetOrEnabledParent();
}

void FocusKeeper::FocusWidgetOrEnabledParent()
{
    if (!m_widgetToFocus) return;
    QWidget* place = m_widgetToFocus;
    while (!place->isEnabled() && place->parentWidget())
        place = place->parentWidget();
    m_focusedParent = place == m_widgetToFocus ? nullptr : place;
    place->setFocus();
}
