// A request that the DTM sends to its parent. Also contains the response as soon as it has arrived.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <utility>

class CCommunicationRequest
{
public:
    enum class Kind : std::int32_t
    {
        Connect,
        Disconnect,
        Transaction,
        Unspecified // Matches responses of any kind.
    };

    CCommunicationRequest() = default;
    CCommunicationRequest(Kind kind, Text reference, bool allowsSeveralResponses);

    void Reset(); // Resets all members except the response and the reference.
    void SetResponse(Text response);
    void SetAborted();
    void SetCommunicationReference(Text reference) { m_reference = std::move(reference); }

    Kind GetRequestKind() const { return m_kind; }
    bool AllowsSeveralResponses() const { return m_allowsSeveralResponses; }
    bool IsAborted() const { return m_isAborted; }
    const Text& GetResponse() const { return m_response; }
    const Text& GetCommunicationReference() const { return m_reference; }

    // Returns true if this object contains the response to the request `waiting`. This is the case if both have the
    // same reference or the same kind. If `waiting` has neither a reference nor a kind, it accepts every response.
    bool Matches(const CCommunicationRequest& waiting) const;

private:
    Text m_response;  // Empty after an abort.
    Text m_reference; // CParentConnection stores the invoke id here.
    bool m_isAborted = false;
    Kind m_kind = Kind::Unspecified;
    bool m_allowsSeveralResponses = false;
};
