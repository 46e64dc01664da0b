// A queue of events that the DTM sends to the frame. Any thread can add an event without waiting for the frame. The
// DTM's thread then sends the events one at a time. If the frame shows an event to the user in a message box, the next
// event is sent after the user has closed the message box.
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
    // queue keeps `dtm` alive while it sends an event.
    void Open(IUnknown& dtm);
    void Close();

    // Adds a function that sends an event to the frame. The function must not throw. If the queue is closed, or if the
    // queue is empty and the caller is on the DTM's thread, AddEvent calls the function immediately.
    //
    // `canBeReplaced` should be true for events such as progress reports, of which the frame needs only the latest. If
    // the queue is full, such an event replaces the last event in the queue, unless that event must not be replaced.
    void AddEvent(std::function<void()> event, bool canBeReplaced = false);

    // Waits until all events that were added before this call have been sent, or until the timeout. Must not be called
    // on the DTM's thread.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

private:
    // From this length on, new events replace the last event in the queue, if both events can be replaced.
    static constexpr std::size_t c_maximumLength = 100;

    void SendNextEvent();

    IUnknown* m_dtm = nullptr; // Only the DTM's thread may use this member and the next two members.
    bool m_isSending = false;
    int m_postponedMessageCount = 0; // The number of messages to post again when the current event has been sent.

    struct FrameEvent
    {
        std::function<void()> send;
        bool canBeReplaced;
    };
    std::mutex m_mutex; // Guards the members below. Not held while an event is sent.
    std::deque<FrameEvent> m_events;
    std::unique_ptr<MessageReceiver> m_receiver; // Null while the queue is closed.
    std::thread::id m_thread;                    // The DTM's thread.
};
