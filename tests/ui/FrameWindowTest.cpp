// The window that ./run opens, on the installed DTM.
#include "peers/window/FrameWindow.h"
#include "tests/ui/InstalledControl.h"
#include "ui/framework/NavigationArea.h"

#include <QMenu>
#include <QProxyStyle>
#include <QPushButton>
#include <QTabWidget>

namespace {

struct PlantFrame : InstalledControl
{
    PlantFrame()
    {
        auto made = std::make_unique<FrameWindow>(*frame.Get());
        made->AddDevice(u"T1", "KX20");
        plantWindow = made.get();
        window = std::move(made);
        Show();
    }

    // Presses Enter on the device and picks one of its functions. Gives all that it offers.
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

    FrameWindow* plantWindow;
};

} // namespace

TEST_F(PlantFrame, OpensAndClosesUserInterfaces)
{
    GoOnline();
    EXPECT_EQ(Pick("Online parameters"),
              QStringList({"Online parameters", "Configuration", "About", "Instrument List"}));
    const QTabWidget& tabs = *Find<QTabWidget>();
    ASSERT_EQ(tabs.count(), 1);
    EXPECT_EQ(tabs.tabText(0), "KX20: Online parameters");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));
    Save("frame");
    Click(*Find<QPushButton>("Close"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return tabs.count() == 0; }));

    Pick("Online parameters");
    EXPECT_EQ(tabs.count(), 1);
    EXPECT_TRUE(plantWindow->CloseControls()); // As at the end of the program.
    EXPECT_EQ(tabs.count(), 0);
}

// Also one without a tree. When it closes, the keys go on in the plant.
TEST_F(PlantFrame, GivesTheKeysToWhatOpens)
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

// Some open things with one click. The second one of a double click would close the menu there.
TEST_F(PlantFrame, OpensTheMenuWithADoubleClickOnEveryDesktop)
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
