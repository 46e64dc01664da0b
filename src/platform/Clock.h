// Provides the current time and lets threads sleep. Tests can use a TestClock to avoid real waiting.
#pragma once

#include "platform/Event.h"

#include <chrono>
#include <cstdint>

class Clock
{
public:
    struct LocalTime
    {
        int year, month, day, hour, minute, second, millisecond;
    };

    static LocalTime GetLocalTime();

    // Converts seconds since 1970 (UTC) to local time.
    static LocalTime GetLocalTime(std::int64_t utcSeconds);

    static std::int64_t UtcSeconds();                    // Seconds since 1970.
    static std::chrono::milliseconds GetMonotonicTime(); // Measured from an arbitrary start.

    static void Sleep(std::chrono::milliseconds duration);

    // Returns true as soon as `stop` is signalled, or false after `duration`.
    static bool WaitForStop(std::chrono::milliseconds duration, Event& stop);
};

// While a TestClock exists, Clock functions advance the time instead of waiting. Event::Wait() still takes real time.
class TestClock
{
public:
    explicit TestClock(Clock::LocalTime start = {2009, 3, 2, 9, 5, 3, 7});
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;
    ~TestClock();

    // Returns how far Clock::Sleep() and Clock::WaitForStop() have advanced the test clock.
    std::chrono::milliseconds GetSleptTime() const;
};
