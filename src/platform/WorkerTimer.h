// Calls a function periodically on a thread of its own. The first call happens after one interval. The function may
// stop or destroy the timer.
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
    ~WorkerTimer(); // Stops the timer and waits until the last call has returned.

    void Stop(); // Does not wait. The function may still be running, or may be called once more.

    // Signalled when the last call has returned.
    Event& GetEndedEvent() const { return m_thread.GetEndedEvent(); }

private:
    const std::shared_ptr<Event> m_stopEvent; // Shared with the thread, because the function may destroy the timer.
    Thread m_thread;
};
