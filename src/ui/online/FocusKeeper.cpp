#include "ui/online/FocusKeeper.h"

void FocusKeeper::During(QWidget& page, const std::function<void()>& change)
{
    const QPointer<QWidget> window = page.window();
    const QPointer<QWidget> before = window->focusWidget();
    change();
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
