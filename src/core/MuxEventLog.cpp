#include "core/MuxEventLog.h"

#include "common/BinaryData.h"
#include "common/HartProtocol.h"
#include "core/EventLogger.h"
#include "core/MuxKX20Communication.h"
#include "core/MuxLog.h"
#include "framework/base/BaseException.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/IHartAccess.h"
#include "platform/Format.h"
#include "platform/Numbers.h"
#include "platform/Xml.h"

using std::chrono::milliseconds;

static bool HasResponseCode(const HARTStatus& status, std::uint8_t code)
{
    return status.isCommandResponse && status.responseCode == code;
}

Text MuxEvent::ToXml() const
{
    return Format(u"<?xml version=\"1.0\"?><EventLog logEventNumber=\"%u\" numberOfEvents=\"%u\" time=\"%s\" "
                  u"loopNumber=\"%u\" logText=\"%s\"/>",
                  eventNumber, unacknowledgedCount, timeInSeconds, loop, EscapeXml(text));
}

bool CMuxEventLog::ReadNextEvent(std::uint8_t acknowledgedNumber, MuxModel model, MuxEvent& event)
try {
    event = {};
    CBinaryData data;
    data.FromHexString(RequestNextEvent(acknowledgedNumber), false);
    // If the response is empty, this line throws, so the event is not logged as acknowledged.
    event.eventNumber = data[0];
    if (acknowledgedNumber > 0) LogAcknowledgedEvent();
    event.unacknowledgedCount = data[1];
    if (event.eventNumber == 0) return true;

    constexpr std::uint32_t ticksInSecond = 32000;
    const std::uint32_t ticks =
        std::uint32_t{data[2]} << 24 | std::uint32_t{data[3]} << 16 | std::uint32_t{data[4]} << 8 | data[5];
    event.timeInSeconds = NumberToText(ticks / ticksInSecond);

    std::uint32_t next = 7;
    if (model == MuxModel::KX20) {
        event.loop = data[6];
    } else if (model == MuxModel::KX21_22 || model == MuxModel::KX24) {
        event.loop = static_cast<std::uint16_t>(data[6] << 8 | data[7]);
        next = 8;
    }
    for (; next < data.GetSize() && data[next] != 0; ++next)
        event.text += static_cast<char16_t>(data[next]);
    m_unacknowledgedEvent = event;
    return true;
} catch (...) {
    LogException(u"ZorvikKX20Mux");
    return false;
}

Text CMuxEventLog::RequestNextEvent(std::uint8_t acknowledgedNumber)
{
    constexpr int maximumRetries = 50;
    constexpr auto here = u"CMuxEventLog::Exchange";
    m_communication.EnsureSynchronConnected();
    for (int retries = 0;; ++retries) {
        HARTStatus status;
        const Text response = SendCommandAndLog(here, m_multiplexer, HartCommand::ReadEventLog, status,
                                                Format(u"%02X", acknowledgedNumber));
        const bool isBusy = HasResponseCode(status, HartResponse::Busy);
        if (!isBusy && !HasResponseCode(status, HartResponse::Success))
            throw CBaseException(here, BaseErrorCode::CommunicationError, NumberToText(status.responseCode));
        if (!isBusy || retries == maximumRetries) return response;
        m_communication.Pause(milliseconds(500));
        if (m_communication.IsShuttingDown()) throw CBaseException(here, BaseErrorCode::ConnectionAborted);
    }
}

void CMuxEventLog::LogAcknowledgedEvent()
{
    if (!m_unacknowledgedEvent) return;
    m_logger.LogLine(Format(u"\nEvent Log Acknowledged \nLog_Event_Number=%u, Number_Of_Events=%u, Time=%s, "
                            u"Loop_Number=%u\nLog_Text=%s\n\n",
                            m_unacknowledgedEvent->eventNumber, m_unacknowledgedEvent->unacknowledgedCount,
                            m_unacknowledgedEvent->timeInSeconds, m_unacknowledgedEvent->loop,
                            m_unacknowledgedEvent->text));
    m_unacknowledgedEvent.reset();
}

bool ResetMultiplexer(CMuxKX20Communication& communication, IHartAccess& multiplexer)
try {
    communication.EnsureSynchronConnected();
    HARTStatus status;
    SendCommandAndLog(u"ResetMultiplexer", multiplexer, HartCommand::ResetDevice, status);
    if (HasResponseCode(status, HartResponse::Success)) return communication.WaitForRestart();
    // The multiplexer may restart even though it reported an error, so give it time.
    communication.Pause(milliseconds(5000));
    return false;
} catch (...) {
    LogException(u"ZorvikKX20Mux");
    return false;
}
