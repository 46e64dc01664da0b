// The online user interface on the installed DTM, which is connected to a simulated multiplexer.
#include "tests/ui/InstalledControl.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/controls/FdtImageControl.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>

namespace {

struct OnlinePages : InstalledControl
{
    // The multiplexer has this setting when the window opens.
    void OpenWith(std::uint8_t command, const Bytes& setting)
    {
        plant.Exchange({.isLong = false, .bytes = {0}}, command, setting);
        GoOnline();
        OpenWindow(u"Onskor.UICtrl", 3);
    }
    void SelectPage(const char* name) const
    {
        auto* tree = Find<CNavigationArea>();
        tree->setCurrentItem(tree->findItems(name, Qt::MatchRecursive).value(0));
    }
    // What the next command of this number tells the multiplexer.
    Bytes WaitForCommand(std::uint8_t command)
    {
        Bytes request;
        EXPECT_TRUE(QTest::qWaitFor([&] {
            for (const Multiplexer::Exchanged& each : plant.TakeExchanges())
                if (each.command == command) request = each.request;
            return !request.empty();
        }));
        return request;
    }
};

} // namespace

TEST_F(OnlinePages, ShowAndChangeNumbers)
{
    OpenWith(145, {1, 2});
    EXPECT_TRUE(Find<QLabel>("Zorvik KX20 Multiplexer"));
    EXPECT_TRUE(Find<QLabel>("Zorvik"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<QLabel>("Connected"); }));

    SelectPage("Connection settings");
    const auto field = [&](const char* text) -> QLineEdit* {
        for (QLineEdit* edit : FindAll<QLineEdit>())
            if (edit->isVisible() && edit->text() == text) return edit;
        return nullptr;
    };
    EXPECT_TRUE(QTest::qWaitFor([&] { return field("1") && field("2"); })); // Busy retries, communication retries.
    Save("connection settings");
    plant.TakeExchanges();
    Enter(*field("1"), "3");
    EXPECT_EQ(WaitForCommand(145), (Bytes{3, 2}));

    Click(*Find<QPushButton>("Close"));
    frame->WaitFor(u"CloseActiveXControlRequest(window 1");
    EXPECT_FALSE(frame->CloseControl(u"window 1")); // It has done so.
    delete widget;
}

TEST_F(OnlinePages, ShowThePictureListsAndFlags)
{
    plant.SetIdentity({.maker = 64, .type = 239, .id = {5, 6, 7}, .flags = 5});
    OpenWith(147, {3});
    const QWidget* picture = Find<CFdtImageControl>();
    ASSERT_TRUE(picture);
    EXPECT_EQ(PlaceOnPage(*picture), QRect(22, 48, 480, 320));

    SelectPage("Connection settings");
    QComboBox* list = nullptr;
    for (QComboBox* each : FindAll<QComboBox>())
        if (PlaceOnPage(*each).topLeft() == QPoint(248, 168)) list = each;
    ASSERT_TRUE(list);
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->currentText() == "3: loop current and all dynamic variables"; }));
    plant.TakeExchanges();
    Click(*list);
    QTest::keyClicks(list->view(), "2");
    QTest::keyClick(list->view(), Qt::Key_Return);
    EXPECT_EQ(WaitForCommand(147), (Bytes{2}));

    SelectPage("Device data");
    const std::vector<QCheckBox*> flags = FindAll<QCheckBox>();
    const auto areShown = [&] { return flags[0]->isChecked() && !flags[1]->isChecked() && flags[2]->isChecked(); };
    ASSERT_EQ(flags.size(), 3u);
    EXPECT_TRUE(QTest::qWaitFor(areShown));
    for (QCheckBox* flag : flags)
        Click(*flag);
    EXPECT_TRUE(areShown());
    Save("device data");
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}
