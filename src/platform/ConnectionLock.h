// A recursive lock that reserves a connection for one thread. If the thread ends without releasing the lock, another
// thread can acquire it.
#pragma once

#include "platform/Event.h"

#include <chrono>
#include <memory>
#include <mutex>

class ConnectionLock
{
public:
    bool Acquire(std::chrono::milliseconds timeout); // Returns false after a timeout.

    // Must be called once for each successful Acquire(). Has no effect if another thread owns the lock.
    void Release();

private:
    // Returns null on success, or the event that is signalled when the owning thread ends. `callerEnded` is
    // signalled when the calling thread ends.
    std::shared_ptr<Event> TryAcquire(const std::shared_ptr<Event>& callerEnded);

    std::mutex m_mutex; // Guards the two members below.
    // Signalled when the owning thread ends, and null if there is no owner. Identifies the owner, because every thread
    // has its own event.
    std::shared_ptr<Event> m_ownerThreadEnded;
    int m_acquireCount = 0;
    Event m_released{Event::Reset::Automatic};
};
