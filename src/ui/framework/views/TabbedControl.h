// Pages behind tabs, which stand at one of its four sides. It owns the pages.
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
    // Hears when the user has picked another tab.
    using TabChanged = std::function<void(IApplicationView* newPage, IApplicationView* oldPage)>;

    explicit CTabbedControl(TabChanged onTabChanged, QTabBar::Shape side = QTabBar::RoundedNorth);

    // The last one from now on. The first page is selected in any case.
    void AddPage(std::u16string_view caption, IApplicationView* page, bool select = false, const QIcon& image = {});
    void SelectPage(int index); // Takes the keyboard along if the old page has it.

    IApplicationView* GetCurrentPage() const; // Null if there is none.
    const std::vector<IApplicationView*>& GetPages() const { return m_pages; }

    // Where the pages lie in a control of this size, whose tabs together have that one.
    static QRect GetPageRect(QTabBar::Shape side, QSize control, QSize tabs);

private:
    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void LayOut();

    const TabChanged m_onTabChanged;
    QTabBar* const m_tabs;
    std::vector<IApplicationView*> m_pages; // Their widgets are children.
    int m_current = -1;
};
