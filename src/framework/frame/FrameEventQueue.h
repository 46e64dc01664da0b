// A queue of events for the frame. Threads that add events do not have to wait for the frame. The DTM's thread sends
// the events one at a time. While the frame is showing a message, no further event is sent.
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
    // Open and Close must be called on the DTM's thread. Close discards the events that have not been sent yet. The
    // queue keeps the DTM alive while it sends an event.
    void Open(IUnknown& dtm);
    void Close();

    // Adds an event. `event` calls the frame and must not throw. The event is sent immediately if the queue is closed,
    // or if the queue is empty and the caller is on the DTM's thread.
    //
    // If the queue has reached its maximum length and `canBeReplaced` is true, the new event replaces the last one,
    // provided that the last one can be replaced, too.
    void AddEvent(std::function<void()> event, bool canBeReplaced = false);

    // Waits until all events that were added before this call have been sent, or until the timeout. Must not be called
    // on the DTM's thread.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

private:
    static constexpr std::size_t c_maximumLength = 100; // From this length on, events are replaced if possible.

    void SendNextEvent();

    IUnknown* m_dtm = nullptr; // Only the DTM's thread may use this member and the next two.
    bool m_isSending = false;
    int m_postponedCount = 0; // Messages that arrived while an event was being sent, and that must be posted again.

    struct Event
    {
        std::function<void()> send;
        bool canBeReplaced;
    };
    std::mutex m_mutex; // Guards the members below. Not held while an event is sent.
    std::deque<Event> m_events;
    std::unique_ptr<MessageReceiver> m_receiver; // Null while the queue is closed.
    std::thread::id m_thread;                    // The DTM's thread.
};
