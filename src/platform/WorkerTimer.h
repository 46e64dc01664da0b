// Ticks on a thread of its own, the first time after one interval. A tick may stop it.
#pragma once

#include "platform/Thread.h"

#include <chrono>
#include <functional>

class WorkerTimer
{
public:
    WorkerTimer(std::chrono::milliseconds interval, std::function<void()> tick, ModuleLock lock = {});
    WorkerTimer(const WorkerTimer&) = delete;
    WorkerTimer& operator=(const WorkerTimer&) = delete;
    ~WorkerTimer(); // Stops, and waits until the last tick has left.

    void Stop(); // Does not wait: one tick may still be running, or about to begin.

    Event& Ended() const { return m_thread.Ended(); } // Signalled once the last tick has left.

private:
    const std::shared_ptr<Event> m_stop; // Shared with the thread: a tick may destroy its timer.
    Thread m_thread;
};
