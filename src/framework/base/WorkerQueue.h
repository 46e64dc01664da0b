// Hands work to a thread of its own, which handles one item after the other.
//
//     Threading::CWorkerQueue<std::unique_ptr<Request>> queue;
//     queue.Start([this](auto& request) { Handle(*request); });
//     if (!queue.PushBack(std::move(request))) ...   // refused: the request is still ours
//
// Pause goes before work, and work before the end: whatever was queued when Stop came is still handled.
#pragma once

#include "framework/base/BaseException.h"
#include "platform/Apartment.h"
#include "platform/Thread.h"

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <system_error>
#include <utility>
#include <vector>

namespace Threading {

// `Item` is a pointer that says who owns it; it is dropped as soon as its handler has returned.
template <typename Item>
class CWorkerQueue
{
public:
    using Handler = std::function<void(Item& item)>;

    ~CWorkerQueue() { Stop(false); } // An owner whose handler may need this thread calls Stop(true) before.

    // Does nothing if the worker runs, or has still to end. The handler runs on the worker, which has an apartment of
    // its own.
    void Start(Handler handler)
    {
        const std::scoped_lock lock(m_mutex);
        if (m_thread && m_thread->IsRunning()) return;
        m_handler = std::move(handler);
        try {
            m_thread = std::make_shared<Thread>([this] { Work(); });
        } catch (const std::system_error&) {
            throw std::runtime_error("CWorkerQueue: Thread creation failed!");
        }
        m_isRunning = true;
    }

    // Returns when all that was queued is handled and the worker has ended. With `pumpMessages` this thread serves
    // calls and messages meanwhile. If another thread is stopping the queue already, both wait. Not from the handler.
    // False if the time ran out: the worker will end all the same, and another call waits on.
    bool Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> longest = std::nullopt)
    {
        std::unique_lock lock(m_mutex);
        const std::shared_ptr<Thread> thread = m_thread;
        if (!thread) return true;
        m_isRunning = false;
        m_pause = false;
        m_changed.notify_all();
        lock.unlock();

        Event& ended = thread->Ended();
        if (!(pumpMessages ? WaitForObjectPumpingMessages(ended, longest) : ended.Wait(longest))) return false;

        lock.lock();
        if (m_thread != thread) return true; // The other one was faster.
        m_thread = nullptr;
        m_handler = nullptr;
        return true;
    }

    // False if the queue does not run; the item then stays with the caller. A push into an empty queue ends a pause.
    bool PushBack(Item&& item) { return Push(std::move(item), false); }
    bool PushFront(Item&& item) { return Push(std::move(item), true); }

    // Takes out the queued items that `selected` names, which must not use the queue. RemoveIf drops them and answers
    // their number.
    template <typename Predicate>
    std::vector<Item> TakeIf(Predicate selected)
    {
        std::vector<Item> taken;
        const std::scoped_lock lock(m_mutex);
        std::erase_if(m_items, [&](Item& item) {
            if (!selected(std::as_const(item))) return false;
            taken.push_back(std::move(item));
            return true;
        });
        return taken;
    }
    template <typename Predicate>
    std::size_t RemoveIf(Predicate selected)
    {
        return TakeIf(selected).size();
    }

    std::size_t GetCount() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_items.size();
    }

    // The worker pauses when the item in hand is done; IsPaused then says so.
    void Pause()
    {
        const std::scoped_lock lock(m_mutex);
        if (m_thread && !m_isRunning) return; // It would never end.
        m_pause = true;
        m_changed.notify_all();
    }
    void Resume()
    {
        const std::scoped_lock lock(m_mutex);
        m_pause = false;
        m_changed.notify_all();
    }
    bool IsPaused() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_isPaused;
    }

    // Whether the worker is waiting for a call that this thread is serving. Nothing that is queued can begin then.
    bool IsWaitingForThisThread() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_apartment && m_apartment->IsWaitingForThisThread();
    }

private:
    bool Push(Item&& item, bool first)
    {
        const std::scoped_lock lock(m_mutex); // Held to the end: afterwards the queue may be gone.
        if (!m_isRunning) return false;
        if (m_items.empty()) m_pause = false;
        m_items.insert(first ? m_items.begin() : m_items.end(), std::move(item));
        m_changed.notify_all();
        return true;
    }

    void Work()
    {
        ApartmentScope apartment;
        SetApartment(Apartment::Current());
        while (Item item = GetNextItem()) {
            try {
                m_handler(item);
            } catch (...) {
                ReportException({});
            }
        }
        SetApartment(nullptr);
    }

    void SetApartment(std::shared_ptr<Apartment> apartment)
    {
        const std::scoped_lock lock(m_mutex);
        m_apartment = std::move(apartment);
    }

    // Waits for an item; null at the end.
    Item GetNextItem()
    {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [this] {
            m_isPaused = m_pause;
            return !m_pause && (!m_items.empty() || !m_isRunning);
        });
        if (m_items.empty()) return Item();
        Item item = std::move(m_items.front());
        m_items.pop_front();
        return item;
    }

    mutable std::mutex m_mutex; // Guards the members below. Not held while an item is handled.
    std::condition_variable m_changed;
    std::deque<Item> m_items;
    Handler m_handler;
    std::shared_ptr<Thread> m_thread;       // Shared by all who wait for its end.
    std::shared_ptr<Apartment> m_apartment; // Of the worker, while it runs.
    bool m_isRunning = false;               // Items are taken.
    bool m_pause = false;
    bool m_isPaused = false;
};

} // namespace Threading
