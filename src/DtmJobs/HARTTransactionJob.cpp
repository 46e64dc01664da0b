/*
 * Sends one HART command from a child DTM to its instrument and returns the answer. Initialize()
 * takes the command number and data from the request. DoExecute() checks that the same instrument
 * is still on the loop, and SendCommandUntilReady() repeats the command while the instrument is
 * busy. Its outcome decides between a data response, an error response and no response at all.
 */
#include "DtmJobs/HARTTransactionJob.h"

#include "DtmJobs/HARTConnectJob.h"
#include "common/HartProtocol.h"
#include "core/MuxKX20Communication.h"
#include "framework/channels/IConnectionList.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/communication/HartXMLExtractor.h"
#include "platform/Format.h"

void CHARTTransactionJob::Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop)
{
    CHartXMLExtractor reader;
    reader.LoadXML(request);
    m_commandNumber = reader.GetCommandNumber();
    m_commandDataHex = reader.GetByteArray();
    m_loop = loop;
    InitializeBase(invokeId, reader.GetCommunicationReference());
}

std::shared_ptr<DeviceInfo> CHARTTransactionJob::FindInstrument(const IConnection& connection) const
{
    return ::FindConnectedInstrument(m_communication, m_loop, connection);
}

void CHARTTransactionJob::DoExecute(IConnection& connection)
{
    const std::shared_ptr<DeviceInfo> instrument = FindInstrument(connection);
    // The instrument that this connection was opened for is gone, so the connection is reported as
    // closed after the error response.
    if (!instrument) {
        FinishWithErrorResponse();
        GetEnvironment().ConnectionClosed(GetCommunicationReference());
        return;
    }
    try {
        HARTStatus status;
        Text data;
        const CommandOutcome outcome = SendCommandUntilReady(*instrument, status, data);
        // A final response can still carry an error code of the instrument. It is passed to the
        // child DTM in `status` and not treated as a failure of the job.
        if (outcome == CommandOutcome::FinalResponse) return FinishWithResponse(status, data);
        // Nobody is waiting for a response any more, so none is sent.
        if (outcome == CommandOutcome::ConnectionClosed) return;
        // The connection stays open after this kind of failure, and the child DTM can send further
        // commands. An exception, in contrast, also closes the connection and aborts access to the
        // instrument.
        LogCommand(LogLevel::Info, u"Cmd ", u" failed: retry limit reached or 'status.m_nCommStatus == 35'. ");
        FinishWithErrorResponse();
    } catch (...) {
        LogException(GetDTMTag());
        FinishWithErrorResponse();
        GetEnvironment().ConnectionClosed(GetCommunicationReference());
        instrument->GetHartAccess().Abort();
    }
}

// Sends the command once and then repeats it up to 50 times, with a pause of one second before
// each repetition. If the instrument stays busy, that makes 51 attempts: the last one is sent with
// `retries` at 50 and ends the loop.
CHARTTransactionJob::CommandOutcome CHARTTransactionJob::SendCommandUntilReady(DeviceInfo& instrument,
                                                                               HARTStatus& status, Text& data)
{
    constexpr int c_retries = 50;
    for (int retries = 0;;) {
        data = SendCommand(instrument, status);
        // The response code is evaluated only for a command response. Any other status counts as
        // not busy, so it is not retried here.
        const bool isBusy = status.isCommandResponse && HartResponse::RequiresRetry(status.responseCode);
        if (!isBusy || retries == c_retries) {
            // A response that needs no retry still counts as failed if its code is
            // DelayedResponseDead.
            const bool isDead = status.isCommandResponse && status.responseCode == HartResponse::DelayedResponseDead;
            // After the last retry, the command always counts as failed, even if the last response reports success.
            return isDead || retries == c_retries ? CommandOutcome::Failed : CommandOutcome::FinalResponse;
        }
        ++retries;
        LogCommand(LogLevel::Info, u"Cmd ", Format(u" error. response code: %u", status.responseCode));
        LogCommand(LogLevel::Info, u"Retry cmd ", Format(u". Retry counter: %d", retries));
        WaitBeforeRetry();
        // The connection may have been closed, or a shutdown may have begun, during the pause.
        // Checking afterwards prevents another command from being sent for a connection that no
        // longer exists.
        if (!IsResponseExpected()) return CommandOutcome::ConnectionClosed;
    }
}

bool CHARTTransactionJob::IsResponseExpected() const
{
    return !m_communication.IsShuttingDown() &&
           GetEnvironment().GetConnectionList().Contains(GetCommunicationReference());
}

void CHARTTransactionJob::WaitBeforeRetry() { m_communication.Pause(std::chrono::seconds(1)); }

// Each attempt sends the same command number and data. The response data is the return value, and
// `status` is overwritten with the status of this attempt.
Text CHARTTransactionJob::SendCommand(DeviceInfo& instrument, HARTStatus& status) const
{
    LogCommand(LogLevel::Trace, u"Sending cmd ", u" request: ", m_commandDataHex);
    return instrument.GetHartAccess().DataExchange(m_commandNumber, status, m_commandDataHex);
}

void CHARTTransactionJob::FinishWithResponse(const HARTStatus& status, std::u16string_view data)
{
    LogCommand(LogLevel::Trace, u"Cmd ", u" ok. response: ", data);
    Finish(
        CHartXMLBuilder().BuildDataExchangeResponse(m_commandNumber, GetCommunicationReference(), status, data, false));
}

void CHARTTransactionJob::FinishWithErrorResponse()
{
    Finish(CHartXMLBuilder::BuildCommunicationError(FdtCommunicationError::Abort, u""));
}

// The command number is placed between the two texts. Loop 3, command 48, "Retry cmd " and ".
// Retry counter: 2" give "loop number:3, Retry cmd 48. Retry counter: 2".
void CHARTTransactionJob::LogCommand(LogLevel level, std::u16string_view textBeforeNumber,
                                     std::u16string_view textAfterNumber, std::u16string_view data,
                                     std::source_location place) const
{
    // Returns early so that no message is formatted for a level that is switched off.
    if (!GetLogger().IsLevelEnabled(level)) return;
    const Text message =
        Format(u"loop number:%d, %s%u%s%s", m_loop, textBeforeNumber, m_commandNumber, textAfterNumber, data);
    GetLogger().Log(level, u"ZorvikKX20Mux", {u"CHARTTransactionJob::DoExecute", place}, message);
}
