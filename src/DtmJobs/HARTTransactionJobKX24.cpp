#include "DtmJobs/HARTTransactionJobKX24.h"

#include "DtmJobs/JobHandlerKX24.h"
#include "common/HartProtocol.h"
#include "core/MuxKX20Communication.h"
#include "framework/channels/IConnectionList.h"
#include "platform/Format.h"

CHARTTransactionJobKX24::CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication,
                                                 std::uint32_t jobNumber)
    : CHARTTransactionJob(handler, communication),
      m_handler(handler),
      m_jobNumber(jobNumber)
{
}

CHARTTransactionJobKX24::~CHARTTransactionJobKX24() { m_handler.RemoveFromSendList(GetLoop(), m_jobNumber); }

void CHARTTransactionJobKX24::DoExecute(IConnection& connection)
{
    m_handler.RemoveFromSendList(GetLoop(), m_jobNumber);
    if (!m_isAnswered) CHARTTransactionJob::DoExecute(connection);
}

void CHARTTransactionJobKX24::WaitBeforeRetry() { m_handler.WaitForTurn(GetLoop()); }

bool CHARTTransactionJobKX24::LuckyExecuteTransactionJob()
try {
    const std::shared_ptr<IConnection> connection =
        GetEnvironment().GetConnectionList().GetConnection(GetCommunicationReference());
    if (!connection || !IsResponseExpected()) return false;
    const std::shared_ptr<DeviceInfo> instrument = FindInstrument(*connection);
    if (!instrument) return false;

    HARTStatus status;
    const Text data = SendCommand(*instrument, status);
    if (status.responseCode != HartResponse::Success) {
        LogCommand(LogLevel::Info, u"Cmd ", Format(u" error. response code: %u", status.responseCode));
        return false;
    }
    FinishWithResponse(status, data);
    m_isAnswered = true;
    return true;
} catch (...) {
    const CBaseException error = GetCaughtException(u"CHARTTransactionJobKX24::LuckyExecuteTransactionJob");
    LogCommand(LogLevel::Info, u"Cmd ", u" exception occurs. ", error.GetDetailText());
    return false;
}
