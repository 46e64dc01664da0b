// A connection to a device through the parent, which is a communication DTM. The request functions return as soon as
// the parent has accepted the request. Call WaitForResponse to wait for the response.
//
// The parent may respond before the request call returns. Therefore never hold a mutex while you call the parent.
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
    Aborted, // The parent has aborted the connection.
    Connected,
    Idle,
    Connecting,
    Disconnecting
};

class CParentConnection : public IOptimizable, private ICommunicationEvents
{
public:
    // Must be called before all other functions, and again after Shutdown. Does nothing if this object is already
    // active. The arguments must outlive this object. Throws CBaseException (ThreadNotCreated).
    void Initialize(IDTMStatus& status, const IFdtInterfaceAccess& access);

    // Aborts the connection, ends every wait, and rejects all further requests. Thread-safe.
    void Shutdown();

    // These functions send a request to the parent. If `keepPending` is true, the parent may send several responses.
    //
    // They throw CBaseException if this object is not active (NotInitialized), if there is no parent
    // (InvalidCommunicationPointer), or if the parent rejects the request (RequestDenied or ComFailure). ConnectRequest
    // also throws CBaseException if a connection is already open (2402). DisconnectRequest and TransactionRequest throw
    // it if no connection is open (InvalidCommunicationReference).
    void ConnectRequest(std::u16string_view invokeId, std::u16string_view protocolId, std::u16string_view request);
    void DisconnectRequest(std::u16string_view invokeId, std::u16string_view request);
    void TransactionRequest(std::u16string_view invokeId, std::u16string_view request, bool keepPending);
    void Abort(std::u16string_view request);
    Text GetSupportedProtocols();

    // Sequences are not supported. These functions always throw CBaseException.
    [[noreturn]] void SequenceBegin();
    [[noreturn]] void SequenceStart();
    [[noreturn]] void SequenceEnd();

    // Waits for the response to the request with this invoke id. Without a timeout, waits until the response arrives or
    // the request is aborted. Serves neither calls nor messages while it waits. After a timeout, the request is
    // discarded, unless it was sent with `keepPending`.
    CResponseQueue::Result WaitForResponse(std::u16string_view invokeId, CCommunicationRequest& answer,
                                           std::optional<std::chrono::milliseconds> timeout = std::nullopt);

    // Returns true if the calling thread is serving a call from the thread that receives the parent's notifications.
    bool IsWaitingForThisThread() const { return m_events.IsWaitingForThisThread(); }

    // Discards all requests and responses. If a thread is waiting for a response, its wait ends, and IsAborted returns
    // true for its request.
    void ClearRequests();

    bool IsActive() const { return m_isActive; }
    ProviderState GetConnectionState() const;
    Text GetConnectionReference() const; // Empty if no connection is open.
    SchemaVersion GetParentVersion() const;

    // Between these two calls, this object holds a reference to the parent's interface.
    void BeginOptimization() override;
    void EndOptimization() override;

protected:
    static constexpr BaseErrorCode c_alreadyConnected{2402};

    CParentConnection() = default;
    ~CParentConnection() { Stop(); }

    // Stops the notifications from the parent. The destructor of each derived class must call this function first,
    // because the notifications call virtual functions of that class.
    void Stop() { m_events.Stop(); }

    IDTMStatus& Status() const { return *m_status; }

private:
    // Hooks for derived classes.

    virtual void VerifyCondition(DTMCondition) const {} // To reject a request, throw an exception.

    // Called before each state change. To reject the change, throw an exception. The caller holds m_mutex, so do not
    // call the parent or the frame.
    virtual void OnStateChanging(ProviderState) {}

    virtual void ReportStateChanges() noexcept {} // Called after each state change, without the mutex.

    // Called after the parent has aborted the connection. A new connection can already be opened.
    virtual void OnConnectionAborted() {}

    void OnAbort(const Text& communicationReference) noexcept override;
    void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept override;
    void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept override;
    void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept override;

    using Requests = std::map<Text, CCommunicationRequest>; // The key is the invoke id in lowercase.
    using Kind = CCommunicationRequest::Kind;

    enum class Requirement
    {
        Nothing,
        Connection,
        NoConnection
    };
    ComPtr<IFdtCommunication> GetParentForRequest(const SourceLocation& here, DTMCondition condition,
                                                  Requirement requirement) const;
    template <typename Call>
    void SendRequest(const SourceLocation& here, CCommunicationRequest request, Call call);

    [[noreturn]] void RejectSequence(const SourceLocation& here, DTMCondition condition) const;

    template <typename Work>
    void RunAndLogErrors(Work work) noexcept;

    // The caller must hold m_mutex. After a state change, the caller must unlock the mutex and call ReportStateChanges.
    void ChangeConnectionState(ProviderState state, const Text& reference = {});
    void RevertState(Kind kind);
    Requests TakeAllRequests();

    void ChangeStateForRequest(const SourceLocation& here, ProviderState state);
    void SendAbortToParent(const Text& reference) const;
    void CloseUnusedConnection(const Text& reference) const;

    std::optional<CCommunicationRequest> TakeRequest(std::u16string_view invokeId);
    void DiscardTimedOutRequest(std::u16string_view invokeId);
    void RemoveRequest(std::u16string_view invokeId);
    void AbortRequests(Requests requests);

    CCommunicationEventThread m_events;
    CResponseQueue m_responses;

    std::atomic<bool> m_isActive = false; // Written while m_mutex is locked.
    IDTMStatus* m_status = nullptr;
    const IFdtInterfaceAccess* m_access = nullptr;

    mutable std::mutex m_mutex; // Guards the members below. Never held while the parent or the frame is called.
    ProviderState m_state = ProviderState::Idle;
    Text m_reference; // The communication reference. Empty if no connection is open.
    SchemaVersion m_parentVersion;
    Requests m_requests;
    ComPtr<IFdtCommunication> m_heldParent;
};
