// Lets any thread run functions on the thread that created the receiver. The functions are queued as messages.
#pragma once

#include <functional>
#include <memory>

class MessageReceiver
{
public:
    // Call Close() and the destructor on the thread that created the receiver.
    MessageReceiver();
    MessageReceiver(const MessageReceiver&) = delete;
    MessageReceiver& operator=(const MessageReceiver&) = delete;
    ~MessageReceiver(); // Discards queued messages.

    // Thread-safe. Returns false if the receiver is closed or its apartment has ended. `message` must not throw.
    bool Post(std::function<void()> message);

    // Discards queued messages, and calls `onClosed` once no message is being handled. `onClosed` may destroy the
    // receiver.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
