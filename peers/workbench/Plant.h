// A multiplexer with a dozen instruments whose values move, behind a communication DTM. The line carries one exchange
// at a time, each takes 50 ms. One instrument has a bad contact, which the multiplexer notes in its event log.
#pragma once

#include "peers/communication/ParentChannel.h"
#include "platform/Clock.h"
#include "platform/WorkerTimer.h"

class Plant
{
public:
    explicit Plant(std::shared_ptr<CallLog> log);
    ~Plant() { m_parent->LetGoOfCallbacks(); }

    const ComPtr<ParentChannel>& GetLine() const { return m_parent; }
    void SetMultiplexerAddress(std::uint8_t address) { m_multiplexer.SetPollingAddress(address); }

private:
    std::optional<Multiplexer::Reply> Exchange(const Multiplexer::Address& address, std::uint8_t command,
                                               std::span<const std::uint8_t> data);
    void SetUpMultiplexer();
    void Move();
    void ShakeContact();
    void AddEvent(std::uint8_t loop, std::string text);
    double Seconds() const; // Since the start.

    const std::chrono::milliseconds m_start = Clock::Ticks();
    Multiplexer m_multiplexer;
    bool m_isCut = false; // The bad contact.
    std::uint8_t m_lastEvent = 0;
    const ComPtr<ParentChannel> m_parent;
    MessageReceiver m_line;
    WorkerTimer m_pace;
};
