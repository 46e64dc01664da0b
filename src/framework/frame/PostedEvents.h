// Events for the frame that nobody waits for. Other threads leave them here and go on; the frame gets them on the DTM's
// thread, one after the other: while it shows a message, the next one waits.
#pragma once

#include "platform/MessageReceiver.h"
#include "platform/Unknown.h"

#include <chrono>
#include <deque>
#include <mutex>
#include <thread>

class PostedEvents
{
public:
    // On the DTM's thread. The DTM lives on while its frame is told something. What still waits at the end is dropped.
    void Open(IUnknown& dtm);
    void Close();

    // On the DTM's own thread, if no other one waits, and while this is not open, the event is told at once. It must
    // not throw. For a frame that is slow, one that can be replaced gives way to the next such event.
    void Tell(std::function<void()> event, bool canBeReplaced = false);

    // On another thread: until all that was told before has been heard, or the time is over.
    void WaitUntilTold(std::chrono::milliseconds longest);

private:
    static constexpr std::size_t c_mostWaiting = 100; // Before events give way.

    void TellNext();

    IUnknown* m_dtm = nullptr; // For its own thread alone, like the next two.
    bool m_isTelling = false;
    int m_postponed = 0; // Events whose turn came meanwhile.

    struct Event
    {
        std::function<void()> tell;
        bool canBeReplaced;
    };
    std::mutex m_mutex; // Guards all below. Not held while the frame is told something.
    std::deque<Event> m_events;
    std::unique_ptr<MessageReceiver> m_receiver; // Null unless it is open.
    std::thread::id m_thread;                    // Of the DTM.
};
