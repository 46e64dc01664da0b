#include "ui/framework/FdtSplitterWindow.h"

#include <QVBoxLayout>

#include <algorithm>

CFdtSplitterWindow::CFdtSplitterWindow() : m_viewPane(new QWidget)
{
    auto* layout = new QVBoxLayout(m_viewPane);
    layout->setContentsMargins({});
    layout->setSizeConstraint(QLayout::SetNoConstraint);
    addWidget(m_viewPane);
    setChildrenCollapsible(false);
    setOpaqueResize(false); // Resize the panes only when the user releases the mouse button.
    connect(this, &QSplitter::splitterMoved, this,
            [this](int position) { m_navigationRatio = double(position) / width(); });
}

void CFdtSplitterWindow::SetNavigation(QWidget* navigation) { insertWidget(0, navigation); }

void CFdtSplitterWindow::AddView(QWidget* view)
{
    view->hide();
    m_viewPane->layout()->addWidget(view);
}

// Shows the new view before hiding the old one, so that Qt moves the focus to the new view.
void CFdtSplitterWindow::ShowView(QWidget* view)
{
    const QPointer<QWidget> old = std::exchange(m_shownView, view);
    if (old == view) return;
    view->show();
    if (old) old->hide();
    m_viewPane->layout()->activate();
}

void CFdtSplitterWindow::SetSplitterPosition(int pixels)
{
    m_navigationRatio = pixels < 0 || width() == 0 ? 0.5 : std::min(1.0, double(pixels) / width());
    ApplyNavigationRatio();
}

void CFdtSplitterWindow::HideNavigation(bool hide)
{
    // Focus the view before hiding the tree, otherwise Qt would scroll the view to its first field.
    if (hide && m_shownView && window()->focusWidget() == widget(0)) m_shownView->setFocus();
    widget(0)->setHidden(hide && count() > 1);
}
bool CFdtSplitterWindow::IsNavigationHidden() const { return count() > 1 && widget(0)->isHidden(); }

void CFdtSplitterWindow::resizeEvent(QResizeEvent* event)
{
    QSplitter::resizeEvent(event);
    ApplyNavigationRatio();
}

void CFdtSplitterWindow::ApplyNavigationRatio()
{
    const int left = qRound(m_navigationRatio * width());
    setSizes({left, width() - left - handleWidth()});
}
