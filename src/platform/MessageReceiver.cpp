/*
 * Posts closures that share ownership of a State, so a queued message can outlive its receiver and
 * still see that it was closed. Close() sets a flag that each message tests just before it runs,
 * and holds back the callback while messages are running. Post() reads the flag on any thread, so
 * it is atomic; the count and the callback are used on the receiver's thread and need no lock.
 */
#include "platform/MessageReceiver.h"

#include "platform/ApartmentQueue.h"

#include <atomic>
#include <utility>

class MessageReceiver::State
{
public:
    bool IsClosed() const { return m_isClosed; }

    void Close(std::function<void()> onClosed)
    {
        m_isClosed = true;
        m_onClosed = std::move(onClosed);
        if (m_runningMessageCount == 0) CallOnClosed();
    }

    void RunMessage(const std::function<void()>& message)
    {
        if (m_isClosed) return;
        const RunningMessage handling(*this);
        message();
    }

    const std::shared_ptr<Apartment> apartment = ApartmentQueue::CurrentOrThrow();

private:
    struct RunningMessage
    {
        explicit RunningMessage(State& receiver) : state(receiver) { ++state.m_runningMessageCount; }
        RunningMessage(const RunningMessage&) = delete;
        RunningMessage& operator=(const RunningMessage&) = delete;
        ~RunningMessage()
        {
            // While the receiver is open, m_onClosed is empty and this call does nothing.
            if (--state.m_runningMessageCount == 0) state.CallOnClosed();
        }

        State& state;
    };

    void CallOnClosed()
    {
        // Clears the member first, so a callback that closes the receiver again is not called
        // twice.
        if (const auto onClosed = std::exchange(m_onClosed, nullptr)) onClosed();
    }

    std::atomic<bool> m_isClosed = false;
    int m_runningMessageCount = 0; // Can exceed 1: a message may start a nested loop that runs more messages.
    std::function<void()> m_onClosed;
};

MessageReceiver::MessageReceiver() : m_state(std::make_shared<State>()) {}

// Replaces a callback that is still waiting for a running message, so it is dropped.
MessageReceiver::~MessageReceiver() { m_state->Close(nullptr); }

bool MessageReceiver::Post(std::function<void()> message)
{
    if (m_state->IsClosed()) return false;
    return m_state->apartment->Post([state = m_state, message = std::move(message)] { state->RunMessage(message); });
}

void MessageReceiver::Close(std::function<void()> onClosed)
{
    // Keep the state alive until Close() returns, because `onClosed` may destroy this receiver.
    const std::shared_ptr<State> state = m_state;
    state->Close(std::move(onClosed));
}
