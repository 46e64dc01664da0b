/*
 * Keeps a tab bar and the page windows in step, so that only the current page is visible. When the
 * user picks a tab, the handler of currentChanged calls SelectPage and then reports the new and
 * the old page. AddPage and SelectPage block the signals of the tab bar, so calls from code are
 * not reported. LayOut gives the same rectangle to hidden pages too, so a page already has its
 * place when it is shown.
 */
#include "ui/framework/views/TabbedControl.h"

#include "ui/framework/QtText.h"
#include "ui/framework/TabFocusRing.h"
#include "ui/framework/views/IApplicationView.h"

#include <QApplication>
#include <QSignalBlocker>
#include <QWheelEvent>

namespace {

class TabBarWithoutWheel final : public QTabBar
{
public:
    using QTabBar::QTabBar;

private:
    void wheelEvent(QWheelEvent* event) override { event->ignore(); } // The mouse wheel must not switch the page.
};

// True if the focus is on the widget itself or on something inside it, and false if no widget has
// the focus.
bool HasFocus(const QWidget& area)
{
    const QWidget* focus = QApplication::focusWidget();
    return focus == &area || area.isAncestorOf(focus);
}

} // namespace

CTabbedControl::CTabbedControl(TabChangedCallback onTabChanged, QTabBar::Shape side)
    : m_onTabChanged(std::move(onTabChanged)),
      m_tabBar(new TabBarWithoutWheel(this))
{
    m_tabBar->setShape(side);
    m_tabBar->setExpanding(false);
    m_tabBar->setElideMode(Qt::ElideNone);
    m_tabBar->setUsesScrollButtons(true);
    connect(m_tabBar, &QTabBar::currentChanged, this, [this](int index) {
        // Read the old page first, because SelectPage() replaces the index. If it rejects the new
        // index, both pages are equal and nothing is reported.
        IApplicationView* old = GetCurrentPage();
        SelectPage(index);
        if (GetCurrentPage() != old) m_onTabChanged(GetCurrentPage(), old);
    });
}

IApplicationView* CTabbedControl::GetCurrentPage() const
{
    return m_currentPageIndex < 0 ? nullptr : m_pages[static_cast<std::size_t>(m_currentPageIndex)];
}

void CTabbedControl::AddPage(std::u16string_view caption, IApplicationView* page, bool select, const QIcon& image)
{
    page->GetWindow()->setParent(this);
    page->GetWindow()->hide();
    m_pages.push_back(page);
    {
        // QTabBar makes its first tab current by itself. Without the blocker, that would reach the
        // handler and be reported like a choice by the user.
        const QSignalBlocker blocker(m_tabBar);
        m_tabBar->addTab(image, EscapeButtonText(caption));
    }
    if (select || m_pages.size() == 1) SelectPage(static_cast<int>(m_pages.size()) - 1);
    LayOut();
}

void CTabbedControl::SelectPage(int index)
{
    if (index < 0 || index >= static_cast<int>(m_pages.size()) || index == m_currentPageIndex) return;
    QWidget* page = m_pages[static_cast<std::size_t>(index)]->GetWindow();
    // The new page must be visible before the focus moves, because a hidden widget cannot receive
    // it.
    page->show();
    page->raise();
    // Move the focus before changing m_currentPageIndex. A field sends its value when it loses focus, and the edit
    // model then updates the current page. At that point, the field's page must still be the current page.
    if (IApplicationView* old = GetCurrentPage(); old && HasFocus(*old->GetWindow())) {
        CTabFocusRing ring;
        ring.AddWindow(CTabFocusRing::View, page);
        // If the new page does not take the focus, the tab bar does, so the focus has left the old
        // page before that page is hidden.
        if (!ring.MoveFocus(true)) m_tabBar->setFocus();
    }
    if (IApplicationView* old = GetCurrentPage()) old->GetWindow()->hide();
    m_currentPageIndex = index;
    const QSignalBlocker blocker(m_tabBar);
    m_tabBar->setCurrentIndex(index);
}

// Reserves the tab bar and a gap on one side, and a margin on the other three. With tabs at the
// top, a control of 200 x 100 and a tab bar 24 high, the page starts at (3, 29) and measures 194 x
// 68.
QRect CTabbedControl::GetPageRect(QTabBar::Shape side, QSize controlSize, QSize tabBarSize)
{
    constexpr int margin = 3, gap = 5;
    if (controlSize.isEmpty()) return {};
    QMargins margins(margin, margin, margin, margin);
    switch (side) {
    case QTabBar::RoundedSouth:
    case QTabBar::TriangularSouth:
        margins.setBottom(tabBarSize.height() + gap);
        break;
    case QTabBar::RoundedWest:
    case QTabBar::TriangularWest:
        margins.setLeft(tabBarSize.width() + gap);
        break;
    case QTabBar::RoundedEast:
    case QTabBar::TriangularEast:
        margins.setRight(tabBarSize.width() + gap);
        break;
    default:
        margins.setTop(tabBarSize.height() + gap);
    }
    return QRect(QPoint(), controlSize).marginsRemoved(margins);
}

// Runs after each resize and each added page, because a new tab can change the size hint of the
// tab bar. With tabs on the right, a width of 300 and a tab bar 40 wide, the bar starts at x =
// 260.
void CTabbedControl::LayOut()
{
    const QSize tabs = m_tabBar->sizeHint();
    const QTabBar::Shape side = m_tabBar->shape();
    const bool isUpright = side == QTabBar::RoundedWest || side == QTabBar::RoundedEast;
    m_tabBar->setGeometry(side == QTabBar::RoundedEast ? width() - tabs.width() : 0,
                          side == QTabBar::RoundedSouth ? height() - tabs.height() : 0,
                          isUpright ? tabs.width() : width(), isUpright ? height() : tabs.height());
    for (IApplicationView* page : m_pages)
        page->GetWindow()->setGeometry(GetPageRect(side, size(), tabs));
}
