// A deadline for functions that wait with a timeout. Internal to the platform library.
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

    explicit Deadline(std::optional<std::chrono::milliseconds> timeout)
    {
        if (timeout) m_end = Clock::now() + std::min<std::chrono::milliseconds>(*timeout, c_longestTimeout);
    }

    bool HasPassed() const { return m_end && Clock::now() >= *m_end; }

    // Returns at most one day, to avoid overflows in system functions. Repeat the wait until HasPassed() is true.
    std::chrono::milliseconds RemainingTime() const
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
    static constexpr std::chrono::hours c_longestTimeout{100000}; // A longer timeout could overflow m_end.

    std::optional<Clock::time_point> m_end;
};
