#include "framework/communication/ParentConnection.h"

#include "common/Conversions.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IFdtInterfaceAccess.h"

#include <utility>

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

void CParentConnection::Shutdown()
{
    ProviderState state;
    Text reference;
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) return;
        m_isActive = false;
        state = m_state;
        reference = m_reference;
    }
    AnswerAborted(TakeAllRequests());
    Guard([&] {
        if (!reference.empty()) AbortAtParent(reference);
    });
    Guard([&] {
        if (state != ProviderState::Idle && state != ProviderState::Aborted) ChangeState(ProviderState::Idle);
    });
    m_responses.Enable(false);
    ClearRequests();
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

// `call` asks the parent. The request is listed before, since its answer may come from inside that call, and only while
// somebody would end its wait: when the connection goes, the listed requests are answered.
template <typename Call>
void CParentConnection::Send(const SourceLocation& here, CCommunicationRequest request, Call call)
{
    const Text invokeId = request.GetCommunicationReference();
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
        if (request.GetRequestKind() != Kind::Connect && m_reference.empty())
            throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);
        m_requests.insert_or_assign(ToLower(invokeId), std::move(request));
    }
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = call(Bstr(invokeId).Get(), &isAccepted);
    if (Succeeded(result) && isAccepted == VARIANT_TRUE) return;
    {
        const std::scoped_lock lock(m_mutex);
        m_requests.erase(ToLower(invokeId));
    }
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

    EnterState(here, ProviderState::Connecting);
    try {
        Send(here, {Kind::Connect, Text(invokeId), false}, [&](BSTR id, VARIANT_BOOL* result) {
            return parent->ConnectRequest(callback.Get(), id, Bstr(protocolId).Get(), Bstr(request).Get(), result);
        });
    } catch (...) {
        if (GetConnectionState() != ProviderState::Aborted) ChangeState(ProviderState::Idle);
        throw;
    }
}

void CParentConnection::DisconnectRequest(std::u16string_view invokeId, std::u16string_view request)
{
    constexpr auto here = u"CParentConnection::DisconnectRequest";
    const ComPtr<IFdtCommunication> parent = BeginRequest(here, DTMCondition::DisconnectRequest, Needs::Connection);
    EnterState(here, ProviderState::Disconnecting);
    try {
        Send(here, {Kind::Disconnect, Text(invokeId), false},
             [&](BSTR id, VARIANT_BOOL* result) { return parent->DisconnectRequest(id, Bstr(request).Get(), result); });
    } catch (...) {
        KeepConnection();
        throw;
    }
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
    AnswerAborted(TakeAllRequests());
    parent->Abort(Bstr(request).Get());
    ChangeState(ProviderState::Idle);
    AnswerAborted(TakeAllRequests()); // What came meanwhile.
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

// Its time ran out. An answer that comes later finds no request and is dropped.
void CParentConnection::ForgetRequest(std::u16string_view invokeId)
{
    if (invokeId.empty()) return;
    std::optional<Kind> kind;
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_requests.find(ToLower(invokeId));
        if (found != m_requests.end()) {
            if (found->second.IsKeptPending()) return;
            kind = found->second.GetRequestKind();
            m_requests.erase(found);
        }
    }
    m_responses.DiscardResponses(invokeId);
    if (kind == Kind::Connect && GetConnectionState() == ProviderState::Connecting) ChangeState(ProviderState::Idle);
    if (kind == Kind::Disconnect) KeepConnection();
}

void CParentConnection::ClearRequests()
{
    AnswerAborted(TakeAllRequests());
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

CParentConnection::Requests CParentConnection::TakeAllRequests()
{
    const std::scoped_lock lock(m_mutex);
    return std::exchange(m_requests, {});
}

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

// For a change that a request wants: a refused one leaves everything as it was.
void CParentConnection::EnterState(const SourceLocation& here, ProviderState state)
{
    ProviderState oldState;
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive) throw CBaseException(here, BaseErrorCode::NotInitialized);
        oldState = std::exchange(m_state, state);
    }
    try {
        OnConnectionChanged(state);
    } catch (...) {
        const std::scoped_lock lock(m_mutex);
        if (m_state == state) m_state = oldState;
        throw;
    }
}

bool CParentConnection::ChangeState(ProviderState state, const Text& reference)
{
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive && state == ProviderState::Connected) return false;
        m_state = state;
        m_reference = reference;
    }
    OnConnectionChanged(state);
    return true;
}

// The disconnect failed. Nothing to do if somebody else has closed the connection meanwhile.
void CParentConnection::KeepConnection()
{
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_isActive || m_state != ProviderState::Disconnecting) return;
        m_state = ProviderState::Connected;
    }
    OnConnectionChanged(ProviderState::Connected);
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
        if (!request) { // Nobody waits any more, so nobody would ever close the connection.
            const Text reference = ReadCommunicationReference(response);
            if (!reference.empty() && reference != GetConnectionReference()) AbortAtParent(reference);
            return;
        }
        request->SetResponse(response);
        const Delivery delivery(m_responses, std::move(*request));

        const SchemaVersion version = ReadParentVersion(parentVersion);
        {
            const std::scoped_lock lock(m_mutex);
            m_parentVersion = version;
        }
        const Text reference = ReadCommunicationReference(response);
        if (!reference.empty() && !ChangeState(ProviderState::Connected, reference)) AbortAtParent(reference);
        if (reference.empty() && m_isActive) ChangeState(ProviderState::Idle);
    });
}

void CParentConnection::OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept
{
    Guard([&] {
        std::optional<CCommunicationRequest> request = TakeRequest(invokeId);
        if (!request) return;
        request->SetResponse(response);
        const Delivery delivery(m_responses, std::move(*request));

        if (IsError(response))
            KeepConnection();
        else if (m_isActive)
            ChangeState(ProviderState::Idle);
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
        if (!m_isActive || GetConnectionReference() != communicationReference) return;
        Requests requests;
        {
            const std::scoped_lock lock(m_mutex);
            if (m_reference != communicationReference) return; // Closed by somebody else meanwhile.
            m_state = ProviderState::Aborted;
            m_reference.clear();
            requests.swap(m_requests);
        }
        Guard([&] { OnConnectionChanged(ProviderState::Aborted); });
        Guard([&] { OnConnectionAborted(); });
        AnswerAborted(std::move(requests));
    });
}
