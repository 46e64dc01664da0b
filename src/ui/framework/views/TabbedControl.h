// A control with several pages and a tab for each page. Owns the pages.
#pragma once

#include "platform/Text.h"

#include <QIcon>
#include <QTabBar>

#include <functional>
#include <vector>

class IApplicationView;

class CTabbedControl final : public QWidget
{
public:
    // Called when the user selects another tab.
    using TabChangedCallback = std::function<void(IApplicationView* newPage, IApplicationView* oldPage)>;

    explicit CTabbedControl(TabChangedCallback onTabChanged, QTabBar::Shape side = QTabBar::RoundedNorth);

    // The first page is shown even if `select` is false.
    void AddPage(std::u16string_view caption, IApplicationView* page, bool select = false, const QIcon& image = {});
    void SelectPage(int index);

    IApplicationView* GetCurrentPage() const; // Returns null if there are no pages.
    const std::vector<IApplicationView*>& GetPages() const { return m_pages; }

    // Returns the area that the pages occupy, given the size of the control and of the tab bar.
    static QRect GetPageRect(QTabBar::Shape side, QSize controlSize, QSize tabBarSize);

private:
    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void LayOut();

    const TabChangedCallback m_onTabChanged;
    QTabBar* const m_tabBar;

    // Each page is a child widget of this control, so Qt deletes the pages together with the control.
    std::vector<IApplicationView*> m_pages;
    int m_currentPageIndex = -1;
};
