#include "framework/communication/CommunicationRequest.h"

CCommunicationRequest::CCommunicationRequest(Kind kind, Text invokeId, bool allowsSeveralResponses)
    : m_invokeId(std::move(invokeId)),
      m_kind(kind),
      m_allowsSeveralResponses(allowsSeveralResponses)
{
}

void CCommunicationRequest::Reset()
{
    m_isAborted = false;
    m_allowsSeveralResponses = false;
    m_kind = Kind::Any;
}

void CCommunicationRequest::SetResponse(Text response)
{
    m_response = std::move(response);
    m_isAborted = false;
}

void CCommunicationRequest::SetAborted()
{
    m_response.clear();
    m_isAborted = true;
}

bool CCommunicationRequest::Matches(const CCommunicationRequest& waitingRequest) const
{
    if (waitingRequest.m_invokeId.empty() && waitingRequest.m_kind == Kind::Any) return true;
    if (!waitingRequest.m_invokeId.empty() && waitingRequest.m_invokeId == m_invokeId) return true;
    return waitingRequest.m_kind != Kind::Any && waitingRequest.m_kind == m_kind;
}
