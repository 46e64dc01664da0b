#include "platform/Clock.h"

#include <ctime>
#include <mutex>
#include <optional>
#include <thread>

using namespace std::chrono;

namespace {

// The state of the current TestClock.
struct TestTime
{
    std::mutex mutex;                              // Guards the members below.
    std::optional<system_clock::time_point> start; // Empty if there is no TestClock.
    milliseconds slept{0};
};

TestTime& GetTestTime()
{
    // Never destroyed, because detached threads may still read the clock after main() returns.
    static TestTime& time = *new TestTime;
    return time;
}

system_clock::time_point Now()
{
    TestTime& test = GetTestTime();
    const std::lock_guard lock(test.mutex);
    return test.start ? *test.start + test.slept : system_clock::now();
}

// Advances the TestClock by `duration`. Returns false if there is no TestClock.
bool AdvanceTestClock(milliseconds duration)
{
    TestTime& test = GetTestTime();
    {
        const std::lock_guard lock(test.mutex);
        if (!test.start) return false;
        test.slept += duration;
    }
    // The caller may be waiting in a loop until another thread has finished its work, so let other threads run.
    std::this_thread::yield();
    return true;
}

} // namespace

Clock::LocalTime Clock::GetLocalTime()
{
    const system_clock::time_point now = Now();
    LocalTime time = GetLocalTime(system_clock::to_time_t(floor<std::chrono::seconds>(now)));
    time.millisecond = static_cast<int>((floor<milliseconds>(now) - floor<std::chrono::seconds>(now)).count());
    return time;
}

Clock::LocalTime Clock::GetLocalTime(std::int64_t utcSeconds)
{
    const std::time_t seconds = utcSeconds;
    std::tm parts{};
    localtime_r(&seconds, &parts);
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec, 0};
}

std::int64_t Clock::UtcSeconds() { return floor<seconds>(Now()).time_since_epoch().count(); }

milliseconds Clock::GetMonotonicTime()
{
    {
        TestTime& test = GetTestTime();
        const std::lock_guard lock(test.mutex);
        if (test.start) return test.slept;
    }
    return floor<milliseconds>(steady_clock::now().time_since_epoch());
}

void Clock::Sleep(milliseconds duration)
{
    if (!AdvanceTestClock(duration)) std::this_thread::sleep_for(duration);
}

bool Clock::WaitForStop(milliseconds duration, Event& stop)
{
    if (stop.Wait(milliseconds(0))) return true;
    return !AdvanceTestClock(duration) && stop.Wait(duration);
}

TestClock::TestClock(Clock::LocalTime start)
{
    std::tm parts{};
    parts.tm_year = start.year - 1900;
    parts.tm_mon = start.month - 1;
    parts.tm_mday = start.day;
    parts.tm_hour = start.hour;
    parts.tm_min = start.minute;
    parts.tm_sec = start.second;
    parts.tm_isdst = -1;

    TestTime& test = GetTestTime();
    const std::lock_guard lock(test.mutex);
    test.start = system_clock::from_time_t(std::mktime(&parts)) + milliseconds(start.millisecond);
    test.slept = milliseconds(0);
}

TestClock::~TestClock()
{
    TestTime& test = GetTestTime();
    const std::lock_guard lock(test.mutex);
    test.start.reset();
}

milliseconds TestClock::GetSleptTime() const
{
    TestTime& test = GetTestTime();
    const std::lock_guard lock(test.mutex);
    return test.slept;
}
