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

    // Queues `message` to run on the receiver's thread. `message` must not throw. Returns false if the receiver is
    // closed or the thread's apartment has ended. Thread-safe.
    bool Post(std::function<void()> message);

    // Discards all queued messages and rejects new ones. Then calls `onClosed`, which may destroy the receiver. If a
    // message is still running, such as the one that called Close, `onClosed` is called after it returns.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
