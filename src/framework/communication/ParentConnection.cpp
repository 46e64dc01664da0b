/*
 * Turns the asynchronous COM interface of a parent DTM into requests that a thread can send and
 * then wait for. A request is stored in m_requests under its invoke id before the parent is
 * called. The answer arrives through the ICommunicationEvents callbacks, which take the request
 * out again, update the connection state and push the response into m_responses, where
 * WaitForResponse() picks it up. Timeouts, failures and aborts take requests out of the same map,
 * so m_mutex decides which of them handles a request. Initialize() must come before any request,
 * and Shutdown() wakes the threads that still wait.
 */
#include "framework/communication/ParentConnection.h"

#include "common/Conversions.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IFdtInterfaceAccess.h"

#include <utility>

// The states of a connection, and the events that change them:
//
//     Idle, Aborted     ConnectRequest                -> Connecting
//     Connecting        successful response           -> Connected
//                       rejection, error or timeout   -> Idle
//     Connected         DisconnectRequest             -> Disconnecting
//     Disconnecting     response                      -> Idle
//                       rejection, error or timeout   -> Connected
//     any state         Abort                         -> Idle
//                       OnAbort from the parent DTM   -> Aborted
//     Aborted           Shutdown                      -> Aborted
//     any other state   Shutdown                      -> Idle

namespace {

// Waiting without a timeout means waiting for 8760 hours, which is one year. As milliseconds this
// is 31,536,000,000, too large for 32 bits but no problem for std::chrono::milliseconds.
constexpr std::chrono::hours c_withoutLimit{24 * 365};

SchemaVersion ReadParentVersion(std::u16string_view document)
try {
    if (document.empty()) return {};
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"fdtvers", u"x-schema:DTMInformationSchema.xml");
    const XmlNode version =
        GetXMLLoader().LoadFromString(document, false, namespaces).SelectOne(u"//fdtvers:FDTVersion");
    const auto part = [&](std::u16string_view name) {
        return CConversions::to_ulong(CXMLUtilities::GetAttributeValue(version, {}, name, true));
    };
    // If reading any part throws, the whole result is the default version, not a partly filled
    // one. The error is only logged, so an unreadable version does not make the connect fail.
    return {part(u"major"), part(u"minor"), part(u"release"), part(u"build")};
} catch (...) {
    LogException({});
    return {};
}

// Returns the reference that identifies the new connection. An empty string means that the parent DTM did not connect.
Text ReadCommunicationReference(std::u16string_view response)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(response, false);
    Text reference = CXMLUtilities::GetNodeValue(document, u"//@communicationReference");
    // The attribute may also carry the fftypes prefix, which the first path does not match.
    if (reference.empty()) reference = CXMLUtilities::GetNodeValue(document, u"//@fftypes:communicationReference");
    return reference == u"00000000-0000-0000-0000-000000000000" ? Text() : reference;
} catch (...) {
    LogException({});
    // An unreadable response counts as a refused connection, so the caller returns to Idle instead
    // of staying in Connecting.
    return {};
}

bool IsErrorResponse(std::u16string_view response)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(response, false);
    return !CXMLUtilities::GetNodeValue(document, u"//@communicationError").empty();
} catch (...) {
    LogException({});
    // A response that cannot be parsed counts as an error, so a disconnect is not taken as done
    // without a readable confirmation.
    return true;
}

// Delivers a response to the waiting thread at the end of the scope, even if an exception is thrown. This way, the
// connection state can be updated before the waiting thread wakes up.
class ScopedResponseDelivery
{
public:
    ScopedResponseDelivery(CResponseQueue& queue, CCommunicationRequest response)
        : m_queue(queue),
          m_response(std::move(response))
    {
    }
    // A copy would push the same response a second time from its own destructor.
    ScopedResponseDelivery(const ScopedResponseDelivery&) = delete;
    ScopedResponseDelivery& operator=(const ScopedResponseDelivery&) = delete;
    ~ScopedResponseDelivery() { m_queue.PushResponse(std::move(m_response)); }

private:
    CResponseQueue& m_queue;
    CCommunicationRequest m_response;
};

} // namespace

void CParentConnection::Initialize(IDTMStatus& status, const IFdtInterfaceAccess& access)
try {
    // Repeated calls have no effect while the connection is active. After Shutdown(), a new call
    // activates it again.
    if (m_isActive) return;
    // Set these pointers only in the first call, because another thread may be reading them during later calls. All
    // calls pass the same arguments.
    if (m_interfaceAccess != &access) {
        m_dtmStatus = &status;
        m_interfaceAccess = &access;
    }
    // If the thread cannot be started, the exception leaves m_isActive false, and requests keep
    // failing with NotInitialized.
    m_eventThread.Start(*this);
    m_responses.Enable(true);
    const std::scoped_lock lock(m_mutex);
    // Set last, because other threads may send requests as soon as this is true. The flag is
    // atomic for reads without the lock, but writing it under m_mutex keeps it stable for code
    // that checks it and then changes the state in one locked block.
    m_isActive = true;
} catch (...) {
    RethrowException(u"CParentConnection::Initialize");
}

// Tells the parent DTM to abort the connection. Has no effect after ReleaseCommunication().
void CParentConnection::SendAbortToParent(const Text& reference) const
{
    // The reference is text from the parent DTM inside a quoted attribute. Without escaping, an
    // apostrophe in it would end the attribute early.
    const Bstr abort(u"<?xml version='1.0' ?><FDT>\t<Abort communicationReference='" + EscapeXml(reference) +
                     u"' /></FDT>");
    if (const ComPtr<IFdtCommunication> parent = m_interfaceAccess->GetCommunication()) parent->Abort(abort.Get());
}

// Closes a connection that the parent DTM has opened after we stopped waiting for it.
void CParentConnection::CloseUnusedConnection(const Text& reference) const
{
    // The comparison protects the current connection: if the late response names the same
    // reference that is open now, an abort would close the connection in use.
    if (!reference.empty() && reference != GetConnectionReference()) SendAbortToParent(reference);
}

void CParentConnection::Shutdown()
{
    Text reference;
    Requests requests;
    {
        // Clearing m_isActive and emptying m_requests in one locked block closes a gap:
        // SendRequest() checks the flag under the same mutex, so it cannot add a request after the
        // map has been emptied. A second call to Shutdown() returns here.
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) return;
        m_isActive = false;
        // Copied now, because the change to Idle below clears the member and the parent still has
        // to be told which connection to abort.
        reference = m_communicationReference;
        requests = TakeAllRequests();
    }
    // Waiting threads get their aborted requests before the COM call below, which may take a long
    // time.
    AbortRequests(std::move(requests));
    // The abort and the state change are guarded separately, so a failure in one does not skip the
    // other or the cleanup after them.
    RunAndLogErrors([&] {
        if (!reference.empty()) SendAbortToParent(reference);
    });
    RunAndLogErrors([&] {
        const std::scoped_lock lock(m_mutex);
        if (m_state != ProviderState::Aborted) ChangeConnectionState(ProviderState::Idle);
    });
    ReportStateChanges();
    m_responses.Enable(false);
    m_responses.Clear();
    // Releases the parent DTM even if a caller is still between BeginOptimization() and
    // EndOptimization(). The event thread is not stopped here; StopEventThread() does that.
    EndOptimization();
}

ComPtr<IFdtCommunication> CParentConnection::GetParentForRequest(const SourceLocation& here, DTMCondition condition,
                                                                 ConnectionRequirement requirement) const
{
    // These checks give early and specific errors, but m_mutex is not held across them.
    // ChangeStateForRequest() and SendRequest() therefore repeat the ones that another thread can
    // invalidate.
    if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
    VerifyCondition(condition);

    // Openness is judged by the reference, not by m_state. A connection that is Disconnecting
    // keeps its reference and still counts as open, while one that is Connecting has none and
    // counts as closed.
    const bool isOpen = !GetConnectionReference().empty();
    if (requirement == ConnectionRequirement::MustBeClosed && isOpen) throw CBaseException(here, c_alreadyConnected);
    if (requirement == ConnectionRequirement::MustBeOpen && !isOpen)
        throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);

    ComPtr<IFdtCommunication> parent = m_interfaceAccess->GetCommunication();
    if (!parent) throw CBaseException(here, BaseErrorCode::InvalidCommunicationPointer);
    return parent;
}

// Changes the connection state before a connect or disconnect request. Throws if the request is not possible now.
void CParentConnection::ChangeStateForRequest(const SourceLocation& here, ProviderState state)
{
    {
        // The connection may have been opened, closed or shut down since GetParentForRequest()
        // looked, so the conditions are tested again in the same locked block that changes the
        // state.
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
        const bool isOpen = !m_communicationReference.empty();
        if (state == ProviderState::Connecting && isOpen) throw CBaseException(here, c_alreadyConnected);
        if (state == ProviderState::Disconnecting && !isOpen)
            throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);
        // The reference must be passed on, because the default argument would clear it. During a
        // disconnect it is needed to return to Connected on failure. For a connect it is empty at
        // this point.
        ChangeConnectionState(state, m_communicationReference);
    }
    ReportStateChanges();
}

// Adds the request to m_requests before calling the parent DTM, which may respond before `callParent` returns.
template <typename Call>
void CParentConnection::SendRequest(const SourceLocation& here, CCommunicationRequest request, Call callParent)
{
    // The request carries its invoke id in the communication reference field. Copy it before the
    // request is moved into the map.
    const Text invokeId = request.GetCommunicationReference();
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
        // If another thread has closed the connection, throw an exception: the response would never arrive.
        const bool isStillPossible = request.GetRequestKind() == Kind::Connect ? m_state == ProviderState::Connecting
                                                                               : !m_communicationReference.empty();
        if (!isStillPossible) throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);
        // Lowercase keys let a response match even if the parent returns the id in different case:
        // "AB-1" and "ab-1" are the same request. Reusing an id replaces the earlier entry.
        m_requests.insert_or_assign(ToLower(invokeId), std::move(request));
    }
    // Starts as false, so a parent that returns success without writing the result counts as
    // having rejected the request.
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = callParent(Bstr(invokeId).Get(), &isAccepted);
    if (Succeeded(result) && isAccepted == VARIANT_TRUE) return;
    // Also takes back the Connecting or Disconnecting state. If a response or an abort has already
    // removed the request, this changes nothing, but the exception below is still thrown.
    RemoveFailedRequest(invokeId);
    if (Failed(result)) throw CBaseException(here, BaseErrorCode::ComFailure, CConversions::long_to_string(result));
    throw CBaseException(here, BaseErrorCode::RequestDenied);
}

void CParentConnection::ConnectRequest(std::u16string_view invokeId, std::u16string_view protocolId,
                                       std::u16string_view requestXml)
{
    constexpr auto here = u"CParentConnection::ConnectRequest";
    const ComPtr<IFdtCommunication> parent =
        GetParentForRequest(here, DTMCondition::ConnectRequest, ConnectionRequirement::MustBeClosed);
    // Fetched before the state changes, so a missing callback leaves the connection as it was.
    const ComPtr<IFdtCommunicationEvents> callback = m_eventThread.GetCallback();
    if (!callback) throw CBaseException(here, BaseErrorCode::InvalidCommunicationPointer);

    // Must come before the call to the parent: OnConnectResponse() opens the connection only in
    // the Connecting state, and the response may arrive while the call is still running.
    ChangeStateForRequest(here, ProviderState::Connecting);
    SendRequest(here, {Kind::Connect, Text(invokeId), false}, [&](BSTR id, VARIANT_BOOL* result) {
        return parent->ConnectRequest(callback.Get(), id, Bstr(protocolId).Get(), Bstr(requestXml).Get(), result);
    });
}

void CParentConnection::DisconnectRequest(std::u16string_view invokeId, std::u16string_view requestXml)
{
    constexpr auto here = u"CParentConnection::DisconnectRequest";
    const ComPtr<IFdtCommunication> parent =
        GetParentForRequest(here, DTMCondition::DisconnectRequest, ConnectionRequirement::MustBeOpen);
    // From here until the response, the reference stays set, so a rejection or timeout can restore
    // the connection.
    ChangeStateForRequest(here, ProviderState::Disconnecting);
    SendRequest(here, {Kind::Disconnect, Text(invokeId), false}, [&](BSTR id, VARIANT_BOOL* result) {
        return parent->DisconnectRequest(id, Bstr(requestXml).Get(), result);
    });
}

void CParentConnection::TransactionRequest(std::u16string_view invokeId, std::u16string_view requestXml,
                                           bool allowsSeveralResponses)
{
    constexpr auto here = u"CParentConnection::TransactionRequest";
    const ComPtr<IFdtCommunication> parent =
        GetParentForRequest(here, DTMCondition::TransactionRequest, ConnectionRequirement::MustBeOpen);
    // Transactions leave the connection state alone, so several can be pending at once under
    // different invoke ids. With allowsSeveralResponses, the entry stays in m_requests after a
    // response or a timeout, until the requests are cleared or aborted.
    SendRequest(here, {Kind::Transaction, Text(invokeId), allowsSeveralResponses}, [&](BSTR id, VARIANT_BOOL* result) {
        return parent->TransactionRequest(id, Bstr(requestXml).Get(), result);
    });
}

void CParentConnection::Abort(std::u16string_view abortXml)
{
    // No open connection is required, so this can also cancel a connection attempt that has no
    // reference yet.
    const ComPtr<IFdtCommunication> parent =
        GetParentForRequest(u"CParentConnection::Abort", DTMCondition::Abort, ConnectionRequirement::None);
    Requests requests;
    {
        const std::scoped_lock lock(m_mutex);
        // Shutdown() may have run since the check above; in that case, it handles the state
        // itself.
        if (m_isActive) ChangeConnectionState(ProviderState::Idle);
        requests = TakeAllRequests();
    }
    // The local side is finished first. Waiting threads wake up, and the connection counts as
    // closed, whatever the parent does with the call below.
    AbortRequests(std::move(requests));
    parent->Abort(Bstr(abortXml).Get());
    ReportStateChanges();
}

Text CParentConnection::GetSupportedProtocols()
{
    constexpr auto here = u"CParentConnection::GetSupportedProtocols";
    const ComPtr<IFdtCommunication> parent =
        GetParentForRequest(here, DTMCondition::GetSupportedProtocols, ConnectionRequirement::None);
    Bstr protocols;
    // The parent answers this call directly, so it needs no invoke id, no entry in m_requests and
    // no waiting.
    const HRESULT result = parent->GetSupportedProtocols(protocols.Out());
    if (Failed(result)) throw CBaseException(here, BaseErrorCode::ComFailure, CConversions::long_to_string(result));
    return Text(protocols.View());
}

void CParentConnection::RejectSequence(const SourceLocation& here, DTMCondition condition) const
{
    // If the DTM's state forbids the call, that error takes precedence over NotSupported.
    if (m_isActive) VerifyCondition(condition);
    throw CBaseException(here, BaseErrorCode::NotSupported);
}

void CParentConnection::SequenceBegin()
{
    RejectSequence(u"CParentConnection::SequenceBegin", DTMCondition::SequenceBegin);
}

void CParentConnection::SequenceStart()
{
    RejectSequence(u"CParentConnection::SequenceStart", DTMCondition::SequenceStart);
}

void CParentConnection::SequenceEnd() { RejectSequence(u"CParentConnection::SequenceEnd", DTMCondition::SequenceEnd); }

CResponseQueue::Result CParentConnection::WaitForResponse(std::u16string_view invokeId, CCommunicationRequest& response,
                                                          std::optional<std::chrono::milliseconds> timeout)
{
    response.Reset();
    // `response` works in both directions: it passes the invoke id to the queue and receives the
    // matching response.
    response.SetCommunicationReference(Text(invokeId));
    const CResponseQueue::Result result = m_responses.WaitForResponse(response, timeout.value_or(c_withoutLimit));
    // Without this, a connect that timed out would stay in Connecting. Once the request is gone,
    // OnConnectResponse() recognizes a late answer as unwanted and closes the connection it
    // brings.
    if (result == CResponseQueue::Result::TimedOut) DiscardTimedOutRequest(invokeId);
    return result;
}

// Removes a request that has timed out, unless the request allows several responses.
void CParentConnection::DiscardTimedOutRequest(std::u16string_view invokeId)
{
    if (invokeId.empty()) return;
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_requests.find(ToLower(invokeId));
        // More responses may still come, so the entry stays and the caller can wait again with the
        // same id.
        if (found != m_requests.end() && found->second.AllowsSeveralResponses()) return;
    }
    // Called after the block above has released m_mutex, because the function locks it again and
    // std::mutex is not recursive.
    RemoveFailedRequest(invokeId);
    // Discard a response that arrived just after the timeout.
    m_responses.DiscardResponses(invokeId);
}

void CParentConnection::RemoveFailedRequest(std::u16string_view invokeId)
{
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_requests.find(ToLower(invokeId));
        // The response may have arrived in the meantime, or the connection may have been aborted.
        if (found == m_requests.end()) return;
        // Read before the erase, which invalidates the iterator.
        const Kind kind = found->second.GetRequestKind();
        m_requests.erase(found);
        RevertStateAfterFailure(kind);
    }
    ReportStateChanges();
}

void CParentConnection::ClearRequests()
{
    Requests requests;
    {
        const std::scoped_lock lock(m_mutex);
        // Requests are taken and the state is reverted under one lock: Connecting becomes Idle,
        // Disconnecting becomes Connected, and pending transactions change nothing. An open
        // connection stays open, and the parent is not told.
        requests = TakeAllRequests();
        for (const auto& [id, request] : requests)
            RevertStateAfterFailure(request.GetRequestKind());
    }
    ReportStateChanges();
    AbortRequests(std::move(requests));
    m_responses.Clear();
}

std::optional<CCommunicationRequest> CParentConnection::TakeRequest(std::u16string_view invokeId)
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_requests.find(ToLower(invokeId));
    // The id is unknown if the request has timed out, was aborted or has already received its only
    // response. The callbacks then deliver nothing.
    if (found == m_requests.end()) return std::nullopt;
    // A copy, not a move, because the entry must stay intact if more responses are allowed.
    CCommunicationRequest request = found->second;
    if (!request.AllowsSeveralResponses()) m_requests.erase(found);
    return request;
}

// Leaves an empty map behind. Since the caller holds m_mutex, two threads cannot both receive the
// same request and deliver it twice.
CParentConnection::Requests CParentConnection::TakeAllRequests() { return std::exchange(m_requests, {}); }

void CParentConnection::AbortRequests(Requests requests)
{
    for (auto& [id, request] : requests) {
        // The waiting thread gets this as a normal result, so only the flag tells it that no real
        // response arrived.
        request.SetAborted();
        m_responses.PushResponse(std::move(request));
    }
}

ProviderState CParentConnection::GetConnectionState() const
{
    const std::scoped_lock lock(m_mutex);
    return m_state;
}

Text CParentConnection::GetConnectionReference() const
{
    const std::scoped_lock lock(m_mutex);
    // Returns a copy made under the lock. A reference would let the caller read the text while
    // another thread changes it.
    return m_communicationReference;
}

SchemaVersion CParentConnection::GetParentVersion() const
{
    const std::scoped_lock lock(m_mutex);
    // Holds the default version until a connect response arrives. OnConnectResponse() stores the
    // version even if the connect failed.
    return m_parentVersion;
}

void CParentConnection::BeginOptimization()
{
    if (!m_isActive) return;
    // Asked for before locking, because the mutex must not be held during calls to the frame
    // application.
    ComPtr<IFdtCommunication> parent = m_interfaceAccess->GetCommunication();
    const std::scoped_lock lock(m_mutex);
    // After the swap, the local pointer holds the previous reference, if there was one. It was
    // declared before the lock, so it is released after the mutex is unlocked.
    std::swap(m_parentDuringOptimization, parent);
}

void CParentConnection::EndOptimization()
{
    // Declared before the lock on purpose: locals are destroyed in reverse order, so the COM
    // release, which may call into the other DTM, runs without the mutex.
    ComPtr<IFdtCommunication> parent;
    const std::scoped_lock lock(m_mutex);
    std::swap(m_parentDuringOptimization, parent);
}

// Changes the connection state. For the connection to the multiplexer, OnStateChanging() changes the DTM's state first.
// If the DTM rejects the change, OnStateChanging() throws, and the connection state stays the same.
void CParentConnection::ChangeConnectionState(ProviderState state, const Text& reference)
{
    OnStateChanging(state);
    m_state = state;
    // Callers that omit the reference clear it. As a result, it is set only in Connected and
    // Disconnecting, which is what the checks for an open connection rely on.
    m_communicationReference = reference;
}

// Restores the state from before a failed connect or disconnect request.
void CParentConnection::RevertStateAfterFailure(Kind kind)
{
    // The state is tested too, because it may have moved on. For example, if the parent has
    // aborted the connection, a failed disconnect must leave it Aborted instead of reviving it.
    if (kind == Kind::Connect && m_state == ProviderState::Connecting) ChangeConnectionState(ProviderState::Idle);
    if (kind == Kind::Disconnect && m_state == ProviderState::Disconnecting)
        ChangeConnectionState(ProviderState::Connected, m_communicationReference);
}

template <typename Work>
void CParentConnection::RunAndLogErrors(Work work) noexcept
{
    try {
        work();
    } catch (...) {
        // The exception ends here, because the callbacks are noexcept and anything that escaped
        // would terminate the process. The tag shows which DTM the log entry belongs to.
        LogException(m_dtmStatus->GetTag());
    }
}

void CParentConnection::OnConnectResponse(const Text& invokeId, const Text& parentVersion,
                                          const Text& response) noexcept
{
    RunAndLogErrors([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        // Read even before checking the request: if nobody waits any more, the reference is needed
        // to close the connection that the parent has just opened.
        const Text reference = ReadCommunicationReference(response);
        if (!request) return CloseUnusedConnection(reference);
        request->SetResponse(response);
        // Declared outside the locked block below, so the waiting thread wakes up only after the
        // state has changed and the mutex is free.
        const ScopedResponseDelivery delivery(m_responses, std::move(*request));

        // Parsed before locking, so other threads are not held up by XML work.
        const SchemaVersion version = ReadParentVersion(parentVersion);
        bool isOpen = false;
        {
            const std::scoped_lock lock(m_mutex);
            m_parentVersion = version;
            // A reference alone is not enough. If Shutdown() or Abort() ran after the request was
            // taken, the connection must not become open again.
            isOpen = !reference.empty() && m_isActive && m_state == ProviderState::Connecting;
            if (isOpen)
                ChangeConnectionState(ProviderState::Connected, reference);
            else
                RevertStateAfterFailure(Kind::Connect);
        }
        ReportStateChanges();
        // Covers a connection that the parent opened but that is no longer wanted here. Does
        // nothing if the parent returned no reference.
        if (!isOpen) CloseUnusedConnection(reference);
    });
}

void CParentConnection::OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept
{
    RunAndLogErrors([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        if (!request) return;
        request->SetResponse(response);
        const ScopedResponseDelivery delivery(m_responses, std::move(*request));

        const bool hasFailed = IsErrorResponse(response);
        {
            const std::scoped_lock lock(m_mutex);
            // On an error, the connection returns to Connected with its old reference. Otherwise
            // it becomes Idle, but only from Disconnecting, so an Aborted state set in the
            // meantime survives.
            if (hasFailed)
                RevertStateAfterFailure(Kind::Disconnect);
            else if (m_state == ProviderState::Disconnecting)
                ChangeConnectionState(ProviderState::Idle);
        }
        ReportStateChanges();
    });
}

void CParentConnection::OnTransactionResponse(const Text& invokeId, const Text& response) noexcept
{
    RunAndLogErrors([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        if (!request) return;
        request->SetResponse(response);
        // Pushed directly, since there is no connection state to update before the waiting thread
        // continues.
        m_responses.PushResponse(std::move(*request));
    });
}

void CParentConnection::OnAbort(const Text& communicationReference) noexcept
{
    RunAndLogErrors([&] {
        Requests requests;
        {
            const std::scoped_lock lock(m_mutex);
            // An abort for an earlier connection must not end the current one. After Shutdown(),
            // there is nothing left to abort.
            if (!m_isActive || m_communicationReference != communicationReference) return;
            ChangeConnectionState(ProviderState::Aborted);
            requests = TakeAllRequests();
        }
        // Guarded separately, so an exception from the derived class does not prevent the state
        // report or leave threads waiting for their responses.
        RunAndLogErrors([&] { OnConnectionAborted(); });
        ReportStateChanges();
        // Comes last, so threads that wake up already find the connection Aborted and its
        // reference empty.
        AbortRequests(std::move(requests));
    });
}
