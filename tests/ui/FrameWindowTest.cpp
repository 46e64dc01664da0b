// Uses the installed DTM to test the window that ./run opens.
#include "peers/window/FrameWindow.h"
#include "tests/ui/InstalledControl.h"
#include "ui/framework/NavigationArea.h"

#include <QMenu>
#include <QProxyStyle>
#include <QPushButton>
#include <QTabWidget>

namespace {

struct FrameWindowTest : InstalledControl
{
    FrameWindowTest()
    {
        auto created = std::make_unique<FrameWindow>(*frame.Get());
        created->AddDevice(u"T1", "KX20");
        frameWindow = created.get();
        window = std::move(created);
        Show();
    }

    // Selects a DTM function in the device's menu. Returns the names of all functions in the menu.
    QStringList Pick(const char* function) const
    {
        QStringList offered;
        QTimer::singleShot(0, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            if (!menu) return;
            for (QAction* each : menu->actions()) {
                offered << each->text();
                if (each->text() == function) menu->setActiveAction(each);
            }
            QTest::keyClick(menu, Qt::Key_Return);
            menu->close();
        });
        QTest::keyClick(Find<QTreeWidget>(), Qt::Key_Return);
        return offered;
    }

    FrameWindow* frameWindow;
};

} // namespace

TEST_F(FrameWindowTest, OpensAndClosesUserInterfaces)
{
    GoOnline();
    EXPECT_EQ(Pick("Online parameters"),
              QStringList({"Online parameters", "Configuration", "About", "Instrument List"}));
    const QTabWidget& tabs = *Find<QTabWidget>();
    ASSERT_EQ(tabs.count(), 1);
    EXPECT_EQ(tabs.tabText(0), "KX20: Online parameters");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));
    SavePicture("frame");
    Click(*Find<QPushButton>("Close"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return tabs.count() == 0; }));

    Pick("Online parameters");
    EXPECT_EQ(tabs.count(), 1);
    EXPECT_TRUE(frameWindow->CloseControls());
    EXPECT_EQ(tabs.count(), 0);
}

// Opening a user interface moves the focus into it, and closing it returns the focus to the device list.
TEST_F(FrameWindowTest, GivesTheFocusToTheOpenedUserInterface)
{
    GoOnline();
    const QTabWidget& tabs = *Find<QTabWidget>();
    const QTreeWidget& devices = *Find<QTreeWidget>();
    Pick("Instrument List");
    ASSERT_EQ(tabs.count(), 1);
    EXPECT_TRUE(tabs.currentWidget()->isAncestorOf(window->focusWidget()));
    Click(*Find<QPushButton>("Close"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return window->focusWidget() == &devices; }));
}

// On some desktops, a single click activates an item. A double click must not open the menu and close it again.
TEST_F(FrameWindowTest, OpensTheMenuWithADoubleClickOnEveryDesktop)
{
    struct OneClickStyle : QProxyStyle
    {
        int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                      QStyleHintReturn* data) const override
        {
            return hint == SH_ItemView_ActivateItemOnSingleClick || QProxyStyle::styleHint(hint, option, widget, data);
        }
    };
    QApplication::setStyle(new OneClickStyle);

    int menus = 0;
    QTimer closing;
    closing.callOnTimeout([&] {
        QWidget* menu = QApplication::activePopupWidget();
        if (menu && menu->close()) ++menus;
    });
    closing.start(0);
    const QTreeWidget& devices = *Find<QTreeWidget>();
    const QPoint device = devices.visualItemRect(devices.topLevelItem(0)).center();
    QTest::mouseClick(devices.viewport(), Qt::LeftButton, {}, device);
    EXPECT_EQ(menus, 0);
    QTest::mouseDClick(devices.viewport(), Qt::LeftButton, {}, device);
    EXPECT_EQ(menus, 1);
}
