#include "framework/communication/ParentConnection.h"

#include "common/Conversions.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IFdtInterfaceAccess.h"

#include <utility>

// The states of a connection, and who makes each step. All go through Enter, under the lock, and a DTM whose state
// follows makes its own step there, too. Nobody is ever ahead of the other.
//
//     Idle, Aborted     ConnectRequest            -> Connecting
//     Connecting        answer with a reference   -> Connected
//                       any other end of it       -> Idle
//     Connected         DisconnectRequest         -> Disconnecting
//     Disconnecting     answer                    -> Idle
//                       any other end of it       -> Connected
//     each of them      Abort, Shutdown           -> Idle
//                       OnAbort, by the parent    -> Aborted
//
// A reference exists while Connected and Disconnecting. The last two steps also end all requests, so an answer that
// finds its request belongs to the connection of today. "Any other end" is a refusal, an error, or a time that ran out.

namespace {

constexpr std::chrono::hours c_withoutLimit{24 * 365};

// What cannot be read counts as 0.0.0.0, the version of a parent that tells none.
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
    return {part(u"major"), part(u"minor"), part(u"release"), part(u"build")};
} catch (...) {
    ReportException({});
    return {};
}

// Of a connect answer. Empty if the parent did not connect.
Text ReadCommunicationReference(std::u16string_view response)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(response, false);
    Text reference = CXMLUtilities::GetNodeValue(document, u"//@communicationReference");
    if (reference.empty()) reference = CXMLUtilities::GetNodeValue(document, u"//@fftypes:communicationReference");
    return reference == u"00000000-0000-0000-0000-000000000000" ? Text() : reference;
} catch (...) {
    ReportException({});
    return {};
}

bool IsError(std::u16string_view response)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(response, false);
    return !CXMLUtilities::GetNodeValue(document, u"//@communicationError").empty();
} catch (...) {
    ReportException({});
    return true;
}

// Hands an answer to its waiter when all else is done, and also if that has failed.
class Delivery
{
public:
    Delivery(CResponseQueue& queue, CCommunicationRequest answer) : m_queue(queue), m_answer(std::move(answer)) {}
    Delivery(const Delivery&) = delete;
    Delivery& operator=(const Delivery&) = delete;
    ~Delivery() { m_queue.PushResponse(std::move(m_answer)); }

private:
    CResponseQueue& m_queue;
    CCommunicationRequest m_answer;
};

} // namespace

void CParentConnection::Initialize(IDTMStatus& status, const IFdtInterfaceAccess& access)
try {
    if (m_isActive) return;
    if (m_access != &access) { // Written once: an answer that comes late reads them.
        m_status = &status;
        m_access = &access;
    }
    m_events.Start(*this);
    m_responses.Enable(true);
    const std::scoped_lock lock(m_mutex);
    m_isActive = true;
} catch (...) {
    RethrowException(u"CParentConnection::Initialize");
}

// Nothing is left to do once the frame has taken the communication back.
void CParentConnection::AbortAtParent(const Text& reference) const
{
    const Bstr abort(u"<?xml version='1.0' ?><FDT>\t<Abort communicationReference='" + EscapeXml(reference) +
                     u"' /></FDT>");
    if (const ComPtr<IFdtCommunication> parent = m_access->GetCommunication()) parent->Abort(abort.Get());
}

// It opened too late: nobody waits for it any more, so nobody would ever close it.
void CParentConnection::CloseUnwanted(const Text& reference) const
{
    if (!reference.empty() && reference != GetConnectionReference()) AbortAtParent(reference);
}

void CParentConnection::Shutdown()
{
    Text reference;
    Requests requests;
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) return;
        m_isActive = false;
        reference = m_reference;
        requests = TakeAllRequests();
    }
    AnswerAborted(std::move(requests));
    Guard([&] {
        if (!reference.empty()) AbortAtParent(reference);
    });
    Guard([&] {
        const std::scoped_lock lock(m_mutex);
        if (m_state != ProviderState::Aborted) Enter(ProviderState::Idle);
    });
    TellChanges();
    m_responses.Enable(false);
    m_responses.Clear();
    EndOptimization();
}

ComPtr<IFdtCommunication> CParentConnection::BeginRequest(const SourceLocation& here, DTMCondition condition,
                                                          Needs needs) const
{
    if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
    VerifyCondition(condition);

    const bool isOpen = !GetConnectionReference().empty();
    if (needs == Needs::NoConnection && isOpen) throw CBaseException(here, c_alreadyConnected);
    if (needs == Needs::Connection && !isOpen) throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);

    ComPtr<IFdtCommunication> parent = m_access->GetCommunication();
    if (!parent) throw CBaseException(here, BaseErrorCode::InvalidCommunicationPointer);
    return parent;
}

// Makes the step that a request begins with. One that the DTM refuses leaves everything as it was.
void CParentConnection::BeginStep(const SourceLocation& here, ProviderState state)
{
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
        const bool isOpen = !m_reference.empty();
        if (state == ProviderState::Connecting && isOpen) throw CBaseException(here, c_alreadyConnected);
        if (state == ProviderState::Disconnecting && !isOpen)
            throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);
        Enter(state, m_reference);
    }
    TellChanges();
}

// `call` asks the parent. The request is listed before, since its answer may come from inside that call, and only while
// somebody would end its wait: when the connection goes, the listed requests are answered.
template <typename Call>
void CParentConnection::Send(const SourceLocation& here, CCommunicationRequest request, Call call)
{
    const Text invokeId = request.GetCommunicationReference();
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
        const bool isWanted =
            request.GetRequestKind() == Kind::Connect ? m_state == ProviderState::Connecting : !m_reference.empty();
        if (!isWanted) throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);
        m_requests.insert_or_assign(ToLower(invokeId), std::move(request));
    }
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = call(Bstr(invokeId).Get(), &isAccepted);
    if (Succeeded(result) && isAccepted == VARIANT_TRUE) return;
    DropRequest(invokeId);
    if (Failed(result)) throw CBaseException(here, BaseErrorCode::ComFailure, CConversions::long_to_string(result));
    throw CBaseException(here, BaseErrorCode::RequestDenied);
}

void CParentConnection::ConnectRequest(std::u16string_view invokeId, std::u16string_view protocolId,
                                       std::u16string_view request)
{
    constexpr auto here = u"CParentConnection::ConnectRequest";
    const ComPtr<IFdtCommunication> parent = BeginRequest(here, DTMCondition::ConnectRequest, Needs::NoConnection);
    const ComPtr<IFdtCommunicationEvents> callback = m_events.GetCallback();
    if (!callback) throw CBaseException(here, BaseErrorCode::InvalidCommunicationPointer);

    BeginStep(here, ProviderState::Connecting);
    Send(here, {Kind::Connect, Text(invokeId), false}, [&](BSTR id, VARIANT_BOOL* result) {
        return parent->ConnectRequest(callback.Get(), id, Bstr(protocolId).Get(), Bstr(request).Get(), result);
    });
}

void CParentConnection::DisconnectRequest(std::u16string_view invokeId, std::u16string_view request)
{
    constexpr auto here = u"CParentConnection::DisconnectRequest";
    const ComPtr<IFdtCommunication> parent = BeginRequest(here, DTMCondition::DisconnectRequest, Needs::Connection);
    BeginStep(here, ProviderState::Disconnecting);
    Send(here, {Kind::Disconnect, Text(invokeId), false},
         [&](BSTR id, VARIANT_BOOL* result) { return parent->DisconnectRequest(id, Bstr(request).Get(), result); });
}

void CParentConnection::TransactionRequest(std::u16string_view invokeId, std::u16string_view request, bool keepPending)
{
    constexpr auto here = u"CParentConnection::TransactionRequest";
    const ComPtr<IFdtCommunication> parent = BeginRequest(here, DTMCondition::TransactionRequest, Needs::Connection);
    Send(here, {Kind::Transaction, Text(invokeId), keepPending},
         [&](BSTR id, VARIANT_BOOL* result) { return parent->TransactionRequest(id, Bstr(request).Get(), result); });
}

void CParentConnection::Abort(std::u16string_view request)
{
    const ComPtr<IFdtCommunication> parent =
        BeginRequest(u"CParentConnection::Abort", DTMCondition::Abort, Needs::Nothing);
    Requests requests;
    {
        const std::scoped_lock lock(m_mutex);
        if (m_isActive) Enter(ProviderState::Idle);
        requests = TakeAllRequests();
    }
    AnswerAborted(std::move(requests));
    parent->Abort(Bstr(request).Get());
    TellChanges();
}

Text CParentConnection::GetSupportedProtocols()
{
    constexpr auto here = u"CParentConnection::GetSupportedProtocols";
    const ComPtr<IFdtCommunication> parent = BeginRequest(here, DTMCondition::GetSupportedProtocols, Needs::Nothing);
    Bstr protocols;
    const HRESULT result = parent->GetSupportedProtocols(protocols.Out());
    if (Failed(result)) throw CBaseException(here, BaseErrorCode::ComFailure, CConversions::long_to_string(result));
    return Text(protocols.View());
}

void CParentConnection::RefuseSequence(const SourceLocation& here, DTMCondition condition) const
{
    if (m_isActive) VerifyCondition(condition);
    throw CBaseException(here, BaseErrorCode::NotSupported);
}

void CParentConnection::SequenceBegin()
{
    RefuseSequence(u"CParentConnection::SequenceBegin", DTMCondition::SequenceBegin);
}

void CParentConnection::SequenceStart()
{
    RefuseSequence(u"CParentConnection::SequenceStart", DTMCondition::SequenceStart);
}

void CParentConnection::SequenceEnd() { RefuseSequence(u"CParentConnection::SequenceEnd", DTMCondition::SequenceEnd); }

CResponseQueue::Result CParentConnection::WaitForResponse(std::u16string_view invokeId, CCommunicationRequest& answer,
                                                          std::optional<std::chrono::milliseconds> longest)
{
    answer.Reset();
    answer.SetCommunicationReference(Text(invokeId));
    const CResponseQueue::Result result = m_responses.WaitForResponse(answer, longest.value_or(c_withoutLimit));
    if (result == CResponseQueue::Result::TimedOut) ForgetRequest(invokeId);
    return result;
}

// Its time ran out.
void CParentConnection::ForgetRequest(std::u16string_view invokeId)
{
    if (invokeId.empty()) return;
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_requests.find(ToLower(invokeId));
        if (found != m_requests.end() && found->second.IsKeptPending()) return;
    }
    DropRequest(invokeId);
    m_responses.DiscardResponses(invokeId);
}

// An answer that comes later finds no request and is dropped.
void CParentConnection::DropRequest(std::u16string_view invokeId)
{
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_requests.find(ToLower(invokeId));
        if (found == m_requests.end()) return; // Whoever took it has also cared for the state.
        const Kind kind = found->second.GetRequestKind();
        m_requests.erase(found);
        GoBack(kind);
    }
    TellChanges();
}

void CParentConnection::ClearRequests()
{
    Requests requests;
    {
        const std::scoped_lock lock(m_mutex);
        requests = TakeAllRequests();
        for (const auto& [id, request] : requests)
            GoBack(request.GetRequestKind());
    }
    TellChanges();
    AnswerAborted(std::move(requests));
    m_responses.Clear();
}

std::optional<CCommunicationRequest> CParentConnection::TakeRequest(std::u16string_view invokeId)
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_requests.find(ToLower(invokeId));
    if (found == m_requests.end()) return std::nullopt;
    CCommunicationRequest request = found->second;
    if (!request.IsKeptPending()) m_requests.erase(found);
    return request;
}

CParentConnection::Requests CParentConnection::TakeAllRequests() { return std::exchange(m_requests, {}); }

void CParentConnection::AnswerAborted(Requests requests)
{
    for (auto& [id, request] : requests) {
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
    return m_reference;
}

SchemaVersion CParentConnection::GetParentVersion() const
{
    const std::scoped_lock lock(m_mutex);
    return m_parentVersion;
}

void CParentConnection::BeginOptimization()
{
    if (!m_isActive) return;
    ComPtr<IFdtCommunication> parent = m_access->GetCommunication();
    const std::scoped_lock lock(m_mutex);
    std::swap(m_heldParent, parent);
}

void CParentConnection::EndOptimization()
{
    ComPtr<IFdtCommunication> parent;
    const std::scoped_lock lock(m_mutex);
    std::swap(m_heldParent, parent);
}

// The only place where the state changes. A step that the DTM refuses changes nothing.
void CParentConnection::Enter(ProviderState state, const Text& reference)
{
    OnConnectionChanging(state);
    m_state = state;
    m_reference = reference;
}

// After a request that ended without what it wanted. Nothing to do if the connection has gone another way meanwhile.
void CParentConnection::GoBack(Kind kind)
{
    if (kind == Kind::Connect && m_state == ProviderState::Connecting) Enter(ProviderState::Idle);
    if (kind == Kind::Disconnect && m_state == ProviderState::Disconnecting)
        Enter(ProviderState::Connected, m_reference);
}

template <typename Work>
void CParentConnection::Guard(Work work) noexcept
{
    try {
        work();
    } catch (...) {
        ReportException(m_status->GetTag());
    }
}

void CParentConnection::OnConnectResponse(const Text& invokeId, const Text& parentVersion,
                                          const Text& response) noexcept
{
    Guard([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        const Text reference = ReadCommunicationReference(response);
        if (!request) return CloseUnwanted(reference);
        request->SetResponse(response);
        const Delivery delivery(m_responses, std::move(*request));

        const SchemaVersion version = ReadParentVersion(parentVersion);
        bool isOpen = false;
        {
            const std::scoped_lock lock(m_mutex);
            m_parentVersion = version;
            isOpen = !reference.empty() && m_isActive && m_state == ProviderState::Connecting;
            if (isOpen)
                Enter(ProviderState::Connected, reference);
            else
                GoBack(Kind::Connect);
        }
        TellChanges();
        if (!isOpen) CloseUnwanted(reference);
    });
}

void CParentConnection::OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept
{
    Guard([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        if (!request) return;
        request->SetResponse(response);
        const Delivery delivery(m_responses, std::move(*request));

        const bool hasFailed = IsError(response);
        {
            const std::scoped_lock lock(m_mutex);
            if (hasFailed)
                GoBack(Kind::Disconnect);
            else if (m_state == ProviderState::Disconnecting)
                Enter(ProviderState::Idle);
        }
        TellChanges();
    });
}

void CParentConnection::OnTransactionResponse(const Text& invokeId, const Text& response) noexcept
{
    Guard([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        if (!request) return;
        request->SetResponse(response);
        m_responses.PushResponse(std::move(*request));
    });
}

void CParentConnection::OnAbort(const Text& communicationReference) noexcept
{
    Guard([&] {
        Requests requests;
        {
            const std::scoped_lock lock(m_mutex);
            if (!m_isActive || m_reference != communicationReference) return;
            Enter(ProviderState::Aborted);
            requests = TakeAllRequests();
        }
        Guard([&] { OnConnectionAborted(); });
        TellChanges();
        AnswerAborted(std::move(requests));
    });
}
