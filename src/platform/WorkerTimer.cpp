/*
 * Before each call, the thread waits one interval on the stop event it shares with the timer, so
 * setting that event ends the loop.
 */
#include "platform/WorkerTimer.h"

#include "platform/Clock.h"

WorkerTimer::WorkerTimer(std::chrono::milliseconds interval, std::function<void()> tick, ModuleLock lock)
    : m_stopEvent(std::make_shared<Event>(Event::Reset::Manual)),
      m_thread(
          [stop = m_stopEvent, interval, tick = std::move(tick)] {
              while (!Clock::WaitForStop(interval, *stop))
                  tick();
          },
          std::move(lock))
{
}

WorkerTimer::~WorkerTimer() { Stop(); }

void WorkerTimer::Stop() { m_stopEvent->Set(); }
