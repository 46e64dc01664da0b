#include "ui/framework/FdtSplitterWindow.h"

#include <QVBoxLayout>

#include <algorithm>

CFdtSplitterWindow::CFdtSplitterWindow() : m_pane(new QWidget)
{
    auto* layout = new QVBoxLayout(m_pane); // Only the shown view takes room in it.
    layout->setContentsMargins({});
    layout->setSizeConstraint(QLayout::SetNoConstraint);
    addWidget(m_pane);
    setChildrenCollapsible(false);
    setOpaqueResize(false); // The panes follow when the bar is let go.
    connect(this, &QSplitter::splitterMoved, this, [this](int position) { m_proportion = double(position) / width(); });
}

void CFdtSplitterWindow::SetNavigation(QWidget* navigation) { insertWidget(0, navigation); }

void CFdtSplitterWindow::AddView(QWidget* view)
{
    view->hide();
    m_pane->layout()->addWidget(view);
}

// First the new one, so that the focus of the old one can go there.
void CFdtSplitterWindow::ShowView(QWidget* view)
{
    const QPointer<QWidget> old = std::exchange(m_shown, view);
    if (old == view) return;
    view->show();
    if (old) old->hide();
    m_pane->layout()->activate();
}

void CFdtSplitterWindow::SetBarPosition(int pixels)
{
    m_proportion = pixels < 0 || width() == 0 ? 0.5 : std::min(1.0, double(pixels) / width());
    PlaceBar();
}

// Qt would pass the focus of the navigation on to the first field of the view, and the view would scroll there.
void CFdtSplitterWindow::ShowViewOnly(bool on)
{
    if (on && m_shown && window()->focusWidget() == widget(0)) m_shown->setFocus();
    widget(0)->setHidden(on && count() > 1);
}
bool CFdtSplitterWindow::IsViewOnly() const { return count() > 1 && widget(0)->isHidden(); }

void CFdtSplitterWindow::resizeEvent(QResizeEvent* event)
{
    QSplitter::resizeEvent(event);
    PlaceBar();
}

void CFdtSplitterWindow::PlaceBar()
{
    const int left = qRound(m_proportion * width());
    setSizes({left, width() - left - handleWidth()});
}
