// The event log and the reset of the multiplexer. All functions in this file must be called on the command worker.
#pragma once

#include "core/MuxModel.h"
#include "platform/Text.h"

#include <cstdint>
#include <optional>

class CEventLogger;
class CMuxKX20Communication;
class IHartAccess;

// An event in the multiplexer's event log. The number 0 means that there is no event.
struct MuxEvent
{
    std::uint8_t number = 0;
    std::uint8_t count = 0; // The count of unacknowledged events, including this one.
    Text time{};            // In seconds.
    std::uint16_t loop = 0;
    Text text{};

    Text ToXml() const; // Returns an EventLog document.
};

// Reads and acknowledges the events of the multiplexer. The multiplexer returns the same event until the event is
// acknowledged. Acknowledged events are written to the DTM's own event log.
class CMuxEventLog
{
public:
    CMuxEventLog(CMuxKX20Communication& communication, IHartAccess& multiplexer, CEventLogger& logger)
        : m_communication(communication),
          m_multiplexer(multiplexer),
          m_logger(logger)
    {
    }

    // Acknowledges the event with the number `acknowledged`, unless the number is 0, and reads the next event. Returns
    // false on failure. `event` then contains only what was read before the failure.
    bool ReadNextEvent(std::uint8_t acknowledged, MuxModel model, MuxEvent& event);

private:
    Text Exchange(std::uint8_t acknowledged);
    void LogAcknowledged();

    CMuxKX20Communication& m_communication;
    IHartAccess& m_multiplexer;
    CEventLogger& m_logger;
    std::optional<MuxEvent> m_pending; // The last event that was read, until it is acknowledged.
};

// Restarts the multiplexer and waits until it responds again. Returns false on failure, or if the communication ends.
bool ResetMultiplexer(CMuxKX20Communication& communication, IHartAccess& multiplexer);
