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

    // Queues `message` to run on the receiver's thread. Returns false if the receiver is closed or the thread's
    // apartment has ended.
    bool Post(std::function<void()> message); // Thread-safe. `message` must not throw.

    // Discards queued messages and rejects new ones. Calls `onClosed`, which may destroy the receiver, as soon as no
    // message is running.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
