#include "ui/framework/TabFocusRing.h"

#include <QApplication>
#include <QScrollArea>

#include <algorithm>

namespace {

// Adds `area` and all widgets inside it to `widgets`, in Tab order.
void AppendWidgets(QWidget& area, std::vector<QWidget*>& widgets)
{
    QWidget* widget = &area;
    do {
        if (widget == &area || area.isAncestorOf(widget)) widgets.push_back(widget);
        widget = widget->nextInFocusChain();
    } while (widget != &area);
}

bool AcceptsTabFocus(const QWidget& widget)
{
    return (widget.focusPolicy() & Qt::TabFocus) && widget.isEnabled() && widget.isVisible() && !widget.focusProxy();
}

void SetFocusAndScrollIntoView(QWidget& widget, bool forward)
{
    widget.setFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    for (QWidget* parent = widget.parentWidget(); parent; parent = parent->parentWidget())
        if (auto* page = qobject_cast<QScrollArea*>(parent)) page->ensureWidgetVisible(&widget);
}

} // namespace

bool CTabFocusRing::AddWindow(int slot, QWidget* area)
{
    if (slot < 0 || slot >= static_cast<int>(m_areas.size())) return false;
    m_areas[static_cast<std::size_t>(slot)] = area;
    return true;
}

void CTabFocusRing::RemoveWindow(int slot) { AddWindow(slot, nullptr); }

bool CTabFocusRing::MoveFocus(bool forward) const
{
    std::vector<QWidget*> widgets;
    // If no widget in `m_areas` has the focus, start at the view: Tab moves to the view's first widget, and Shift+Tab
    // to the last widget before the view.
    std::ptrdiff_t start = 0;
    for (std::size_t slot = 0; slot < m_areas.size(); ++slot) {
        if (slot == View) start = std::ssize(widgets) - (forward ? 1 : 0);
        if (m_areas[slot]) AppendWidgets(*m_areas[slot], widgets);
    }
    if (const auto focused = std::ranges::find(widgets, QApplication::focusWidget()); focused != widgets.end())
        start = focused - widgets.begin();
    const std::ptrdiff_t count = std::ssize(widgets);
    for (std::ptrdiff_t i = 1; i <= count; ++i) {
        QWidget& next = *widgets[static_cast<std::size_t>((start + (forward ? i : count - i) + count) % count)];
        if (!AcceptsTabFocus(next)) continue;
        SetFocusAndScrollIntoView(next, forward);
        return true;
    }
    return false;
}
