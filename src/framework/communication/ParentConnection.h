// A connection to a device through the parent DTM. Call WaitForResponse() to get the response to a request.
#pragma once

#include "fdt/IFdtCommunication.h"
#include "framework/DTMState.h"
#include "framework/base/BaseErrorCode.h"
#include "framework/base/SchemaVersion.h"
#include "framework/base/SourceLocation.h"
#include "framework/communication/CommunicationEventThread.h"
#include "framework/communication/IOptimizable.h"
#include "framework/communication/ResponseQueue.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

class IDTMStatus;
class IFdtInterfaceAccess;

enum class ProviderState : std::int32_t
{
    Aborted, // The parent DTM aborted the connection.
    Connected,
    Idle,
    Connecting,
    Disconnecting
};

class CParentConnection : public IOptimizable, private ICommunicationEvents
{
public:
    // Starts the event thread, or throws CBaseException (ThreadNotCreated). The arguments must outlive this object.
    void Initialize(IDTMStatus& status, const IFdtInterfaceAccess& access);

    // Aborts the connection and all waiting requests. Thread-safe.
    void Shutdown();

    // These functions send a request to the parent DTM. On failure, they throw CBaseException:
    //
    //     NotInitialized                  the connection is not initialized, or has been shut down
    //     RejectedByStateMachine          the state of the DTM does not allow the request
    //     InvalidCommunicationPointer     there is no parent DTM
    //     RequestDenied                   the parent DTM rejected the request
    //     ComFailure                      the COM call to the parent DTM failed
    //     c_alreadyConnected (2402)       ConnectRequest(): a connection is already open
    //     InvalidCommunicationReference   DisconnectRequest(), TransactionRequest(): no connection is open
    //     InvalidCommunicationReference   ConnectRequest(): another thread has aborted the connection attempt
    void ConnectRequest(std::u16string_view invokeId, std::u16string_view protocolId, std::u16string_view requestXml);
    void DisconnectRequest(std::u16string_view invokeId, std::u16string_view requestXml);
    void TransactionRequest(std::u16string_view invokeId, std::u16string_view requestXml, bool allowsSeveralResponses);
    void Abort(std::u16string_view abortXml);
    Text GetSupportedProtocols();

    // Sequences are not supported, so these functions always throw CBaseException.
    [[noreturn]] void SequenceBegin();
    [[noreturn]] void SequenceStart();
    [[noreturn]] void SequenceEnd();

    // Waits for the response to a request. Does not handle incoming COM calls while waiting. If the result is
    // ResponseReceived, also check response.IsAborted().
    CResponseQueue::Result WaitForResponse(std::u16string_view invokeId, CCommunicationRequest& response,
                                           std::optional<std::chrono::milliseconds> timeout = std::nullopt);

    // Returns true if the event thread is blocked in a COM call to the current thread. Waiting for a connect or
    // disconnect response would then cause a deadlock.
    bool IsEventThreadWaitingForThisThread() const { return m_eventThread.IsWaitingForThisThread(); }

    void ClearRequests(); // Aborts all requests and discards all stored responses.

    bool IsActive() const { return m_isActive; }
    ProviderState GetConnectionState() const;
    Text GetConnectionReference() const; // Empty if no connection is open.
    SchemaVersion GetParentVersion() const;

    void BeginOptimization() override;
    void EndOptimization() override;

protected:
    static constexpr BaseErrorCode c_alreadyConnected{2402};

    CParentConnection() = default;
    ~CParentConnection() { StopEventThread(); }

    // Call this first in each derived destructor, because the event thread calls virtual functions.
    void StopEventThread() { m_eventThread.Stop(); }

    IDTMStatus& GetDtmStatus() const { return *m_dtmStatus; }

private:
    // These functions are called before each request and before each state change. To prevent the request or the
    // change, throw an exception.
    virtual void VerifyCondition(DTMCondition) const {}
    virtual void OnStateChanging(ProviderState) {} // The caller holds m_mutex.

    virtual void ReportStateChanges() noexcept {}

    // Do not call Shutdown() or ClearRequests() here, because another thread may already be opening a new connection.
    virtual void OnConnectionAborted() {}

    void OnAbort(const Text& communicationReference) noexcept override;
    void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept override;
    void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept override;
    void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept override;

    using Requests = std::map<Text, CCommunicationRequest>; // The key is the invoke id in lowercase.
    using Kind = CCommunicationRequest::Kind;

    enum class ConnectionRequirement
    {
        None,
        MustBeOpen,
        MustBeClosed
    };
    ComPtr<IFdtCommunication> GetParentForRequest(const SourceLocation& here, DTMCondition condition,
                                                  ConnectionRequirement requirement) const;
    template <typename Call>
    void SendRequest(const SourceLocation& here, CCommunicationRequest request, Call callParent);

    [[noreturn]] void RejectSequence(const SourceLocation& here, DTMCondition condition) const;

    template <typename Work>
    void RunAndLogErrors(Work work) noexcept;

    // The caller must hold m_mutex for these three functions, and call ReportStateChanges() after unlocking.
    void ChangeConnectionState(ProviderState state, const Text& reference = {});
    void RevertStateAfterFailure(Kind kind);
    Requests TakeAllRequests();

    void ChangeStateForRequest(const SourceLocation& here, ProviderState state);
    void SendAbortToParent(const Text& reference) const;
    void CloseUnusedConnection(const Text& reference) const;

    std::optional<CCommunicationRequest> TakeRequest(std::u16string_view invokeId);
    void DiscardTimedOutRequest(std::u16string_view invokeId);
    void RemoveFailedRequest(std::u16string_view invokeId);
    void AbortRequests(Requests requests);

    CCommunicationEventThread m_eventThread;
    CResponseQueue m_responses;

    std::atomic<bool> m_isActive = false; // Lock m_mutex before writing.
    IDTMStatus* m_dtmStatus = nullptr;
    const IFdtInterfaceAccess* m_interfaceAccess = nullptr;

    // Guards the members below. Never hold this mutex while calling the parent DTM or the frame application.
    mutable std::mutex m_mutex;
    ProviderState m_state = ProviderState::Idle; // Change only with ChangeConnectionState().
    Text m_communicationReference;
    SchemaVersion m_parentVersion;
    Requests m_requests;
    ComPtr<IFdtCommunication> m_parentDuringOptimization;
};
