// Receives posted messages on the thread that made it, as long as it lives.
#pragma once

#include <functional>
#include <memory>

class MessageReceiver
{
public:
    MessageReceiver();
    MessageReceiver(const MessageReceiver&) = delete;
    MessageReceiver& operator=(const MessageReceiver&) = delete;
    ~MessageReceiver(); // Messages that still wait are dropped, not run.

    // Runs `message` on the receiver's thread, when that next dispatches messages. Any thread; false once closed.
    bool Post(std::function<void()> message);

    // Drops what waits and refuses what comes. `afterwards` runs on the receiver's thread once none of its messages is
    // being handled any more, not even further down the stack; it may destroy the receiver.
    void Close(std::function<void()> afterwards);

private:
    class State;
    std::shared_ptr<State> m_state;
};
