/*
 * Checks that events told by another thread run one at a time, in order, while the frame's thread
 * pumps messages, and that telling them does not block the caller. The first event keeps the
 * frame's thread busy until the rest have been told, which makes the order predictable.
 */
#include "framework/frame/PostedEvents.h"

#include "peers/frame/Frame.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

// The frame shows the first message until another thread has told everything else.
TEST(PostedEvents, ComeOneAfterTheOtherAndHoldUpNobody)
{
    const FrameScope frame(FrameVersion::Fdt121);
    PostedEvents events;
    events.Open(*frame->Identity());
    std::string seen;
    std::vector<int> reports;
    Event isShown(Event::Reset::Manual);
    Event isToldAll(Event::Reset::Manual);
    Event isOver(Event::Reset::Manual);
    const Thread teller([&] {
        events.Tell([&] {
            seen += "message ";
            isShown.Set();
            EXPECT_TRUE(WaitForObjectPumpingMessages(isToldAll, std::chrono::seconds(30)));
            // Pumping inside an event must not start the waiting ones, or their text would appear
            // before "closed".
            PumpMessagesExceptInput();
            seen += "closed ";
        });
        EXPECT_TRUE(isShown.Wait(std::chrono::seconds(30)));
        // The argument true lets newer events of this kind displace waiting ones. The number is
        // copied because the event runs after the loop has moved on.
        for (int progress = 1; progress <= 1000; ++progress)
            events.Tell([&, progress] { reports.push_back(progress); }, true);
        events.Tell([&] { seen += "done "; });
        events.Tell([&] { seen += "progress "; }, true);
        events.Tell([&] { isOver.Set(); });
        isToldAll.Set();
    });
    EXPECT_TRUE(WaitForObjectPumpingMessages(isOver, std::chrono::seconds(30)));
    EXPECT_EQ(seen, "message closed done progress ");
    ASSERT_EQ(reports.size(), 100u); // It misses some, but never the last one.
    EXPECT_EQ(reports.front(), 1);
    EXPECT_EQ(reports.back(), 1000);

    // On the frame's own thread, with nothing waiting, the event runs before Tell returns.
    events.Tell([&] { seen = "at once "; });
    EXPECT_EQ(seen, "at once ");
    Thread([&] { events.Tell([&] { seen += "older "; }); }).Join();
    // An older event is still waiting, so this one must queue behind it instead of running at
    // once.
    events.Tell([&] { seen += "newer "; });
    PumpMessagesExceptInput();
    EXPECT_EQ(seen, "at once older newer ");
    events.Close();
}
