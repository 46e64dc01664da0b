#pragma once

#include <condition_variable>
#include <mutex>

// Lets two threads take turns by calling WaitForTurn() and then PassTurnTo().
class Turns
{
public:
    void PassTurnTo(int thread)
    {
        {
            const std::lock_guard lock(m_mutex);
            m_activeThread = thread;
        }
        m_signal.notify_one();
    }

    void WaitForTurn(int thread)
    {
        std::unique_lock lock(m_mutex);
        m_signal.wait(lock, [&] { return m_activeThread == thread; });
    }

private:
    std::mutex m_mutex; // Guards m_activeThread.
    std::condition_variable m_signal;
    int m_activeThread = 0;
};
