// All pauses and times of the program, so that a test runs a five-minute poll in no time.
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

    static LocalTime Local();
    static LocalTime Local(std::int64_t utcSeconds); // The local time of a moment since 1970.
    static std::int64_t UtcSeconds();                // Since 1970.
    static std::chrono::milliseconds Ticks();        // Since some moment; never goes back.

    static void Sleep(std::chrono::milliseconds length);

    // The pause of a timer: false when its time has come, true as soon as `stop` is signalled.
    static bool Pause(std::chrono::milliseconds length, Event& stop);
};

// While it lives, time stands still except for sleeps and pauses, which end at once and move it on. A wait for another
// thread keeps its real time-out.
class TestClock
{
public:
    explicit TestClock(Clock::LocalTime start = {2009, 3, 2, 9, 5, 3, 7});
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;
    ~TestClock();

    std::chrono::milliseconds Slept() const; // The sum of all sleeps and pauses.
};
