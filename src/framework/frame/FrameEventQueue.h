// A queue of events that the DTM sends to the frame. Any thread can add an event without waiting for the frame. The
// DTM's thread sends the events one at a time. If the frame shows an event in a message box, the next event is not sent
// until the user closes the box.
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
    // Both functions must be called on the DTM's thread.
    void Open(IUnknown& dtm); // The queue keeps `dtm` alive while it sends an event.
    void Close();             // Discards the events that are still queued.

    // Queues `sendEvent`, which must not throw. Calls it immediately if the queue is closed, or if the queue is empty
    // and the caller is on the DTM's thread.
    //
    // Set `canBeReplaced` if only the latest event matters, for example for progress reports. When the queue is long,
    // only the latest of several successive events of this kind is kept.
    void AddEvent(std::function<void()> sendEvent, bool canBeReplaced = false);

    // Waits until all events that are now in the queue have been sent, or until the timeout expires. Must not be called
    // on the DTM's thread.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

private:
    // When the queue reaches this length, AddEvent() starts to replace events.
    static constexpr std::size_t c_replacementThreshold = 100;

    void SendNextEvent();

    // Only the DTM's thread uses m_dtm, m_isSending and m_postponedMessageCount.
    IUnknown* m_dtm = nullptr;
    bool m_isSending = false;
    int m_postponedMessageCount = 0; // Counts the messages that arrived while an event was being sent.

    struct FrameEvent
    {
        std::function<void()> send;
        bool canBeReplaced;
    };
    std::mutex m_mutex; // Guards the members below. Not held while an event is sent.
    std::deque<FrameEvent> m_events;
    std::unique_ptr<MessageReceiver> m_messageReceiver; // Null while the queue is closed.
    std::thread::id m_dtmThreadId;
};
