/*
 * Checks how events wake waiting threads: which event a wait reports, what it resets, and how a
 * wait that also serves the apartment's messages ends by timeout or signal.
 */
#include "platform/Event.h"
#include "platform/Apartment.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

TEST(Event, WaitForAnyReturnsTheFirstEventAndLeavesTheOthersSignalled)
{
    Event manual(Event::Reset::Manual);
    Event first(Event::Reset::Automatic);
    Event second(Event::Reset::Automatic);
    Event* const events[] = {&manual, &first, &second};
    first.Set();
    second.Set();
    // Both automatic events are signalled. The wait returns the lowest index, 1, and resets only
    // that event, so the next wait returns 2.
    EXPECT_EQ(WaitForAny(events, 0ms), 1);
    EXPECT_EQ(WaitForAny(events, 0ms), 2);
    EXPECT_EQ(WaitForAny(events, 1ms), std::nullopt);

    manual.Set();
    EXPECT_TRUE(manual.Wait());
    EXPECT_TRUE(manual.Wait()) << "a manual event stays signalled";
    manual.Clear();
    EXPECT_FALSE(manual.Wait(0ms));
}

TEST(Event, EachSignalWakesOneThreadIfTheResetIsAutomatic)
{
    Event event(Event::Reset::Automatic);
    std::vector<Thread> threads;
    std::atomic<int> woken = 0;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            event.Wait();
            ++woken;
        });
    }
    for (int i = 1; i <= 4; ++i) {
        event.Set();
        // Waits until the signal is used up. A second Set() on an event that is still signalled
        // would be lost, and a thread would sleep forever.
        while (woken < i)
            std::this_thread::yield();
        EXPECT_EQ(woken, i);
    }
}

TEST(Event, WaitForObjectPumpingMessagesTimesOutEvenIfMessagesKeepArriving)
{
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    Event event(Event::Reset::Manual);
    int served = 0;
    // Each call queues the next one, so the queue never becomes empty and only the timeout can end
    // the first wait.
    std::function<void()> postAgain = [&] {
        ++served;
        apartment->Post(postAgain);
    };
    apartment->Post(postAgain);
    EXPECT_FALSE(WaitForObjectPumpingMessages(event, 20ms));
    EXPECT_GT(served, 1);

    apartment->Post([&] { event.Set(); });
    EXPECT_TRUE(WaitForObjectPumpingMessages(event));
}

} // namespace
