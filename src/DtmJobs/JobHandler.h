// Creates a job for each request from a child DTM or the frame application, and sends the responses.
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
    // These objects must outlive the job handler.
    struct Dependencies
    {
        IDTMStatus& dtmStatus;
        IDTMNotification& notification;
        CMuxKX20Communication& communication;
        CommandWorkerQueue& commandQueue; // Jobs are added here and run on the command worker's thread.
    };

    explicit CJobHandler(const Dependencies& dependencies) : m_dependencies(dependencies) {}
    CJobHandler(const CJobHandler&) = delete;
    CJobHandler& operator=(const CJobHandler&) = delete;
    virtual ~CJobHandler() = default;

    void Start(); // Starts the job worker, the thread that sends the responses.

    // Closes all connections and waits for the remaining responses to be sent, while handling incoming COM calls.
    // Returns false if sending a response takes longer than `timeout`.
    bool Stop(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

    void CloseAllConnections(bool sendAbort) override; // Called on CCommunicationProvider's event thread.

    // These requests arrive on the frame application's thread.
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
    const IDTMStatus& GetDTMStatus() const override { return m_dependencies.dtmStatus; }
    void QueueAnswer(std::shared_ptr<IJob> job) override;
    Text GetLogName() const override;
    void ConnectionClosed(std::u16string_view reference) override;

protected:
    virtual std::shared_ptr<IJob> CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                                       std::int32_t loop);
    CMuxKX20Communication& GetCommunication() const { return m_dependencies.communication; }

private:
    class PausedQueues;

    HRESULT QueueJob(VARIANT_BOOL* result, const std::uint32_t* channel,
                     const std::function<std::shared_ptr<IJob>(std::int32_t loop)>& create);

    bool StopJobWorker(std::optional<std::chrono::milliseconds> timeout);

    void RemoveJobsOfConnection(std::u16string_view reference); // An empty `reference` means all connections.
    void DestroyConnection(std::shared_ptr<IConnection> connection, bool sendAbort = false);

    const Dependencies m_dependencies;
    CMuxKX20ConnectionList m_connections;

    // The jobs whose responses have not been sent yet. The job worker's thread sends the responses.
    Threading::CWorkerQueue<std::shared_ptr<IJob>> m_responseQueue;
};
