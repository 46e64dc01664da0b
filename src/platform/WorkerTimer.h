// Ticks on a thread of its own, the first time after one interval. A tick may stop it.
#pragma once

#include "platform/Thread.h"

#include <chrono>
#include <functional>

class WorkerTimer
{
public:
    WorkerTimer(std::chrono::milliseconds interval, std::function<void()> tick);
    ~WorkerTimer(); // Stops, and waits until the last tick has left.

    void Stop(); // No tick starts afterwards. Does not wait.

private:
    Event m_stop{Event::Reset::Manual};
    Thread m_thread;
};
