// Calls the `tick` callback at regular intervals on a separate thread. `tick` may stop or destroy the timer.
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

    void Stop(); // Stops the timer without waiting, so `tick` may still be running or be called one last time.

    // Signalled when `tick` is not running and will not be called again.
    Event& GetEndedEvent() const { return m_thread.GetEndedEvent(); }

private:
    // Shared with the thread: if the `tick` callback destroys this timer, the thread still checks the event afterwards.
    const std::shared_ptr<Event> m_stopEvent;
    Thread m_thread;
};
