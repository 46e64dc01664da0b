// A simulated plant: a multiplexer with twelve instruments, connected to the channel of a communication DTM.
#pragma once

#include "peers/communication/ParentChannel.h"
#include "platform/Clock.h"
#include "platform/WorkerTimer.h"

class Plant
{
public:
    explicit Plant(std::shared_ptr<CallLog> log);
    ~Plant() { m_parent->ReleaseDtmReferences(); }

    const ComPtr<ParentChannel>& GetParentChannel() const { return m_parent; }
    void SetMultiplexerAddress(std::uint8_t address) { m_multiplexer.SetPollingAddress(address); }

private:
    std::optional<Multiplexer::Response> Exchange(const Multiplexer::Address& address, std::uint8_t command,
                                                  std::span<const std::uint8_t> data);
    void SetUpMultiplexer();
    void UpdateMeasurements();
    void SimulateBadContact(); // From time to time, one instrument stops responding.
    void AddEvent(std::uint8_t loop, std::string text);
    double GetElapsedSeconds() const; // The time since the plant was created.

    const std::chrono::milliseconds m_start = Clock::GetMonotonicTime();
    Multiplexer m_multiplexer;
    bool m_isContactBroken = false; // True while the instrument with the bad contact does not respond.
    std::uint8_t m_lastEventNumber = 0;
    const ComPtr<ParentChannel> m_parent;
    MessageReceiver m_messageReceiver;
    WorkerTimer m_responseTimer; // Lets m_parent respond to one request every 50 ms.
};
