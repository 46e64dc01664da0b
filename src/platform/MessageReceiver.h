// Other threads can post messages to a receiver, which runs them on the thread that created it. Close and destroy the
// receiver on that thread, too.
#pragma once

#include <functional>
#include <memory>

class MessageReceiver
{
public:
    MessageReceiver();
    MessageReceiver(const MessageReceiver&) = delete;
    MessageReceiver& operator=(const MessageReceiver&) = delete;
    ~MessageReceiver(); // Discards messages that have not run yet.

    // Queues `message` for the receiver's thread. Returns false if nobody will run it, because the receiver is closed
    // or the thread has left its apartment.
    bool Post(std::function<void()> message); // Thread-safe. `message` must not throw.

    // Discards the queued messages and rejects new ones. Calls `onClosed` once no message is running any more, not
    // even in an outer message loop; `onClosed` may destroy the receiver.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
