/*
 * Checks threads, the timer that runs on a worker thread, the simulated clock and the lock that
 * belongs to a thread. Events force the order of steps between threads where a test depends on it.
 * With a TestClock, sleeping and waiting advance a simulated time, so minutes pass without a real
 * delay.
 */
#include "platform/Thread.h"
#include "platform/Clock.h"
#include "platform/ConnectionLock.h"
#include "platform/WorkerTimer.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

TEST(Thread, SignalsItsEndAndKeepsItsLibraryLoaded)
{
    EXPECT_FALSE(Thread().IsRunning());

    Event mayEnd(Event::Reset::Automatic);
    Thread thread([&] { mayEnd.Wait(); });
    EXPECT_TRUE(thread.IsRunning());
    // A running thread counts as a use of the module, and this use must be over when the event for
    // its end is signalled.
    EXPECT_TRUE(ModuleLock::IsInUse());
    mayEnd.Set();
    EXPECT_TRUE(thread.GetEndedEvent().Wait());
    EXPECT_FALSE(ModuleLock::IsInUse());
}

TEST(Thread, MayDestroyItsOwnThreadObject)
{
    Event ended(Event::Reset::Automatic);
    Event started(Event::Reset::Automatic);
    Thread thread;
    thread = Thread([&] {
        // Waits until the assignment in the outer thread is complete. Otherwise both threads could
        // change `thread` at the same time.
        started.Wait();
        // Drops the object of the thread that is running this code. Waiting for the end of the
        // thread here would block forever.
        thread = Thread();
        ended.Set();
    });
    started.Set();
    EXPECT_TRUE(ended.Wait());
}

TEST(WorkerTimer, CanBeStoppedByItsOwnCallback)
{
    const TestClock clock;
    int ticks = 0;
    std::unique_ptr<WorkerTimer> timer;
    Event ready(Event::Reset::Automatic);
    timer = std::make_unique<WorkerTimer>(1000ms, [&] {
        // The callback uses `timer`, which is still null while the constructor runs. The first
        // tick therefore waits until the assignment is done.
        if (ticks == 0) ready.Wait();
        if (++ticks == 300) timer->Stop();
    });
    ready.Set();
    timer->GetEndedEvent().Wait();
    EXPECT_EQ(ticks, 300);
    // 300 ticks of 1000 ms each are 300 simulated seconds.
    EXPECT_EQ(clock.GetSleptTime(), 300s);
}

TEST(TestClock, AdvancesOnlyDuringSleepsAndWaits)
{
    // One second and four minutes after 23:59:59 make it 00:04:00 on the next day, 241 seconds
    // later. The wait for one hour adds nothing, because its event is already set.
    const TestClock clock({2009, 3, 2, 23, 59, 59, 7});
    const std::int64_t start = Clock::UtcSeconds();
    const std::chrono::milliseconds monotonicStart = Clock::GetMonotonicTime();
    Event stop(Event::Reset::Manual);
    Clock::Sleep(1000ms);
    EXPECT_FALSE(Clock::WaitForStop(4min, stop));
    stop.Set();
    EXPECT_TRUE(Clock::WaitForStop(1h, stop));

    const Clock::LocalTime now = Clock::GetLocalTime();
    EXPECT_EQ(now.day, 3);
    EXPECT_EQ(now.hour, 0);
    EXPECT_EQ(now.minute, 4);
    EXPECT_EQ(now.second, 0);
    EXPECT_EQ(now.millisecond, 7);
    EXPECT_EQ(Clock::UtcSeconds(), start + 241);
    EXPECT_EQ(Clock::GetMonotonicTime(), monotonicStart + 241s);
}

TEST(ConnectionLock, BelongsToAThreadUntilTheThreadReleasesItOrEnds)
{
    ConnectionLock connection;
    EXPECT_TRUE(connection.Acquire(0ms));
    // The owner may acquire the lock repeatedly and must release it as often. After one Release()
    // it is still locked for the other thread.
    EXPECT_TRUE(connection.Acquire(0ms));
    connection.Release();
    Thread([&] {
        EXPECT_FALSE(connection.Acquire(1ms));
        connection.Release(); // Has no effect, because this thread is not the owner.
        EXPECT_FALSE(connection.Acquire(0ms));
    }).Join();
    connection.Release();

    Event acquired(Event::Reset::Automatic);
    Event mayEnd(Event::Reset::Automatic);
    Thread owner([&] {
        EXPECT_TRUE(connection.Acquire(0ms));
        acquired.Set();
        mayEnd.Wait();
    });
    acquired.Wait();
    EXPECT_FALSE(connection.Acquire(0ms));
    mayEnd.Set();
    // The owner ends without calling Release(). The long timeout is merely an upper limit, as the
    // end of the thread may take a moment.
    EXPECT_TRUE(connection.Acquire(60s)) << "its thread has ended";
    connection.Release();

    // Release() must wake a thread that is waiting in Acquire(), otherwise the thread sleeps until its timeout. Try
    // this several times, because the thread may not be waiting yet when Release() is called.
    Event started(Event::Reset::Automatic);
    // Stops at the first failure, so that a missing wake-up does not cost 60 seconds in each
    // round.
    for (int round = 0; round < 20 && !HasFailure(); ++round) {
        EXPECT_TRUE(connection.Acquire(0ms));
        const Thread waiting([&] {
            const auto start = std::chrono::steady_clock::now();
            started.Set();
            EXPECT_TRUE(connection.Acquire(60s));
            EXPECT_LT(std::chrono::steady_clock::now() - start, 60s);
        });
        started.Wait();
        std::this_thread::yield();
        connection.Release();
    }
}

} // namespace
