// Someone whom other threads call through a plain pointer, and who may leave while they do.
#pragma once

#include "platform/Event.h"

#include <algorithm>
#include <mutex>
#include <thread>
#include <vector>

template <typename T>
class CallTarget
{
public:
    explicit CallTarget(T& target) : m_target(&target) {}

    // Does nothing once the target has left. No lock is held during the call.
    template <typename Work>
    void Call(Work work)
    {
        const Visit visit(*this);
        if (visit.target) work(*visit.target);
    }

    // Nobody calls the target afterwards. If another thread is just doing so, this one waits for its end and serves
    // calls meanwhile.
    void Leave()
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
    struct Visit
    {
        explicit Visit(CallTarget& owner) : place(owner)
        {
            const std::scoped_lock lock(place.m_mutex);
            target = place.m_target;
            if (target) place.m_callers.push_back(std::this_thread::get_id());
        }
        Visit(const Visit&) = delete;
        Visit& operator=(const Visit&) = delete;
        ~Visit()
        {
            if (!target) return;
            const std::scoped_lock lock(place.m_mutex);
            place.m_callers.erase(std::ranges::find(place.m_callers, std::this_thread::get_id()));
            place.m_callEnded.Set();
        }

        CallTarget& place;
        T* target;
    };

    std::mutex m_mutex; // Guards the two members below.
    T* m_target;
    std::vector<std::thread::id> m_callers; // Of calls that have not returned; they nest.
    Event m_callEnded{Event::Reset::Automatic};
};
