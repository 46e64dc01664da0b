#include "framework/frame/PostedEvents.h"

#include "platform/ComPtr.h"
#include "platform/Event.h"

#include <utility>

void PostedEvents::Open(IUnknown& dtm)
{
    m_dtm = &dtm;
    const std::scoped_lock lock(m_mutex);
    m_receiver = std::make_unique<MessageReceiver>();
    m_thread = std::this_thread::get_id();
}

void PostedEvents::Close()
{
    std::deque<Event> dropped;
    const std::scoped_lock lock(m_mutex);
    m_receiver = nullptr;
    dropped.swap(m_events);
}

void PostedEvents::Tell(std::function<void()> event, bool canBeReplaced)
{
    {
        const std::scoped_lock lock(m_mutex);
        if (m_receiver && (m_thread != std::this_thread::get_id() || !m_events.empty())) {
            if (m_events.size() >= c_mostWaiting && canBeReplaced && m_events.back().canBeReplaced) {
                m_events.back().tell = std::move(event);
                return;
            }
            m_events.push_back({std::move(event), canBeReplaced});
            m_receiver->Post([this] { TellNext(); }); // For each one: it keeps its place among the thread's calls.
            return;
        }
    }
    event();
}

void PostedEvents::WaitUntilTold(std::chrono::milliseconds longest)
{
    const auto isTold = std::make_shared<::Event>(::Event::Reset::Manual);
    Tell([isTold] { isTold->Set(); });
    WaitForObjectPumpingMessages(*isTold, longest);
}

void PostedEvents::TellNext()
{
    if (m_isTelling) {
        ++m_postponed;
        return;
    }
    const ComPtr<IUnknown> dtm(m_dtm); // The frame may let go of it.
    std::function<void()> tell;
    {
        const std::scoped_lock lock(m_mutex);
        if (m_events.empty()) return;
        tell = std::move(m_events.front().tell);
        m_events.pop_front();
    }
    m_isTelling = true;
    tell();
    m_isTelling = false;

    const std::scoped_lock lock(m_mutex);
    for (; m_postponed > 0; --m_postponed)
        if (m_receiver) m_receiver->Post([this] { TellNext(); });
}
