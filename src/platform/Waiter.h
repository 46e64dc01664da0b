// For the platform's own files: how threads sleep until an event wakes them.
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
        if (longest) m_end = Clock::now() + std::min<std::chrono::milliseconds>(*longest, c_endless);
    }

    bool HasPassed() const { return m_end && Clock::now() >= *m_end; }

    std::chrono::milliseconds Left() const
    {
        if (!m_end) return c_endless;
        return std::max(std::chrono::ceil<std::chrono::milliseconds>(*m_end - Clock::now()),
                        std::chrono::milliseconds(0));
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
    static constexpr std::chrono::hours c_endless{24}; // Long, but no loop that is lent to us overflows with it.

    std::optional<Clock::time_point> m_end;
};

class Waiter
{
public:
    virtual void Wake() = 0; // Any thread. Ends the Sleep that runs, or the next one.

    // On its own thread. Whoever sleeps looks for himself what has changed; there may be nothing.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
