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

// While connections are taken out, the workers need not begin what would find its connection gone. A courtesy: a push
// into an empty queue ends the pause, and each job looks for its connection itself.
class CJobHandler::PausedQueues
{
public:
    explicit PausedQueues(CJobHandler& handler) : m_handler(handler)
    {
        m_handler.m_owner.commands.Pause();
        m_handler.m_answers.Pause();
    }
    PausedQueues(const PausedQueues&) = delete;
    PausedQueues& operator=(const PausedQueues&) = delete;
    ~PausedQueues()
    {
        m_handler.m_owner.commands.Resume();
        m_handler.m_answers.Resume();
    }

private:
    CJobHandler& m_handler;
};

void CJobHandler::Start()
{
    m_answers.Start([this](std::shared_ptr<IJob>& job) {
        try {
            job->SendResponse();
        } catch (...) {
            ReportException(GetLogName());
        }
    });
}

bool CJobHandler::Stop(std::optional<std::chrono::milliseconds> longest)
{
    RemoveJobsOfConnection({});
    while (std::shared_ptr<IConnection> connection = m_connections.TakeConnection({}))
        DestroyConnection(std::move(connection), true);
    const bool hasEnded = StopAnswering(longest);

    const DTMState state = m_owner.status.GetState();
    if (state == DTMState::GoingOffline || state == DTMState::Online || state == DTMState::GoingOnline)
        m_owner.status.SetState(DTMState::CommunicationSet);
    return hasEnded;
}

bool CJobHandler::StopAnswering(std::optional<std::chrono::milliseconds> longest)
{
    for (;;) {
        const std::size_t left = m_answers.GetCount();
        if (m_answers.Stop(true, longest)) return true;
        if (m_answers.GetCount() == left) return false;
    }
}

Text CJobHandler::GetLogName() const { return m_owner.status.GetTag(); }

// Requests of the children

HRESULT CJobHandler::Queue(VARIANT_BOOL* result, const std::uint32_t* channel,
                           const std::function<std::shared_ptr<IJob>(std::int32_t loop)>& create)
{
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    try {
        // Without a channel any instrument would do.
        if (!channel) throw CBaseException(u"CJobHandler::Queue", BaseErrorCode::InvalidArgument);
        auto request = std::make_unique<CommandRequest>(
            CommandRequest{CommandRequestCode::RunCallable, create(static_cast<std::int32_t>(*channel))});
        *result = ToVariantBool(m_owner.commands.PushBack(std::move(request)));
    } catch (...) {
        ReportException(GetLogName());
    }
    return S_OK;
}

HRESULT CJobHandler::ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR, BSTR request,
                                    VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return Queue(result, channel, [&](std::int32_t loop) {
        auto job = std::make_shared<CHARTConnectJob>(*this, m_owner.communication);
        job->Initialize(View(invokeId), View(request), callback, loop);
        return job;
    });
}

HRESULT CJobHandler::DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return Queue(result, channel, [&](std::int32_t loop) {
        auto job = std::make_shared<CHARTDisconnectJob>(*this, m_owner.communication);
        job->Initialize(View(invokeId), View(request), loop);
        return job;
    });
}

HRESULT CJobHandler::TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel)
{
    return Queue(result, channel,
                 [&](std::int32_t loop) { return CreateTransactionJob(View(invokeId), View(request), loop); });
}

std::shared_ptr<IJob> CJobHandler::CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                                        std::int32_t loop)
{
    auto job = std::make_shared<CHARTTransactionJob>(*this, m_owner.communication);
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
    return Queue(result, channel, [&](std::int32_t loop) {
        auto job = std::make_shared<CHARTScanJob>(*this, m_owner.notification, m_owner.communication);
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

// The end of connections

void CJobHandler::QueueAnswer(std::shared_ptr<IJob> job)
{
    if (!m_answers.PushBack(std::move(job))) job->SendResponse(); // The job worker has ended; the job is still ours.
}

void CJobHandler::RemoveJobsOfConnection(std::u16string_view reference)
{
    m_owner.commands.RemoveIf([reference](const std::unique_ptr<CommandRequest>& request) {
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
    ReportException(GetLogName());
}

void CJobHandler::CloseAllConnections(bool sendAbort)
try {
    const PausedQueues paused(*this);
    RemoveJobsOfConnection({});
    CMuxKX20ConnectionList closing; // Children may open new ones meanwhile.
    m_connections.MoveAllTo(closing);
    while (std::shared_ptr<IConnection> connection = closing.TakeConnection({}))
        DestroyConnection(std::move(connection), sendAbort);
} catch (...) {
    ReportException(GetLogName());
}

// The child wants it so; it gets no answer.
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
    ReportException(GetLogName());
    return S_OK;
}
