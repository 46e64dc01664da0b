// Events for the frame. The DTM's thread sends them one at a time, so that other threads do not have to wait for the
// frame.
#pragma once

#include "platform/MessageReceiver.h"
#include "platform/Unknown.h"

#include <chrono>
#include <deque>
#include <mutex>
#include <thread>

class FrameEventQueue
{
public:
    // Call Open() and Close() on the DTM's thread, and call Close() before `dtm` is destroyed.
    void Open(IUnknown& dtm);
    void Close(); // Discards the events that are still queued.

    // `sendEvent` must not throw. It may run before AddEvent() returns, so do not hold a lock that it needs. Set
    // `canBeReplaced` if only the latest event matters, as with progress reports.
    void AddEvent(std::function<void()> sendEvent, bool canBeReplaced = false);

    // Waits until the queued events have been sent or `timeout` expires. Must not be called on the DTM's thread, which
    // sends the events.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

private:
    // Keeps the queue short if the frame is slow. When this many events are waiting, a new event replaces the last one
    // in the queue if both events are replaceable.
    static constexpr std::size_t c_replacementThreshold = 100;

    void SendNextEvent();

    // These three members need no lock, because only the DTM's thread uses them.
    IUnknown* m_dtm = nullptr;
    bool m_isSending = false;
    // How often SendNextEvent() was called while another event was being sent. These calls are repeated after that
    // event.
    int m_postponedMessageCount = 0;

    struct FrameEvent
    {
        std::function<void()> send;
        bool canBeReplaced;
    };
    // Guards the members below. Never hold the mutex while sending an event, because the DTM may add another event
    // before the frame returns.
    std::mutex m_mutex;
    std::deque<FrameEvent> m_events;
    std::unique_ptr<MessageReceiver> m_messageReceiver; // Null while the queue is closed.
    std::thread::id m_dtmThreadId;
};
