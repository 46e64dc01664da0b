#include "platform/Event.h"

#include "platform/ApartmentQueue.h"
#include "platform/Waiter.h"

#include <vector>

class Event::State
{
public:
    explicit State(Reset reset) : m_reset(reset) {}

    void Set()
    {
        const std::lock_guard lock(m_mutex);
        m_isSet = true;
        for (Waiter* waiter : m_waiters)
            waiter->Wake();
    }

    void Clear()
    {
        const std::lock_guard lock(m_mutex);
        m_isSet = false;
    }

    bool TryConsume()
    {
        const std::lock_guard lock(m_mutex);
        if (!m_isSet) return false;
        if (m_reset == Reset::Automatic) m_isSet = false;
        return true;
    }

    void AddWaiter(Waiter& waiter)
    {
        const std::lock_guard lock(m_mutex);
        m_waiters.push_back(&waiter);
    }

    void RemoveWaiter(Waiter& waiter)
    {
        const std::lock_guard lock(m_mutex);
        m_waiters.erase(std::find(m_waiters.begin(), m_waiters.end(), &waiter));
    }

private:
    const Reset m_reset;
    // Guards the members below. To avoid a deadlock, always lock this mutex before the mutex of a Waiter.
    std::mutex m_mutex;
    bool m_isSet = false;
    std::vector<Waiter*> m_waiters;
};

class EventWait
{
public:
    EventWait(std::span<Event* const> events, Waiter& waiter) : m_events(events), m_waiter(waiter)
    {
        for (Event* event : m_events)
            event->m_state->AddWaiter(m_waiter);
    }
    EventWait(const EventWait&) = delete;
    EventWait& operator=(const EventWait&) = delete;
    ~EventWait()
    {
        for (Event* event : m_events)
            event->m_state->RemoveWaiter(m_waiter);
    }

    std::optional<std::size_t> Wait(const Deadline& deadline)
    {
        while (true) {
            for (std::size_t i = 0; i < m_events.size(); ++i) {
                if (m_events[i]->m_state->TryConsume()) return i;
            }
            if (deadline.HasPassed()) return std::nullopt;
            m_waiter.Sleep(deadline);
        }
    }

private:
    const std::span<Event* const> m_events;
    Waiter& m_waiter;
};

namespace {

class BlockingWaiter final : public Waiter
{
public:
    void Wake() override
    {
        {
            const std::lock_guard lock(m_mutex);
            m_wasWoken = true;
        }
        m_signal.notify_one();
    }

    void Sleep(const Deadline& deadline) override
    {
        std::unique_lock lock(m_mutex);
        deadline.Wait(m_signal, lock, [this] { return m_wasWoken; });
        m_wasWoken = false;
    }

private:
    std::mutex m_mutex; // Guards m_wasWoken.
    std::condition_variable m_signal;
    bool m_wasWoken = false;
};

} // namespace

Event::Event(Reset reset) : m_state(std::make_shared<State>(reset)) {}
Event::~Event() = default;

void Event::Set()
{
    // Keep the state alive, because another thread may destroy this event while Set() is running.
    const std::shared_ptr<State> state = m_state;
    state->Set();
}

void Event::Clear() { m_state->Clear(); }

bool Event::Wait(std::optional<std::chrono::milliseconds> timeout)
{
    Event* const self = this;
    return WaitForAny({&self, 1}, timeout).has_value();
}

std::optional<std::size_t> WaitForAny(std::span<Event* const> events, std::optional<std::chrono::milliseconds> timeout)
{
    BlockingWaiter waiter;
    return EventWait(events, waiter).Wait(Deadline(timeout));
}

std::optional<std::size_t> WaitForObjectsPumpingMessages(std::span<Event* const> events,
                                                         std::optional<std::chrono::milliseconds> timeout)
{
    const std::shared_ptr<ApartmentQueue> apartment = ApartmentQueue::Current();
    if (!apartment) return WaitForAny(events, timeout);
    return EventWait(events, *apartment).Wait(Deadline(timeout));
}

bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout)
{
    Event* const events[] = {&event};
    return WaitForObjectsPumpingMessages(events, timeout).has_value();
}

void PumpMessagesExceptInput()
{
    if (const std::shared_ptr<ApartmentQueue> apartment = ApartmentQueue::Current()) apartment->PumpEventLoopsOnce();
}
