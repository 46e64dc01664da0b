// Tests the whole program through its window, which shows a simulated plant.
#include "peers/workbench/PlantWindow.h"

#include "tests/ui/WindowTest.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLabel>
#include <QMenu>
#include <QPushButton>
#include <QScreen>
#include <QTabWidget>
#include <QTextBrowser>
#include <QTreeWidget>

#include <algorithm>

namespace {

class PlantWindowTest : public testing::Test, private QtProgram
{
protected:
    PlantWindowTest()
    {
        FrameWindow::SetApplicationStyle();
        plant.Show();
    }
    ~PlantWindowTest() override
    {
        QTimer::singleShot(0, &window, closeProgram);
        QApplication::exec(); // Returns once all devices are disconnected.
    }

    static bool Wait(const std::function<bool()>& condition) { return QTest::qWaitFor(condition, 60000); }

    QTreeWidgetItem* Device(const char* name) const
    {
        const auto found = window.findChild<QTreeWidget*>()->findItems(name, Qt::MatchStartsWith | Qt::MatchRecursive);
        return found.isEmpty() ? nullptr : found.first();
    }
    QString Value(const char* device) const { return Device(device) ? Device(device)->text(1) : QString(); }

    // Clicks `entry` in a device's menu. If the menu has no such entry, closes the menu. Returns the enabled entries.
    QStringList Choose(const char* device, const QString& entry = {}) const
    {
        auto* tree = window.findChild<QTreeWidget*>();
        // QMenu ignores a click if the mouse has not moved since the menu opened. Place the mouse on the device first,
        // so that it must move to reach the menu entry.
        QTest::mouseMove(tree->viewport(), tree->visualItemRect(Device(device)).center());
        QStringList offered;
        QTimer::singleShot(0, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            ASSERT_TRUE(menu);
            onMenuOpened();
            QAction* chosen = nullptr;
            for (QAction* action : menu->actions()) {
                if (action->isEnabled() && !action->isSeparator()) offered << action->text();
                if (action->text() == entry) chosen = action;
            }
            chosen ? QTest::mouseClick(menu, Qt::LeftButton, {}, menu->actionGeometry(chosen).center())
                   : void(menu->close());
        });
        DoubleClick(*tree, *Device(device));
        return offered;
    }
    static void DoubleClick(const QTreeWidget& tree, const QTreeWidgetItem& entry)
    {
        const QPoint place = tree.visualItemRect(&entry).center();
        QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, place);
        QTest::mouseDClick(tree.viewport(), Qt::LeftButton, {}, place);
    }

    static QTreeWidget& VisibleList(const QWidget& page)
    {
        const auto all = page.findChildren<QTreeWidget*>();
        return **std::ranges::find_if(all, &QWidget::isVisible);
    }

    // Checks that no text is missing or cut off.
    static void CheckTexts(const QWidget& page)
    {
        const auto check = [](const QWidget& widget, const QString& text, QSize needed) {
            EXPECT_FALSE(text.startsWith("##")) << text.toStdString();
            EXPECT_FALSE(widget.toolTip().contains("##")) << widget.toolTip().toStdString();
            EXPECT_LE(needed.width(), widget.width()) << text.toStdString();
            EXPECT_LE(needed.height(), widget.height()) << text.toStdString();
        };
        for (const QLabel* label : page.findChildren<QLabel*>())
            if (label->isVisible() && !label->text().isEmpty())
                check(*label, label->text(),
                      label->wordWrap() ? QSize(0, label->heightForWidth(label->width())) : label->sizeHint());
        for (const QAbstractButton* button : page.findChildren<QAbstractButton*>())
            if (button->isVisible() && !button->text().isEmpty())
                check(*button, button->text(), QSize(button->fontMetrics().size(0, button->text())));
        for (const QComboBox* list : page.findChildren<QComboBox*>())
            for (int i = 0; list->isVisible() && i < list->count(); ++i)
                check(*list, list->itemText(i), {});
    }

    // Checks that the help window shows the section `heading`, then closes the window.
    void CheckHelp(const QString& heading) const
    {
        const auto visibleText = [&] {
            auto* help = dynamic_cast<QTextBrowser*>(QApplication::activeWindow());
            if (!help) return QString();
            QTextCursor text = help->cursorForPosition({0, 0});
            text.setPosition(help->cursorForPosition(help->viewport()->rect().bottomRight()).position(),
                             QTextCursor::KeepAnchor);
            return text.selectedText();
        };
        EXPECT_TRUE(Wait([&] { return visibleText().contains(heading); })) << visibleText().toStdString();
        QApplication::activeWindow()->close();
    }

    // Checks that no text is missing or cut off on any page of a user interface.
    void CheckAllPages(const QWidget& page) const
    {
        constexpr int c_loadingTime = 800;
        QTest::qWait(c_loadingTime);
        CheckTexts(page);
        for (auto* tree : page.findChildren<QTreeWidget*>())
            for (QTreeWidgetItemIterator entry(tree); tree->isHeaderHidden() && *entry; ++entry) {
                SCOPED_TRACE((*entry)->text(0).toStdString());
                tree->setCurrentItem(*entry);
                QTest::qWait(c_loadingTime);
                CheckTexts(page);
                // If the environment variable PICTURES names a folder, save a screenshot for the README there.
                const char* folder = std::getenv("PICTURES");
                if (folder && (*entry)->text(0) == "Connection settings")
                    window.grab().save(QString(folder) + "/window.png");
            }
    }

    // Opens a DTM function from the menu of a device, and checks its pages and help. Then calls `work`, and clicks the
    // button `close`.
    void CheckFunction(
        const char* device, const QString& function, const char* helpHeading, const char* close,
        const std::function<void(QWidget& page)>& work = [](QWidget&) {})
    {
        SCOPED_TRACE(function.toStdString());
        ASSERT_TRUE(Choose(device, function).contains(function));
        auto* tabs = window.findChild<QTabWidget*>();
        ASSERT_TRUE(Wait([&] { return tabs->count() == 1; }));
        QWidget& page = *tabs->currentWidget();
        const auto button = [&](const QString& text) {
            for (auto* each : page.findChildren<QAbstractButton*>())
                if (each->text() == text) return each;
            return static_cast<QAbstractButton*>(nullptr);
        };
        CheckAllPages(page);
        if (helpHeading) {
            ASSERT_TRUE(button("Help"));
            QTest::mouseClick(button("Help"), Qt::LeftButton);
            CheckHelp(helpHeading);
        }
        work(page);
        ASSERT_TRUE(button(close));
        QTest::mouseClick(button(close), Qt::LeftButton);
        EXPECT_TRUE(Wait([&] { return tabs->count() == 0; }));
    }

    const ApartmentScope apartment;
    const QtLoopBridge loop;
    PlantWindow plant;
    QWidget& window = plant.GetWindow();
    std::function<void()> closeProgram = [this] { window.close(); }; // The destructor calls this to exit the program.
    std::function<void()> onMenuOpened = [] {};                      // Choose() calls this before it clicks the entry.
};

} // namespace

// The test screen is smaller than the window's normal size, so the window must shrink.
TEST_F(PlantWindowTest, FitsOnTheScreen)
{
    EXPECT_TRUE(Wait([&] { return window.screen()->availableGeometry().contains(window.frameGeometry()); }));
}

// The test is empty, because the fixture's destructor closes the window.
TEST_F(PlantWindowTest, CanBeClosedBeforeItIsConnected) {}

TEST_F(PlantWindowTest, CanBeClosedWhileItSearchesForInstruments)
{
    ASSERT_TRUE(Wait([&] { return Value("KX20").startsWith("search"); }));
}

TEST_F(PlantWindowTest, RunsTheMethodsOfTheMultiplexer)
{
    ASSERT_TRUE(Wait([&] { return Value("PT-101").endsWith("bar"); }));
    const QStringList offered = Choose("KX20", "Self test");
    for (const char* method : {"Search", "Pass commands on", "Restart"})
        EXPECT_EQ(offered.filter(method).size(), 1) << method;
    const QTabWidget& tabs = *window.findChild<QTabWidget*>();
    ASSERT_EQ(tabs.count(), 1);
    EXPECT_EQ(tabs.tabText(0), "KX20: Online parameters");
    EXPECT_TRUE(Wait([&] {
        return std::ranges::any_of(tabs.currentWidget()->findChildren<QAbstractButton*>(),
                                   [](const auto* button) { return button->isVisible() && button->text() == "OK"; });
    }));
    // The program must be able to exit while a device method is waiting for user input.
    closeProgram = [this] { plant.Close(); };
}

// The user presses Ctrl-C in the terminal while the menu is open and the instruments are being read.
TEST_F(PlantWindowTest, CanBeInterruptedBeforeAMethodStarts)
{
    ASSERT_TRUE(Wait([&] { return Value("KX20") == "12 instruments"; }));
    closeProgram = [this] {
        onMenuOpened = [this] { plant.Close(); };
        EXPECT_TRUE(Choose("KX20", "Self test").contains("Self test"));
    };
}

TEST_F(PlantWindowTest, SwitchesBetweenDeviceTreeAndPageWithF6)
{
    QTreeWidget& plantTree = *window.findChild<QTreeWidget*>();
    ASSERT_TRUE(Wait([&] { return Value("PT-101").endsWith("bar"); }));
    Choose("KX20", "Online parameters");
    const auto isInPage = [&] { return qobject_cast<QTreeWidget*>(window.focusWidget()) && !plantTree.hasFocus(); };
    ASSERT_TRUE(Wait(isInPage));
    window.activateWindow(); // Without a real screen, no window is active after a menu closes.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    const QWidget* before = window.focusWidget();
    QTest::keyClick(window.focusWidget(), Qt::Key_F6);
    EXPECT_TRUE(plantTree.hasFocus());
    QTest::keyClick(window.focusWidget(), Qt::Key_F6);
    EXPECT_EQ(window.focusWidget(), before);

    plantTree.setFocus();
    Choose("KX20", "Self test");
    EXPECT_TRUE(Wait([&] {
        const auto* button = qobject_cast<QAbstractButton*>(window.focusWidget());
        return button && button->text() == "OK";
    }));
    closeProgram = [this] { plant.Close(); };
}

TEST_F(PlantWindowTest, OpensAllFunctionsOfItsDevices)
{
    ASSERT_TRUE(Wait([&] { return Value("PT-101").endsWith("bar"); }));
    CheckFunction("KX20", "Online parameters", "Online parameters", "Close");
    CheckFunction("KX20", "Instrument List", "Instrument list", "Close");
    CheckFunction("HART line", "About", nullptr, "Close");
    CheckFunction("HART line", "Polling addresses", "Addresses at a serial port", "Close",
                  [](QWidget& page) { EXPECT_FALSE(VisibleList(page).isEnabled()); });

    Choose("KX20", "Disconnect");
    ASSERT_TRUE(Wait([&] { return Value("KX20") == "disconnected"; }));
    CheckFunction("KX20", "Configuration", "Address of the multiplexer", "OK", [this](QWidget& page) {
        page.findChild<QComboBox*>()->setCurrentText("5");
        const QSize size = window.size();
        window.resize(1, 1); // All buttons must fit into the smallest window.
        QTest::qWait(0);
        for (const auto* button : page.findChildren<QPushButton*>())
            EXPECT_TRUE(page.rect().contains(QRect(button->mapTo(&page, QPoint()), button->size())));
        window.resize(size);
    });
    CheckFunction("HART line", "Polling addresses", "Addresses at a serial port", "Close", [](QWidget& page) {
        const QTreeWidget& list = VisibleList(page);
        ASSERT_TRUE(list.topLevelItem(0)->text(0) == "5");
        EXPECT_EQ(list.topLevelItem(0)->text(3), "Zorvik");
        QTimer::singleShot(0, [] {
            ASSERT_TRUE(Wait([] { return qobject_cast<QLineEdit*>(QApplication::focusWidget()); }));
            QTest::keyClicks(QApplication::focusWidget(), "7");
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        });
        DoubleClick(list, *list.topLevelItem(0));
        EXPECT_TRUE(list.topLevelItem(0)->text(0) == "7");
    });
    Choose("KX20", "Connect");
    EXPECT_TRUE(Wait([&] { return Value("PT-101").endsWith("bar"); }));

    // Leave this user interface open to test that the program can still exit.
    Choose("KX20", "Online parameters");
    EXPECT_TRUE(Wait([&] { return window.findChild<QTabWidget*>()->count() == 1; }));
}
