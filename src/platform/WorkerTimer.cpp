#include "platform/WorkerTimer.h"

#include "platform/Clock.h"

WorkerTimer::WorkerTimer(std::chrono::milliseconds interval, std::function<void()> tick, ModuleLock lock)
    : m_stop(std::make_shared<Event>(Event::Reset::Manual)),
      m_thread(
          [stop = m_stop, interval, tick = std::move(tick)] {
              while (!Clock::Pause(interval, *stop))
                  tick();
          },
          std::move(lock))
{
}

WorkerTimer::~WorkerTimer() { Stop(); }

void WorkerTimer::Stop() { m_stop->Set(); }
