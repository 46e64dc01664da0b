// A recursive lock for a connection. If the owning thread ends, the lock is released automatically.
#pragma once

#include "platform/Event.h"

#include <chrono>
#include <memory>
#include <mutex>

class ConnectionLock
{
public:
    bool Acquire(std::chrono::milliseconds timeout); // Returns false after a timeout.
    void Release();                                  // Has no effect if another thread owns the lock.

private:
    // Returns null on success. Otherwise, returns an event that is signalled when the owning thread ends.
    std::shared_ptr<Event> TryAcquire(const std::shared_ptr<Event>& callerEnded);

    std::mutex m_mutex;                        // Guards m_ownerThreadEnded and m_acquireCount.
    std::shared_ptr<Event> m_ownerThreadEnded; // Null if no thread owns this ConnectionLock.
    int m_acquireCount = 0;
    Event m_released{Event::Reset::Automatic};
};
