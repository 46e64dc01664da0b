// Lets any thread run functions on the thread that created the receiver. The functions are queued as messages.
#pragma once

#include <functional>
#include <memory>

class MessageReceiver
{
public:
    // The thread that creates the receiver runs the functions passed to Post(). Call Close() and the destructor on that
    // thread, too.
    MessageReceiver();
    MessageReceiver(const MessageReceiver&) = delete;
    MessageReceiver& operator=(const MessageReceiver&) = delete;
    ~MessageReceiver(); // Discards queued messages.

    // Queues `message` for the receiver's thread. Returns false if the receiver is closed or its apartment has ended.
    bool Post(std::function<void()> message); // Thread-safe. `message` must not throw.

    // Discards queued messages, and calls `onClosed` once no message is being handled. `onClosed` may destroy the
    // receiver.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
