#include "platform/MessageReceiver.h"

#include "platform/ApartmentQueue.h"

#include <atomic>
#include <utility>

class MessageReceiver::State
{
public:
    bool IsClosed() const { return m_isClosed; }

    void Close(std::function<void()> afterwards)
    {
        m_isClosed = true;
        m_afterwards = std::move(afterwards);
        if (m_depth == 0) Finish();
    }

    void Handle(const std::function<void()>& message)
    {
        if (m_isClosed) return;
        const Handling handling(*this);
        message();
    }

    const std::shared_ptr<Apartment> home = ApartmentQueue::Required();

private:
    // Counts a message also when it leaves by an exception.
    struct Handling
    {
        explicit Handling(State& receiver) : state(receiver) { ++state.m_depth; }
        Handling(const Handling&) = delete;
        Handling& operator=(const Handling&) = delete;
        ~Handling()
        {
            if (--state.m_depth == 0) state.Finish();
        }

        State& state;
    };

    void Finish()
    {
        if (const auto afterwards = std::exchange(m_afterwards, nullptr)) afterwards();
    }

    std::atomic<bool> m_isClosed = false;
    int m_depth = 0; // Messages being handled, one inside the other.
    std::function<void()> m_afterwards;
};

MessageReceiver::MessageReceiver() : m_state(std::make_shared<State>()) {}

MessageReceiver::~MessageReceiver() { m_state->Close(nullptr); }

bool MessageReceiver::Post(std::function<void()> message)
{
    if (m_state->IsClosed()) return false;
    return m_state->home->Post([state = m_state, message = std::move(message)] { state->Handle(message); });
}

void MessageReceiver::Close(std::function<void()> afterwards)
{
    const std::shared_ptr<State> state = m_state; // `afterwards` may destroy the receiver.
    state->Close(std::move(afterwards));
}
