// Receives posted messages on the thread that made it, as long as it lives. Closed and destroyed by that thread, too.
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

    // Runs `message` on the receiver's thread, when that next dispatches messages. Any thread; false once closed. A
    // message must not throw.
    bool Post(std::function<void()> message);

    // Drops what waits and refuses what comes. `afterwards` runs as soon as none of the receiver's messages is being
    // handled any more, not even further down the stack: now, or when the outermost one returns. It may destroy the
    // receiver.
    void Close(std::function<void()> afterwards);

private:
    class State;
    const std::shared_ptr<State> m_state;
};
