// Sends events to the frame on the DTM's thread, one at a time. Other threads can add events without waiting for the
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
    // Call Open() and Close() on the DTM's thread. The queue does not own `dtm`, so call Close() before `dtm` is
    // destroyed.
    void Open(IUnknown& dtm);
    void Close(); // Discards the events that are still queued.

    // `sendEvent` must not throw, and may be called before AddEvent() returns. Set `canBeReplaced` if a newer event
    // makes this one obsolete, as with progress reports.
    void AddEvent(std::function<void()> sendEvent, bool canBeReplaced = false);

    // Waits until the queued events have been sent or `timeout` expires. Must not be called on the DTM's thread, which
    // sends the events.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

private:
    // Once the queue reaches this length, a new replaceable event overwrites the last event if that one is replaceable
    // too. This keeps the queue short when the frame is slow.
    static constexpr std::size_t c_replacementThreshold = 100;

    void SendNextEvent();

    // These three members need no lock, because only the DTM's thread uses them.
    IUnknown* m_dtm = nullptr;
    bool m_isSending = false;
    // Number of SendNextEvent() calls that arrived while another event was being sent. SendNextEvent() repeats them
    // once that event has been sent.
    int m_postponedMessageCount = 0;

    struct FrameEvent
    {
        std::function<void()> send;
        bool canBeReplaced;
    };
    // Guards the members below. Release it before sending an event, because the DTM may add another event during the
    // call.
    std::mutex m_mutex;
    std::deque<FrameEvent> m_events;
    std::unique_ptr<MessageReceiver> m_messageReceiver; // Null while the queue is closed.
    std::thread::id m_dtmThreadId;
};
