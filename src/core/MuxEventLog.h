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

// Reads the multiplexer's events one by one. The multiplexer only returns the next event after the current one has been
// acknowledged. Acknowledged events are written to a log file.
class CMuxEventLog
{
public:
    CMuxEventLog(CMuxKX20Communication& communication, IHartAccess& multiplexer, CEventLogger& logger)
        : m_communication(communication),
          m_multiplexer(multiplexer),
          m_logger(logger)
    {
    }

    // Reads the next event. If `acknowledgedNumber` is not 0, acknowledges the event with that number first. If this
    // function returns false, `event` contains only what was read before the error.
    bool ReadNextEvent(std::uint8_t acknowledgedNumber, MuxModel model, MuxEvent& event);

private:
    Text RequestNextEvent(std::uint8_t acknowledgedNumber);
    void LogAcknowledgedEvent();

    CMuxKX20Communication& m_communication;
    IHartAccess& m_multiplexer;
    CEventLogger& m_logger;
    std::optional<MuxEvent> m_unacknowledgedEvent; // The last event read. Empty once it is acknowledged.
};

// Restarts the multiplexer and waits until it responds again. Returns false if that fails or the communication is shut
// down in the meantime.
bool ResetMultiplexer(CMuxKX20Communication& communication, IHartAccess& multiplexer);
