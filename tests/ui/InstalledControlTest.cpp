// The online user interface on the installed DTM, which is connected to a simulated multiplexer.
#include "tests/ui/InstalledControl.h"
#include "ui/framework/NavigationArea.h"

#include <QLabel>
#include <QPushButton>

TEST_F(InstalledControl, ShowsAndChangesTheMultiplexer)
{
    const std::uint8_t retryCounts[] = {1, 2};
    plant.Exchange({.isLong = false, .bytes = {0}}, 145, retryCounts);
    GoOnline();
    OpenWindow(u"Onskor.UICtrl", 3);
    EXPECT_TRUE(Find<QLabel>("Zorvik KX20 Multiplexer"));
    EXPECT_TRUE(Find<QLabel>("Zorvik"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<QLabel>("Connected"); }));

    auto* tree = Find<CNavigationArea>();
    tree->setCurrentItem(tree->findItems("Connection settings", Qt::MatchRecursive).value(0));
    const auto field = [&](const char* text) -> QLineEdit* {
        for (QLineEdit* edit : FindAll<QLineEdit>())
            if (edit->isVisible() && edit->text() == text) return edit;
        return nullptr;
    };
    EXPECT_TRUE(QTest::qWaitFor([&] { return field("1") && field("2"); })); // Busy retries, communication retries.
    Save("connection settings");
    plant.TakeExchanges();
    Enter(*field("1"), "3");
    std::vector<std::vector<std::uint8_t>> written;
    EXPECT_TRUE(QTest::qWaitFor([&] {
        for (const Multiplexer::Exchanged& each : plant.TakeExchanges())
            if (each.command == 145) written.push_back(each.request);
        return !written.empty();
    }));
    EXPECT_EQ(written, (std::vector<std::vector<std::uint8_t>>{{3, 2}}));

    Click(*Find<QPushButton>("Close"));
    frame->WaitFor(u"CloseActiveXControlRequest(window 1");
    EXPECT_FALSE(frame->CloseControl(u"window 1")); // It has done so.
    delete widget;
}
