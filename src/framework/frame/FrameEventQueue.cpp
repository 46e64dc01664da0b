#include "framework/frame/FrameEventQueue.h"

#include "platform/ComPtr.h"
#include "platform/Event.h"

#include <utility>

void FrameEventQueue::Open(IUnknown& dtm)
{
    m_dtm = &dtm;
    const std::scoped_lock lock(m_mutex);
    m_messageReceiver = std::make_unique<MessageReceiver>();
    m_dtmThreadId = std::this_thread::get_id();
}

void FrameEventQueue::Close()
{
    std::deque<FrameEvent> dropped;
    const std::scoped_lock lock(m_mutex);
    m_messageReceiver = nullptr;
    dropped.swap(m_events);
}

void FrameEventQueue::AddEvent(std::function<void()> sendEvent, bool canBeReplaced)
{
    {
        const std::scoped_lock lock(m_mutex);
        if (m_messageReceiver && (m_dtmThreadId != std::this_thread::get_id() || !m_events.empty())) {
            if (m_events.size() >= c_replacementThreshold && canBeReplaced && m_events.back().canBeReplaced) {
                m_events.back().send = std::move(sendEvent);
                return;
            }
            m_events.push_back({std::move(sendEvent), canBeReplaced});
            // Post one message for each event, so that events and other messages are handled in order.
            m_messageReceiver->Post([this] { SendNextEvent(); });
            return;
        }
    }
    sendEvent();
}

void FrameEventQueue::WaitUntilFrameNotified(std::chrono::milliseconds timeout)
{
    const auto allSent = std::make_shared<::Event>(::Event::Reset::Manual);
    AddEvent([allSent] { allSent->Set(); });
    WaitForObjectPumpingMessages(*allSent, timeout);
}

void FrameEventQueue::SendNextEvent()
{
    if (m_isSending) {
        // The frame application is still handling the previous event, so send the next event later.
        ++m_postponedMessageCount;
        return;
    }
    // Keep the DTM alive, because the frame application may release it during the event.
    const ComPtr<IUnknown> dtm(m_dtm);
    std::function<void()> send;
    {
        const std::scoped_lock lock(m_mutex);
        if (m_events.empty()) return;
        send = std::move(m_events.front().send);
        m_events.pop_front();
    }
    m_isSending = true;
    send();
    m_isSending = false;

    const std::scoped_lock lock(m_mutex);
    for (; m_postponedMessageCount > 0; --m_postponedMessageCount)
        if (m_messageReceiver) m_messageReceiver->Post([this] { SendNextEvent(); });
}
