#include "framework/frame/FrameEventQueue.h"

#include "peers/frame/Frame.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

// The frame shows the first message until another thread has sent all other notifications.
TEST(FrameEventQueue, AreSentInOrderWithoutBlockingTheSender)
{
    const FrameScope frame(FrameVersion::Fdt121);
    FrameEventQueue events;
    events.Open(*frame->Identity());
    std::string seen;
    std::vector<int> reports;
    Event isShown(Event::Reset::Manual);
    Event isToldAll(Event::Reset::Manual);
    Event isOver(Event::Reset::Manual);
    const Thread teller([&] {
        events.AddEvent([&] {
            seen += "message ";
            isShown.Set();
            EXPECT_TRUE(WaitForObjectPumpingMessages(isToldAll, std::chrono::seconds(30)));
            PumpMessagesExceptInput();
            seen += "closed ";
        });
        EXPECT_TRUE(isShown.Wait(std::chrono::seconds(30)));
        for (int progress = 1; progress <= 1000; ++progress)
            events.AddEvent([&, progress] { reports.push_back(progress); }, true);
        events.AddEvent([&] { seen += "done "; });
        events.AddEvent([&] { seen += "progress "; }, true);
        events.AddEvent([&] { isOver.Set(); });
        isToldAll.Set();
    });
    EXPECT_TRUE(WaitForObjectPumpingMessages(isOver, std::chrono::seconds(30)));
    EXPECT_EQ(seen, "message closed done progress ");
    ASSERT_EQ(reports.size(), 100u); // Some reports are skipped, but never the last one.
    EXPECT_EQ(reports.front(), 1);
    EXPECT_EQ(reports.back(), 1000);

    events.AddEvent([&] { seen = "at once "; });
    EXPECT_EQ(seen, "at once ");
    Thread([&] { events.AddEvent([&] { seen += "older "; }); }).Join();
    events.AddEvent([&] { seen += "newer "; });
    PumpMessagesExceptInput();
    EXPECT_EQ(seen, "at once older newer ");
    events.Close();
}
