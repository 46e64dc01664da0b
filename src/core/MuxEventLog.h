// Reads the multiplexer's event log and resets the multiplexer. Everything here runs on the command worker thread.
#pragma once

#include "core/MuxModel.h"
#include "platform/Text.h"

#include <cstdint>
#include <optional>

class CEventLogger;
class CMuxKX20Communication;
class IHartAccess;

// An event from the multiplexer's event log. `eventNumber` is 0 if there is no event.
struct MuxEvent
{
    std::uint8_t eventNumber = 0;
    std::uint8_t unacknowledgedCount = 0; // The number of unacknowledged events, including this one.
    Text timeInSeconds{};
    std::uint16_t loop = 0;
    Text text{};

    Text ToXml() const; // Returns an XML document with the root element EventLog.
};

// Reads the multiplexer's events. Each event must be acknowledged before the multiplexer returns the next one.
class CMuxEventLog
{
public:
    CMuxEventLog(CMuxKX20Communication& communication, IHartAccess& multiplexer, CEventLogger& logger)
        : m_communication(communication),
          m_multiplexer(multiplexer),
          m_logger(logger)
    {
    }

    // Acknowledges event `acknowledgedNumber` (0 = none) and reads the next one. On failure, `event` may be incomplete.
    bool ReadNextEvent(std::uint8_t acknowledgedNumber, MuxModel model, MuxEvent& event);

private:
    Text RequestNextEvent(std::uint8_t acknowledgedNumber);
    void LogAcknowledgedEvent();

    CMuxKX20Communication& m_communication;
    IHartAccess& m_multiplexer;
    CEventLogger& m_logger;
    std::optional<MuxEvent> m_unacknowledgedEvent; // The last event read. Empty once it is acknowledged.
};

// Restarts the multiplexer and waits until it responds again. Returns false on failure or shutdown.
bool ResetMultiplexer(CMuxKX20Communication& communication, IHartAccess& multiplexer);
