#include "platform/ConnectionLock.h"

#include "platform/Deadline.h"

namespace {

// Returns an event that is signalled when the current thread ends.
const std::shared_ptr<Event>& GetThreadEndedEvent()
{
    struct End
    {
        End() = default;
        End(const End&) = delete;
        End& operator=(const End&) = delete;
        ~End() { event->Set(); }

        const std::shared_ptr<Event> event = std::make_shared<Event>(Event::Reset::Manual);
    };
    thread_local const End t_end;
    return t_end.event;
}

} // namespace

bool ConnectionLock::Acquire(std::chrono::milliseconds timeout)
{
    const Deadline deadline(timeout);
    while (true) {
        const std::shared_ptr<Event> owner = TryAcquire(GetThreadEndedEvent());
        if (!owner) return true;
        if (deadline.HasPassed()) return false;
        Event* const changes[] = {&m_released, owner.get()};
        WaitForAny(changes, deadline.RemainingTime());
    }
}

std::shared_ptr<Event> ConnectionLock::TryAcquire(const std::shared_ptr<Event>& callerEnded)
{
    const std::lock_guard lock(m_mutex);
    if (m_ownerThreadEnded != callerEnded) {
        if (m_ownerThreadEnded && !m_ownerThreadEnded->Wait(std::chrono::milliseconds(0))) return m_ownerThreadEnded;
        m_ownerThreadEnded = callerEnded;
        m_acquireCount = 0;
    }
    ++m_acquireCount;
    return nullptr;
}

void ConnectionLock::Release()
{
    {
        const std::lock_guard lock(m_mutex);
        if (m_ownerThreadEnded != GetThreadEndedEvent() || --m_acquireCount > 0) return;
        m_ownerThreadEnded = nullptr;
    }
    m_released.Set();
}
