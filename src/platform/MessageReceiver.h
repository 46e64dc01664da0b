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

    // Queues `message` for the receiver's thread. Returns false if the message cannot run, because the receiver is
    // closed or its thread has left its apartment.
    bool Post(std::function<void()> message); // Thread-safe. `message` must not throw.

    // Discards the queued messages and rejects new ones. Then calls `onClosed`, which may destroy the receiver. If
    // Close() is called from within a message, `onClosed` is called only after all running messages have finished.
    void Close(std::function<void()> onClosed);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
