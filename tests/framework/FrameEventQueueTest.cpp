#include "framework/frame/FrameEventQueue.h"

#include "peers/frame/Frame.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

// The first event blocks, as if it showed a message box. Meanwhile, another thread must be able to add all the other
// events.
TEST(FrameEventQueue, SendsEventsInOrderWithoutBlockingTheSender)
{
    const FrameScope frame(FrameVersion::Fdt121);
    FrameEventQueue events;
    events.Open(*frame->Identity());
    std::string sent;
    std::vector<int> reports;
    Event isShown(Event::Reset::Manual);
    Event hasAddedAll(Event::Reset::Manual);
    Event isOver(Event::Reset::Manual);
    const Thread sender([&] {
        events.AddEvent([&] {
            sent += "message ";
            isShown.Set();
            EXPECT_TRUE(WaitForObjectPumpingMessages(hasAddedAll, std::chrono::seconds(30)));
            PumpMessagesExceptInput();
            sent += "closed ";
        });
        EXPECT_TRUE(isShown.Wait(std::chrono::seconds(30)));
        for (int progress = 1; progress <= 1000; ++progress)
            events.AddEvent([&, progress] { reports.push_back(progress); }, true);
        events.AddEvent([&] { sent += "done "; });
        events.AddEvent([&] { sent += "progress "; }, true);
        events.AddEvent([&] { isOver.Set(); });
        hasAddedAll.Set();
    });
    EXPECT_TRUE(WaitForObjectPumpingMessages(isOver, std::chrono::seconds(30)));
    EXPECT_EQ(sent, "message closed done progress ");
    ASSERT_EQ(reports.size(), 100u); // A full queue drops progress reports, but never the latest one.
    EXPECT_EQ(reports.front(), 1);
    EXPECT_EQ(reports.back(), 1000);

    events.AddEvent([&] { sent = "at once "; });
    EXPECT_EQ(sent, "at once ");
    Thread([&] { events.AddEvent([&] { sent += "older "; }); }).Join();
    events.AddEvent([&] { sent += "newer "; });
    PumpMessagesExceptInput();
    EXPECT_EQ(sent, "at once older newer ");
    events.Close();
}
