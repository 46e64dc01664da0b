// The events that the multiplexer has noted, and its reset. An event is read again until it is acknowledged; that is
// written to the event log of the DTM. All of it runs on the command worker.
#pragma once

#include "core/MuxModel.h"
#include "platform/Text.h"

#include <cstdint>
#include <optional>

class CEventLogger;
class CMuxKX20Communication;
class IHartAccess;

// As the multiplexer tells it. Number 0 is none.
struct MuxEvent
{
    std::uint8_t number = 0;
    std::uint8_t count = 0; // Events that wait, this one included.
    Text time{};            // In seconds.
    std::uint16_t loop = 0;
    Text text{};

    Text ToXml() const; // An EventLog document.
};

class CMuxEventLog
{
public:
    CMuxEventLog(CMuxKX20Communication& communication, IHartAccess& multiplexer, CEventLogger& logger)
        : m_communication(communication),
          m_multiplexer(multiplexer),
          m_logger(logger)
    {
    }

    // Acknowledges the event of this number, 0 none, and reads the next one. After a failure, which is false, `event`
    // has what was read before it.
    bool Read(std::uint8_t acknowledged, MuxModel model, MuxEvent& event);

private:
    Text Exchange(std::uint8_t acknowledged);
    void LogAcknowledged();

    CMuxKX20Communication& m_communication;
    IHartAccess& m_multiplexer;
    CEventLogger& m_logger;
    std::optional<MuxEvent> m_pending; // Read, and not acknowledged yet.
};

// Restarts the multiplexer and waits until it answers again. False after a failure, and when the communication ends.
bool ResetMultiplexer(CMuxKX20Communication& communication, IHartAccess& multiplexer);
