#include "platform/Thread.h"

#include <optional>
#include <utility>

#include <unistd.h>

Thread::Thread() : m_endedEvent(std::make_shared<Event>(Event::Reset::Manual)) { m_endedEvent->Set(); }

Thread::Thread(std::function<void()> body, ModuleLock lock)
    : m_endedEvent(std::make_shared<Event>(Event::Reset::Manual)),
      m_thread([body = std::move(body), lock = std::optional(lock), ended = m_endedEvent]() mutable {
          body();
          // Destroy `body` and its captured objects before setting the event, because code that waits for the event
          // relies on this.
          body = nullptr;
          lock.reset();
          ended->Set();
      })
{
}

Thread::Thread(Thread&& other) : Thread()
{
    std::swap(m_endedEvent, other.m_endedEvent);
    std::swap(m_thread, other.m_thread);
}

Thread& Thread::operator=(Thread&& other)
{
    Thread former = std::move(*this);
    std::swap(m_endedEvent, other.m_endedEvent);
    std::swap(m_thread, other.m_thread);
    return *this;
}

Thread::~Thread()
{
    Join();
    // A thread that destroys its own Thread object cannot join itself, so detach the thread.
    if (m_thread.joinable()) m_thread.detach();
}

bool Thread::IsRunning() const { return !m_endedEvent->Wait(std::chrono::milliseconds(0)); }

Event& Thread::GetEndedEvent() const { return *m_endedEvent; }

void Thread::Join()
{
    if (m_thread.joinable() && m_thread.get_id() != std::this_thread::get_id()) m_thread.join();
}

void Thread::Detach()
{
    if (m_thread.joinable()) m_thread.detach();
}

unsigned long Thread::CurrentId() { return static_cast<unsigned long>(gettid()); }
