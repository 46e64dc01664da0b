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
    Event isToldAll(Event::Reset::Manual);
    Event isOver(Event::Reset::Manual);
    const Thread teller([&] {
        events.Tell([&] {
            seen += "message ";
            EXPECT_TRUE(WaitForObjectPumpingMessages(isToldAll, std::chrono::seconds(30)));
            PumpMessagesExceptInput();
            seen += "closed ";
        });
        for (const char* progress : {"1% ", "2% ", "3% "})
            events.Tell([&, progress] { seen += progress; }, true);
        events.Tell([&] { seen += "done "; });
        events.Tell([&] { seen += "1% again "; }, true);
        events.Tell([&] { isOver.Set(); });
        isToldAll.Set();
    });
    EXPECT_TRUE(WaitForObjectPumpingMessages(isOver, std::chrono::seconds(30)));
    EXPECT_EQ(seen, "message closed 3% done 1% again ");
    events.Tell([&] { seen = "at once"; });
    EXPECT_EQ(seen, "at once");
    events.Close();
}
