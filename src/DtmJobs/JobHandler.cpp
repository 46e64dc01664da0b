#include "DtmJobs/JobHandler.h"

#include "DtmJobs/HARTConnectJob.h"
#include "DtmJobs/HARTDisconnectJob.h"
#include "DtmJobs/HARTScanJob.h"
#include "DtmJobs/HARTTransactionJob.h"
#include "DtmJobs/MuxKX20JobDestroyConnection.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

// Pauses the command queue and the response queue while connections are being closed. Adding a job to an empty queue
// resumes that queue, so jobs must still check whether their connection is open.
class CJobHandler::PausedQueues
{
public:
    explicit PausedQueues(CJobHandler& handler) : m_handler(handler)
    {
        m_handler.m_dependencies.commandQueue.Pause();
        m_handler.m_responseQueue.Pause();
    }
    PausedQueues(const PausedQueues&) = delete;
    PausedQueues& operator=(const PausedQueues&) = delete;
    ~PausedQueues()
    {
        m_handler.m_dependencies.commandQueue.Resume();
        m_handler.m_responseQueue.Resume();
    }

private:
    CJobHandler& m_handler;
};

void CJobHandler::Start()
{
    m_responseQueue.Start([this](std::shared_ptr<IJob>& job) {
        try {
            job->SendResponse();
        } catch (...) {
            LogException(GetLogName());
        }
    });
}

bool CJobHandler::Stop(std::optional<std::chrono::milliseconds> timeout)
{
    RemoveJobsOfConnection({});
    while (std::shared_ptr<IConnection> connection = m_connections.TakeConnection({}))
        DestroyConnection(std::move(connection), true);
    // Wait until the job worker has sent the queued responses. From now on, QueueAnswer() does not queue new responses,
    // but sends them immediately.
    const bool hasEnded = StopJobWorker(timeout);

    const DTMState state = m_dependencies.dtmStatus.GetState();
    if (state == DTMState::GoingOffline || state == DTMState::Online || state == DTMState::GoingOnline)
        m_dependencies.dtmStatus.SetState(DTMState::CommunicationSet);
    return hasEnded;
}

bool CJobHandler::StopJobWorker(std::optional<std::chrono::milliseconds> timeout)
{
    for (;;) {
        const std::size_t left = m_responseQueue.GetCount();
        if (m_responseQueue.Stop(true, timeout)) return true;
        if (m_responseQueue.GetCount() == left) return false;
    }
}

Text CJobHandler::GetLogName() const { return m_dependencies.dtmStatus.GetTag(); }

HRESULT CJobHandler::QueueJob(VARIANT_BOOL* result, const std::uint32_t* channel,
                              const std::function<std::shared_ptr<IJob>(std::int32_t loop)>& create)
{
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    try {
        // Without a channel, we don't know which instrument the request is for.
        if (!channel) throw CBaseException(u"CJobHandler::Queue", BaseErrorCode::InvalidArgument);
        auto request = std::make_unique<CommandRequest>(
            CommandRequest{CommandRequestCode::RunCallable, create(static_cast<std::int32_t>(*channel))});
        *result = ToVariantBool(m_dependencies.commandQueue.PushBack(std::move(request)));
    } catch (...) {
        LogException(GetLogName());
    }
    return S_OK;
}

HRESULT CJobHandler::ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR, BSTR request,
                                    VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return QueueJob(result, channel, [&](std::int32_t loop) {
        auto job = std::make_shared<CHARTConnectJob>(*this, m_dependencies.communication);
        job->Initialize(View(invokeId), View(request), callback, loop);
        return job;
    });
}

HRESULT CJobHandler::DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return QueueJob(result, channel, [&](std::int32_t loop) {
        auto job = std::make_shared<CHARTDisconnectJob>(*this, m_dependencies.communication);
        job->Initialize(View(invokeId), View(request), loop);
        return job;
    });
}

HRESULT CJobHandler::TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return QueueJob(result, channel,
                    [&](std::int32_t loop) { return CreateTransactionJob(View(invokeId), View(request), loop); });
}

std::shared_ptr<IJob> CJobHandler::CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                                        std::int32_t loop)
{
    auto job = std::make_shared<CHARTTransactionJob>(*this, m_dependencies.communication);
    job->Initialize(invokeId, request, loop);
    return job;
}

HRESULT CJobHandler::ScanRequest(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return ScanRequestWithDocument(reference, nullptr, result, channel);
}

HRESULT CJobHandler::ScanRequestWithDocument(BSTR reference, BSTR request, VARIANT_BOOL* result,
                                             const std::uint32_t* channel)
{
    return QueueJob(result, channel, [&](std::int32_t loop) {
        auto job = std::make_shared<CHARTScanJob>(*this, m_dependencies.notification, m_dependencies.communication);
        job->Initialize(View(reference), View(request), loop);
        return job;
    });
}

HRESULT CJobHandler::CancelAction(BSTR reference, VARIANT_BOOL* result, const std::uint32_t*)
{
    if (!result) return E_POINTER;
    *result = ToVariantBool(CJobScanBase::CancelScan(*this, View(reference)));
    return S_OK;
}

void CJobHandler::QueueAnswer(std::shared_ptr<IJob> job)
{
    // If the job worker is stopping or has stopped, PushBack() returns false and does not move `job`. Send the response
    // on this thread instead.
    if (!m_responseQueue.PushBack(std::move(job))) job->SendResponse();
}

void CJobHandler::RemoveJobsOfConnection(std::u16string_view reference)
{
    m_dependencies.commandQueue.RemoveIf([reference](const std::unique_ptr<CommandRequest>& request) {
        return request->job && request->job->UsesConnection(reference);
    });
}

void CJobHandler::DestroyConnection(std::shared_ptr<IConnection> connection, bool sendAbort)
{
    RemoveJobsOfConnection(connection->GetCommunicationReference());
    QueueAnswer(std::make_shared<CMuxKX20JobDestroyConnection>(*this, std::move(connection), sendAbort));
}

void CJobHandler::ConnectionClosed(std::u16string_view reference)
try {
    const PausedQueues paused(*this);
    RemoveJobsOfConnection(reference);
    if (std::shared_ptr<IConnection> connection = m_connections.TakeConnection(reference))
        DestroyConnection(std::move(connection), true);
} catch (...) {
    LogException(GetLogName());
}

void CJobHandler::CloseAllConnections(bool sendAbort)
try {
    const PausedQueues paused(*this);
    RemoveJobsOfConnection({});
    // Close only the connections that exist now. Child DTMs may open new connections during the loop.
    CMuxKX20ConnectionList closing;
    m_connections.MoveAllTo(closing);
    while (std::shared_ptr<IConnection> connection = closing.TakeConnection({}))
        DestroyConnection(std::move(connection), sendAbort);
} catch (...) {
    LogException(GetLogName());
}

// A child DTM calls this to close its connection immediately, without waiting for a response.
HRESULT CJobHandler::Abort(BSTR document, const std::uint32_t*)
try {
    const PausedQueues paused(*this);
    const XmlDocument xml = GetXMLLoader().LoadFromString(View(document), false);
    Text reference = CXMLUtilities::GetNodeValue(xml, u"//@communicationReference");
    if (reference.empty()) reference = CXMLUtilities::GetNodeValue(xml, u"//@fftypes:communicationReference");
    if (reference.empty()) return S_OK;
    if (std::shared_ptr<IConnection> connection = m_connections.TakeConnection(reference))
        DestroyConnection(std::move(connection));
    return S_OK;
} catch (...) {
    LogException(GetLogName());
    return S_OK;
}
