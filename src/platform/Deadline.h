// For the platform's own files: when a wait ends.
#pragma once

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>

class Deadline
{
public:
    using Clock = std::chrono::steady_clock;

    explicit Deadline(std::optional<std::chrono::milliseconds> longest)
    {
        if (longest) m_end = Clock::now() + std::min<std::chrono::milliseconds>(*longest, c_years);
    }

    bool HasPassed() const { return m_end && Clock::now() >= *m_end; }

    // A day at most, so that no system call or foreign loop overflows with it: look again after the wait.
    std::chrono::milliseconds Left() const
    {
        constexpr std::chrono::milliseconds day = std::chrono::hours(24);
        if (!m_end) return day;
        return std::clamp(std::chrono::ceil<std::chrono::milliseconds>(*m_end - Clock::now()),
                          std::chrono::milliseconds(0), day);
    }

    template <typename Condition>
    void Wait(std::condition_variable& signal, std::unique_lock<std::mutex>& lock, Condition condition) const
    {
        if (m_end)
            signal.wait_until(lock, *m_end, condition);
        else
            signal.wait(lock, condition);
    }

private:
    static constexpr std::chrono::hours c_years{100000}; // Nobody waits longer, and the clock does not overflow.

    std::optional<Clock::time_point> m_end;
};
