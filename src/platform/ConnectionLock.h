// The ownership of a connection, which a worker keeps for a whole exchange. It belongs to a thread, which may take it
// again; an owner whose thread has ended leaves it to the next.
#pragma once

#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>

class ConnectionLock
{
public:
    bool Acquire(std::chrono::milliseconds longest); // False if the time ran out.
    void Release();                                  // By the owner, once for each Acquire.

private:
    std::mutex m_mutex; // Guards the members below.
    std::condition_variable m_released;
    std::weak_ptr<void> m_owner; // A token that lives as long as the owning thread.
    int m_count = 0;
};
