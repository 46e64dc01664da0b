// Calls `tick` at regular intervals on a separate thread, starting after the first interval. `tick` may stop or destroy
// the timer.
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
    ~WorkerTimer(); // Stops the timer. Waits for a running `tick`, unless `tick` itself destroys the timer.

    void Stop(); // Does not wait. `tick` may still be running, and may even be called once more.

    // Signalled after Stop(), as soon as `tick` is no longer running and will not be called again.
    Event& GetEndedEvent() const { return m_thread.GetEndedEvent(); }

private:
    const std::shared_ptr<Event> m_stopEvent; // Shared with the thread, because `tick` may destroy the timer.
    Thread m_thread;
};
