// A recursive lock for a connection. A worker thread holds the lock until its data exchange is finished. If a thread
// ends without releasing the lock, the next thread can acquire it.
#pragma once

#include "platform/Event.h"

#include <chrono>
#include <memory>
#include <mutex>

class ConnectionLock
{
public:
    bool Acquire(std::chrono::milliseconds timeout); // Returns false after a timeout.

    // The owner must call this function once for each Acquire. Calls by other threads have no effect.
    void Release();

private:
    // Tries to make the calling thread the owner. Returns null on success. If another thread is the owner, returns the
    // event that is signalled when that thread ends. `threadEnded` is the corresponding event of the calling thread.
    std::shared_ptr<Event> TryAcquire(const std::shared_ptr<Event>& threadEnded);

    std::mutex m_mutex; // Guards the two members below.
    // Signalled when the owning thread ends. Every thread has its own event, so this pointer also identifies the owner.
    // Null if there is no owner.
    std::shared_ptr<Event> m_ownerEnded;
    int m_acquireCount = 0;
    Event m_released{Event::Reset::Automatic};
};
