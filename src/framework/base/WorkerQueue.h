// A queue with a worker thread, which handles one item at a time:
//
//     Threading::CWorkerQueue<std::unique_ptr<Request>> queue;
//     queue.Start([this](auto& request) { Handle(*request); });
//     queue.PushBack(std::move(request));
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

// `Item` must be a smart pointer, such as std::unique_ptr, because the queue uses null for "no item".
template <typename Item>
class CWorkerQueue
{
public:
    // Handles an item on the worker thread. Must not call Stop(), because the worker would then wait for itself.
    using Handler = std::function<void(Item& item)>;

    // The destructor waits for the worker. If the worker may make COM calls to the current thread, call Stop(true)
    // before destroying the queue, to avoid a deadlock.
    ~CWorkerQueue() { Stop(false); }

    void Start(Handler handler)
    {
        const std::scoped_lock lock(m_mutex);
        if (m_thread && m_thread->IsRunning()) return;
        m_handler = std::move(handler);
        try {
            m_thread = std::make_shared<Thread>([this] { RunWorker(); });
        } catch (const std::system_error&) {
            throw std::runtime_error("CWorkerQueue: Thread creation failed!");
        }
        m_isRunning = true;
    }

    // Rejects new items, and waits until the worker has handled the queued items. Returns false on timeout.
    bool Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt)
    {
        std::unique_lock lock(m_mutex);
        const std::shared_ptr<Thread> thread = m_thread;
        if (!thread) return true;
        m_isRunning = false;
        m_isPauseRequested = false;
        m_changed.notify_all();
        lock.unlock();

        Event& ended = thread->GetEndedEvent();
        if (!(pumpMessages ? WaitForObjectPumpingMessages(ended, timeout) : ended.Wait(timeout))) return false;

        lock.lock();
        if (m_thread != thread) return true; // Another caller of Stop() has already cleaned up.
        m_thread = nullptr;
        m_handler = nullptr;
        return true;
    }

    // These functions return false if the queue is stopped. The caller then still owns the item.
    bool PushBack(Item&& item) { return Push(std::move(item), false); }
    bool PushFront(Item&& item) { return Push(std::move(item), true); }

    // Removes and returns the selected items. `selected` must not use the queue, because the queue is locked.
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

    // Like TakeIf(), but destroys the items and returns their count.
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

    // Pauses the worker after the current item. Resume() ends the pause, and so does adding an item to an empty queue.
    void Pause()
    {
        const std::scoped_lock lock(m_mutex);
        // Do not pause the worker after Stop(), because a paused worker would never end.
        if (m_thread && !m_isRunning) return;
        m_isPauseRequested = true;
        m_changed.notify_all();
    }
    void Resume()
    {
        const std::scoped_lock lock(m_mutex);
        m_isPauseRequested = false;
        m_changed.notify_all();
    }

    // Returns true once the worker has finished its current item and paused.
    bool IsPaused() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_isPaused;
    }

    // Returns true if the worker is waiting for this thread to complete a COM call. In that case, this thread must not
    // wait for the worker.
    bool IsWorkerWaitingForThisThread() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_workerApartment && m_workerApartment->IsWaitingForCurrentThread();
    }

private:
    bool Push(Item&& item, bool atFront)
    {
        // Hold the lock until this function returns. Otherwise, the worker could handle the item at once, and the owner
        // might then destroy the queue while this function is still using it.
        const std::scoped_lock lock(m_mutex);
        if (!m_isRunning) return false;
        if (m_items.empty()) m_isPauseRequested = false;
        m_items.insert(atFront ? m_items.begin() : m_items.end(), std::move(item));
        m_changed.notify_all();
        return true;
    }

    void RunWorker()
    {
        ApartmentScope apartment;
        SetWorkerApartment(Apartment::Current());
        while (Item item = GetNextItem()) {
            try {
                m_handler(item);
            } catch (...) {
                LogException({});
            }
        }
        SetWorkerApartment(nullptr);
    }

    void SetWorkerApartment(std::shared_ptr<Apartment> apartment)
    {
        const std::scoped_lock lock(m_mutex);
        m_workerApartment = std::move(apartment);
    }

    // Waits for the next item. Returns null if the queue is stopped and empty, which ends the worker.
    Item GetNextItem()
    {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [this] {
            m_isPaused = m_isPauseRequested;
            return !m_isPauseRequested && (!m_items.empty() || !m_isRunning);
        });
        if (m_items.empty()) return Item();
        Item item = std::move(m_items.front());
        m_items.pop_front();
        return item;
    }

    mutable std::mutex m_mutex; // Guards the members below. Not held while the worker handles an item.
    std::condition_variable m_changed;
    std::deque<Item> m_items;
    Handler m_handler;
    std::shared_ptr<Thread> m_thread;             // Shared, because several threads may wait for it in Stop().
    std::shared_ptr<Apartment> m_workerApartment; // Null if no worker is running.
    bool m_isRunning = false;                     // True if the queue accepts items.
    bool m_isPauseRequested = false;
    bool m_isPaused = false;
};

} // namespace Threading
