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

bool CCommunicationRequest::Matches(const CCommunicationRequest& waiting) const
{
    if (waiting.m_reference.empty() && waiting.m_kind == Kind::Unspecified) return true;
    if (!waiting.m_reference.empty() && waiting.m_reference == m_reference) return true;
    return waiting.m_kind != Kind::Unspecified && waiting.m_kind == m_kind;
}
