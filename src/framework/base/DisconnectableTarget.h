// Prevents other threads from using an object that has been destroyed. Call Disconnect() before you destroy the object.
#pragma once

#include "platform/Event.h"

#include <algorithm>
#include <mutex>
#include <thread>
#include <vector>

template <typename T>
class DisconnectableTarget
{
public:
    explicit DisconnectableTarget(T& target) : m_target(&target) {}

    // Calls `work` with the target object, without holding a lock. Does nothing after Disconnect().
    template <typename Work>
    void Call(Work work)
    {
        const ActiveCall activeCall(*this);
        if (activeCall.target) work(*activeCall.target);
    }

    // Disables Call(), and waits for running calls on other threads. Handles COM calls and messages while waiting.
    void Disconnect()
    {
        std::unique_lock lock(m_mutex);
        m_target = nullptr;
        const auto isOther = [](std::thread::id caller) { return caller != std::this_thread::get_id(); };
        while (std::ranges::any_of(m_callers, isOther)) {
            lock.unlock();
            WaitForObjectPumpingMessages(m_callEnded);
            lock.lock();
        }
    }

private:
    struct ActiveCall
    {
        explicit ActiveCall(DisconnectableTarget& disconnectable) : owner(disconnectable)
        {
            const std::scoped_lock lock(owner.m_mutex);
            target = owner.m_target;
            if (target) owner.m_callers.push_back(std::this_thread::get_id());
        }
        ActiveCall(const ActiveCall&) = delete;
        ActiveCall& operator=(const ActiveCall&) = delete;
        ~ActiveCall()
        {
            if (!target) return;
            const std::scoped_lock lock(owner.m_mutex);
            owner.m_callers.erase(std::ranges::find(owner.m_callers, std::this_thread::get_id()));
            owner.m_callEnded.Set();
        }

        DisconnectableTarget& owner;
        T* target;
    };

    std::mutex m_mutex; // Guards m_target and m_callers. Not held while the target is called.
    T* m_target;

    // The threads that are currently in Call(). A thread that calls Call() recursively appears more than once.
    std::vector<std::thread::id> m_callers;
    Event m_callEnded{Event::Reset::Automatic};
};
