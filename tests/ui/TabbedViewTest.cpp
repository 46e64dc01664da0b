/*
 * Drives a tabbed view with mouse, keyboard and wheel, and compares the model's event log with the
 * expected lines. The fixtures open one layout in which view 20 holds the pages 21 to 23. When a
 * tab is clicked, the field being edited first sends its text, and then the new page is reported
 * as active. TakeEvents() also empties the log, so a comparison covers only what happened since
 * the previous call.
 */
#include "tests/ui/ControlTest.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/GenericTabbedApplicationView.h"

#include <QPushButton>

namespace {

// Page 22 has its own help context, page 21 has none, and page 23 has neither a label nor fields.
constexpr std::u16string_view c_tabs = uR"(<L>
  <NavigationArea><Entry assignedApplicationViewId="20"/></NavigationArea>
  <ApplicationArea><TabbedContainer viewId="20" helpContextId="4">
    <GenericView viewId="21" label="P&amp;ID" layoutManager="SingleColumnLayout"><FdtTextControl controlId="1" tag="name"/></GenericView>
    <GenericView viewId="22" label="Network" helpContextId="5"><FdtTextControl tag="ip"/></GenericView>
    <GenericView viewId="23"/>
  </TabbedContainer></ApplicationArea></L>)";

struct OpenTabs : ControlTest
{
    OpenTabs() : ControlTest(c_instrumentListLayoutOptions) { Open(c_tabs); }
};
// The layout is opened in a base class because base constructors run before the member
// initializers below, which dereference widgets that must already exist.
struct TabbedView : OpenTabs
{
    void ClickTab(int index) const { QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.tabRect(index).center()); }

    QTabBar& tabs = *Find<QTabBar>();
    IApplicationView& view = *model->GetUIController()->GetView(20);
    QLineEdit& name = *Find<QLineEdit>(0);
    // Page 22 is hidden at first, but its field already exists, so the reference can be bound
    // here.
    QLineEdit& ip = *Find<QLineEdit>(1);
};

} // namespace

TEST_F(TabbedView, SwitchesBetweenPages)
{
    EXPECT_EQ(model->TakeEvents(), u"active 21\nactive 20\n");
    EXPECT_EQ(tabs.tabText(0), "P&&ID"); // Qt shows this as "P&ID".
    EXPECT_EQ(tabs.tabText(2), "GenericView");
    const QWidget& page = *name.parentWidget()->parentWidget()->parentWidget()->parentWidget();
    // QRect::bottom() is the last row inside the rectangle, so 1 leads to the first row below the
    // tabs, and 5 is the gap.
    EXPECT_EQ(GeometryInWindow(page).top(), GeometryInWindow(tabs).bottom() + 1 + 5);
    EXPECT_TRUE(name.isVisible());
    EXPECT_FALSE(ip.isVisible());

    // If the user clicks another tab while typing, the text is sent before the page changes.
    Type(name, "P");
    ClickTab(1);
    EXPECT_EQ(model->TakeEvents(), u"text 21 1 name=P\nactive 22\n");
    EXPECT_EQ(QApplication::focusWidget(), &ip);
    EXPECT_FALSE(name.isVisible());
    EXPECT_EQ(view.GetControlsXml(), u"<ListOfControls id=\"22\"><Control tag=\"ip\"/></ListOfControls>");
    QTest::keyClick(&ip, Qt::Key_F1);
    EXPECT_EQ(model->TakeEvents(), u"help 22 5\n");
    ClickTab(1);
    EXPECT_EQ(model->TakeEvents(), u"");

    ClickTab(2); // This page has no fields, so the tabs get the focus.
    EXPECT_EQ(QApplication::focusWidget(), &tabs);
    QTest::keyClick(&tabs, Qt::Key_Left);
    QTest::keyClick(&tabs, Qt::Key_Left);
    EXPECT_EQ(QApplication::focusWidget(), &tabs);
    EXPECT_EQ(model->TakeEvents(), u"active 23\nactive 22\nactive 21\n");
    // Page 21 has no help context, so the 4 of the container is reported.
    QTest::keyClick(&name, Qt::Key_F1);
    EXPECT_EQ(model->TakeEvents(), u"help 21 4\n");
    // Scrolls down, because scrolling up could not leave the first tab anyway.
    QWheelEvent wheel({5, 5}, tabs.mapToGlobal(QPointF(5, 5)), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(&tabs, &wheel);
    EXPECT_EQ(tabs.currentIndex(), 0);
    SavePicture("tabs");
}

TEST_F(TabbedView, CanBeReachedWithTheTabKey)
{
    const std::vector<QWidget*> tabOrder{Find<CNavigationArea>(), &tabs, &name, Find<QPushButton>("Help")};
    for (std::size_t i = 0; i + 1 < tabOrder.size(); ++i) {
        tabOrder[i]->setFocus();
        QTest::keyClick(tabOrder[i], Qt::Key_Tab);
        EXPECT_EQ(QApplication::focusWidget(), tabOrder[i + 1]) << i;
        QTest::keyClick(tabOrder[i + 1], Qt::Key_Backtab);
        EXPECT_EQ(QApplication::focusWidget(), tabOrder[i]) << i;
    }
}

TEST_F(TabbedView, UpdatesOnlyTheActivePageButLocksAllPages)
{
    SetData(u"<V><ControlData tag='name' value='1'/><ControlData tag='ip' value='2'/></V>");
    EXPECT_EQ(name.text(), "1");
    EXPECT_EQ(ip.text(), "");
    model->GetUIController()->SetUserLevel(u"observer");
    EXPECT_TRUE(name.isReadOnly());
    EXPECT_TRUE(ip.isReadOnly());

    ClickTab(1);
    model->TakeEvents();
    // The new layout lacks view 20, but that view must survive with its selected tab.
    model->GetUIController()->LoadLayout(u"<L><ApplicationArea><GenericView viewId='1'/></ApplicationArea></L>");
    model->GetUIController()->ActivateView(1);
    model->GetUIController()->ActivateView(20);
    // View 20 contains the tabs. Its second tab (view 22) is still selected, so view 22 becomes active as well.
    EXPECT_EQ(model->TakeEvents(), u"active 1\nactive 22\nactive 20\n");
}

// When the user clicks another tab, the text field sends the typed text to the edit model. In this test, the edit model
// responds by removing the view and its tabs.
TEST_F(TabbedView, CanBeRemovedWhileATabIsClicked)
{
    model->onEvent = [&](CUIEventBase&) {
        model->GetUIController()->RemoveView(20);
        QCoreApplication::processEvents();
    };
    const QPointer<QTabBar> bar = &tabs;
    model->TakeEvents();
    Type(name, "P");
    ClickTab(1);
    EXPECT_TRUE(bar); // The tab bar must exist until its click handler returns.
    // Nothing may follow the text, not even "active 22", because the view is gone.
    EXPECT_TRUE(model->TakeEvents().ends_with(u"name=P\n"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !bar; }));
}

// With the tabs at the top, the page starts at 40 + 5 = 45 and keeps a margin of 3 on the other
// sides: 300 - 3 - 3 = 294 wide and 200 - 45 - 3 = 152 high. With the tabs on the left, it starts
// at 60 + 5 = 65 and is 300 - 65 - 3 = 232 wide.
TEST(TabbedControl, PlacesThePageBesideTheTabsOnAnySide)
{
    const struct
    {
        QTabBar::Shape side;
        QRect page;
    } cases[] = {
        {QTabBar::RoundedNorth, {3, 45, 294, 152}},
        {QTabBar::RoundedSouth, {3, 3, 294, 152}},
        {QTabBar::RoundedWest, {65, 3, 232, 194}},
        {QTabBar::RoundedEast, {3, 3, 232, 194}},
    };
    for (const auto& [side, page] : cases)
        EXPECT_EQ(CTabbedControl::GetPageRect(side, {300, 200}, {60, 40}), page) << side;
    // Without room for a page, the result is an empty rectangle, not one with a negative height.
    EXPECT_EQ(CTabbedControl::GetPageRect(QTabBar::RoundedNorth, {300, 0}, {60, 40}), QRect());
}

using UserInterfaceWithoutTabSupport = ControlTest;
// The default options create no view for the same layout, so GetView() returns null and no page
// becomes active.
TEST_F(UserInterfaceWithoutTabSupport, IgnoresTabbedViews)
{
    Open(c_tabs);
    EXPECT_FALSE(model->GetUIController()->GetView(20));
    EXPECT_EQ(model->TakeEvents(), u"request 20\n");
}
