// Calls `tick` regularly on a separate thread. `tick` may stop or destroy the timer.
#pragma once

#include "platform/Thread.h"

#include <chrono>
#include <functional>

class WorkerTimer
{
public:
    // Calls `tick` for the first time after one interval.
    WorkerTimer(std::chrono::milliseconds interval, std::function<void()> tick, ModuleLock lock = {});
    WorkerTimer(const WorkerTimer&) = delete;
    WorkerTimer& operator=(const WorkerTimer&) = delete;
    ~WorkerTimer(); // Stops the timer. Waits for a running `tick`, unless `tick` itself destroys the timer.

    void Stop(); // Returns immediately. `tick` may still be running, and may even be called one last time.

    // Signalled when the timer has stopped completely: `tick` is not running and will not be called again.
    Event& GetEndedEvent() const { return m_thread.GetEndedEvent(); }

private:
    // `tick` may destroy the timer, but the thread still checks this event after `tick` returns. So the timer and the
    // thread share the event.
    const std::shared_ptr<Event> m_stopEvent;
    Thread m_thread;
};
