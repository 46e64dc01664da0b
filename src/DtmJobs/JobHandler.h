// Serves the children of the multiplexer DTM: each request of a child becomes a job, which the command worker does and
// the job worker answers.
//
// While the DTM communicates, requests come on the frame's thread, jobs run on the command worker, and the end of the
// multiplexer's own connection is told on an event thread.
#pragma once

#include "DtmJobs/MuxKX20ConnectionList.h"
#include "core/CommandRequest.h"
#include "framework/channels/IJobEnvironment.h"
#include "framework/channels/IJobHandlerBase.h"

#include <chrono>
#include <functional>

class CMuxKX20Communication;
class IDTMNotification;

class CJobHandler : public IJobHandlerBase, public IJobEnvironment
{
public:
    // What the handler needs of its DTM. All of it must outlive the handler.
    struct Owner
    {
        IDTMStatus& status;
        IDTMNotification& notification;
        CMuxKX20Communication& communication;
        CommandWorkerQueue& commands;
    };

    explicit CJobHandler(const Owner& owner) : m_owner(owner) {}
    CJobHandler(const CJobHandler&) = delete;
    CJobHandler& operator=(const CJobHandler&) = delete;
    virtual ~CJobHandler() = default;

    void Start(); // Nothing is answered before.

    // Closes all connections: each child hears of it. Returns when every answer that was on its way has been handled,
    // or false when one takes longer than that. This thread serves calls and messages meanwhile. A job that still runs
    // answers by itself.
    bool Stop(std::optional<std::chrono::milliseconds> longest = std::nullopt);

    // IJobHandlerBase
    void CloseAllConnections(bool sendAbort) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* result, const std::uint32_t* channel) override;
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel) override;
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result,
                               const std::uint32_t* channel) override;
    HRESULT ScanRequest(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channel) override;
    HRESULT ScanRequestWithDocument(BSTR reference, BSTR request, VARIANT_BOOL* result,
                                    const std::uint32_t* channel) override;
    HRESULT CancelAction(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channel) override;
    HRESULT Abort(BSTR document, const std::uint32_t* channel) override;

    // IJobEnvironment
    IConnectionList& GetConnectionList() override { return m_connections; }
    const IDTMStatus& GetDTMStatus() const override { return m_owner.status; }
    void QueueAnswer(std::shared_ptr<IJob> job) override;
    Text GetLogName() const override;
    void ConnectionClosed(std::u16string_view reference) override;

protected:
    virtual std::shared_ptr<IJob> CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                                       std::int32_t loop);
    CMuxKX20Communication& GetCommunication() const { return m_owner.communication; }

private:
    class PausedQueues;

    // Queues the job that `create` makes for the loop of the channel. True if it will be answered.
    HRESULT Queue(VARIANT_BOOL* result, const std::uint32_t* channel,
                  const std::function<std::shared_ptr<IJob>(std::int32_t loop)>& create);

    bool StopAnswering(std::optional<std::chrono::milliseconds> longest);
    void RemoveJobsOfConnection(std::u16string_view reference); // Of any connection for an empty one.
    void DestroyConnection(std::shared_ptr<IConnection> connection, bool sendAbort = false);

    const Owner m_owner;
    CMuxKX20ConnectionList m_connections;
    Threading::CWorkerQueue<std::shared_ptr<IJob>> m_answers; // Its thread is the job worker.
};
