// The ownership of a connection, which a worker keeps for a whole exchange. It belongs to a thread, which may take it
// again; an owner whose thread has ended leaves it to the next.
#pragma once

#include "platform/Event.h"

#include <chrono>
#include <memory>
#include <mutex>

class ConnectionLock
{
public:
    bool Acquire(std::chrono::milliseconds longest); // False if the time ran out.
    void Release();                                  // By the owner, once for each Acquire.

private:
    // Answers the owner if that is another thread, else null.
    std::shared_ptr<Event> TryAcquire(const std::shared_ptr<Event>& thread);

    std::mutex m_mutex;             // Guards the two members below.
    std::shared_ptr<Event> m_owner; // The end of the owning thread; null if there is none.
    int m_count = 0;
    Event m_released{Event::Reset::Automatic};
};
