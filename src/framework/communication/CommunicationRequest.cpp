#include "framework/communication/CommunicationRequest.h"

CCommunicationRequest::CCommunicationRequest(Kind kind, Text reference, bool allowsSeveralResponses)
    : m_reference(std::move(reference)),
      m_kind(kind),
      m_allowsSeveralResponses(allowsSeveralResponses)
{
}

void CCommunicationRequest::Reset()
{
    m_isAborted = false;
    m_allowsSeveralResponses = false;
    m_kind = Kind::Unspecified;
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
    if (waitingRequest.m_reference.empty() && waitingRequest.m_kind == Kind::Unspecified) return true;
    if (!waitingRequest.m_reference.empty() && waitingRequest.m_reference == m_reference) return true;
    return waitingRequest.m_kind != Kind::Unspecified && waitingRequest.m_kind == m_kind;
}
