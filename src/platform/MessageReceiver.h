// Runs posted messages on the thread that created the receiver. The receiver must be closed and destroyed on the same
// thread.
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

    // Queues `message`, which the receiver's thread runs when it next dispatches messages. Returns false if the
    // receiver is closed or the apartment of its thread has ended. Thread-safe. `message` must not throw.
    bool Post(std::function<void()> message);

    // Discards all queued messages and rejects new ones. Then calls `onClosed`, which may destroy the receiver. If
    // Close is called by a message of this receiver, `onClosed` is not called until that message has returned.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
