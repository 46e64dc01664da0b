// One connection through the parent communication DTM. Requests return as soon as the parent has taken them; the answer
// comes later, and whoever asked waits for it with WaitForResponse.
//
// The parent is never called under a lock, and it may answer before its request call returns.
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
    Aborted, // By the parent.
    Connected,
    Idle,
    Connecting,
    Disconnecting
};

class CParentConnection : public IOptimizable, private ICommunicationEvents
{
public:
    // Both must live as long as the connection. Does nothing while it is active; after a Shutdown it begins anew.
    // Throws CBaseException ThreadNotCreated.
    void Initialize(IDTMStatus& status, const IFdtInterfaceAccess& access);

    // Aborts the connection, ends every wait, and refuses whatever comes. Any thread, at any time.
    void Shutdown();

    // Throw CBaseException: NotInitialized, InvalidCommunicationReference without a connection, 2402 with one,
    // InvalidCommunicationPointer without a parent, RequestDenied or ComFailure if the parent refuses. A request with
    // `keepPending` may be answered more than once.
    void ConnectRequest(std::u16string_view invokeId, std::u16string_view protocolId, std::u16string_view request);
    void DisconnectRequest(std::u16string_view invokeId, std::u16string_view request);
    void TransactionRequest(std::u16string_view invokeId, std::u16string_view request, bool keepPending);
    void Abort(std::u16string_view request);
    Text GetSupportedProtocols();

    // Sequences are not supported: these always throw.
    [[noreturn]] void SequenceBegin();
    [[noreturn]] void SequenceStart();
    [[noreturn]] void SequenceEnd();

    // Serves neither calls nor messages meanwhile, and waits without limit if none is given. A request whose time ran
    // out is forgotten, unless it is kept.
    CResponseQueue::Result WaitForResponse(std::u16string_view invokeId, CCommunicationRequest& answer,
                                           std::optional<std::chrono::milliseconds> longest = std::nullopt);

    // Whether the thread that has the parent's answers is waiting for a call that the calling thread is serving.
    bool IsWaitingForThisThread() const { return m_events.IsWaitingForThisThread(); }

    // Forgets all requests and answers. Who waits for one learns that it was aborted.
    void ClearRequests();

    bool IsActive() const { return m_isActive; }
    ProviderState GetConnectionState() const;
    Text GetConnectionReference() const; // Empty if no connection is open.
    SchemaVersion GetParentVersion() const;

    // Holds the parent's interface during a series of requests.
    void BeginOptimization() override;
    void EndOptimization() override;

protected:
    static constexpr BaseErrorCode c_alreadyConnected{2402};

    CParentConnection() = default;
    ~CParentConnection() { Stop(); }

    // To be called by the destructor of each derived class, before anything of it goes: afterwards no answer comes.
    void Stop() { m_events.Stop(); }

    IDTMStatus& Status() const { return *m_status; }

private:
    // For who wants to know more.
    virtual void VerifyCondition(DTMCondition) const {} // Throws to refuse a request.
    virtual void OnConnectionChanging(ProviderState) {} // Under the lock: calls nobody. Throws to refuse the step.
    virtual void TellChanges() noexcept {}              // Without it, after each step.
    virtual void OnConnectionAborted() {}               // By the parent. Who connects again now gets a new connection.

    void OnAbort(const Text& communicationReference) noexcept override;
    void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept override;
    void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept override;
    void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept override;

    using Requests = std::map<Text, CCommunicationRequest>; // By lower-cased invoke id.
    using Kind = CCommunicationRequest::Kind;

    enum class Needs
    {
        Nothing,
        Connection,
        NoConnection
    };
    ComPtr<IFdtCommunication> BeginRequest(const SourceLocation& here, DTMCondition condition, Needs needs) const;
    template <typename Call>
    void Send(const SourceLocation& here, CCommunicationRequest request, Call call);

    [[noreturn]] void RefuseSequence(const SourceLocation& here, DTMCondition condition) const;

    template <typename Work>
    void Guard(Work work) noexcept;

    // Under the lock. Whoever makes a step calls TellChanges afterwards, without it.
    void Enter(ProviderState state, const Text& reference = {});
    void GoBack(Kind kind);
    Requests TakeAllRequests();

    void BeginStep(const SourceLocation& here, ProviderState state);
    void AbortAtParent(const Text& reference) const;
    void CloseUnwanted(const Text& reference) const;

    std::optional<CCommunicationRequest> TakeRequest(std::u16string_view invokeId);
    void ForgetRequest(std::u16string_view invokeId);
    void DropRequest(std::u16string_view invokeId);
    void AnswerAborted(Requests requests);

    CCommunicationEventThread m_events;
    CResponseQueue m_responses;

    std::atomic<bool> m_isActive = false; // Changes under the lock.
    IDTMStatus* m_status = nullptr;
    const IFdtInterfaceAccess* m_access = nullptr;

    mutable std::mutex m_mutex; // Guards all below. Never held during a call.
    ProviderState m_state = ProviderState::Idle;
    Text m_reference; // Not empty exactly while a connection is open.
    SchemaVersion m_parentVersion;
    Requests m_requests;
    ComPtr<IFdtCommunication> m_heldParent;
};
