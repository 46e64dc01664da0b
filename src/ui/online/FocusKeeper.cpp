#include "ui/online/FocusKeeper.h"

#include <QScrollArea>
#include <QScrollBar>

void FocusKeeper::During(QWidget& page, const std::function<void()>& change)
{
    const QPointer<QWidget> window = page.window();
    const QPointer<QWidget> before = window->focusWidget();
    const auto* const scrolled = qobject_cast<const QScrollArea*>(&page);
    const int top = scrolled ? scrolled->verticalScrollBar()->value() : 0;
    change();
    if (scrolled) scrolled->verticalScrollBar()->setValue(top); // It has followed the focus.
    if (before && before->isVisible() && !before->isEnabled()) return GiveTo(*before);
    if (window && m_waiting && window->focusWidget() == m_waiting) Settle();
}

void FocusKeeper::GiveTo(QWidget& widget)
{
    m_owner = &widget;
    m_waiting = &widget;
    Settle();
}

void FocusKeeper::Settle()
{
    if (!m_owner) return;
    QWidget* place = m_owner;
    while (!place->isEnabled() && place->parentWidget())
        place = place->parentWidget();
    m_waiting = place == m_owner ? nullptr : place;
    place->setFocus();
}
