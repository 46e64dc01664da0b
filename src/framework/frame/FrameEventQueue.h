// A queue of events for the frame application. The DTM's thread sends the events, so that other threads do not have to
// wait for the frame.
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

    // AddEvent() may call `sendEvent` before it returns, so do not hold any lock that `sendEvent` needs. `sendEvent`
    // must not throw.
    void AddEvent(std::function<void()> sendEvent, bool canBeReplaced = false);

    // Must not be called on the DTM's thread.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

private:
    // In a queue of at least this length, a new event replaces the last one if both are marked `canBeReplaced`.
    static constexpr std::size_t c_replacementThreshold = 100;

    void SendNextEvent();

    // Only the DTM's thread uses these three members.
    IUnknown* m_dtm = nullptr;
    bool m_isSending = false;
    int m_postponedMessageCount = 0; // Counts the SendNextEvent() calls that arrived while an event was being sent.

    struct FrameEvent
    {
        std::function<void()> send;
        bool canBeReplaced; // True if only the latest event matters, as with progress reports.
    };

    // Guards the members below. Release the mutex before sending an event, because the DTM may add another event.
    std::mutex m_mutex;
    std::deque<FrameEvent> m_events;
    std::unique_ptr<MessageReceiver> m_messageReceiver; // Null while the queue is closed.
    std::thread::id m_dtmThreadId;
};
