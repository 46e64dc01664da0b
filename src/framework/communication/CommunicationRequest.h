// A request to the parent, and its response after the response has arrived.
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
        None // Unspecified. See Matches().
    };

    CCommunicationRequest() = default;
    CCommunicationRequest(Kind kind, Text reference, bool keepPending);

    void Reset(); // Prepares the object for the next response. Keeps the old response and the reference.
    void SetResponse(Text answer);
    void SetAborted();
    void SetCommunicationReference(Text reference) { m_reference = std::move(reference); }

    Kind GetRequestKind() const { return m_kind; }
    bool IsKeptPending() const { return m_keepPending; } // If true, the parent may send several responses.
    bool IsAborted() const { return m_isAborted; }
    const Text& GetResponse() const { return m_response; }
    const Text& GetCommunicationReference() const { return m_reference; }

    // Returns true if this response belongs to the request `waiting`, that is, if both have the same reference or the
    // same kind. If `waiting` specifies neither, it matches every response.
    bool Matches(const CCommunicationRequest& waiting) const;

private:
    Text m_response;  // Empty after an abort.
    Text m_reference; // CParentConnection stores the invoke id here.
    bool m_isAborted = false;
    Kind m_kind = Kind::None;
    bool m_keepPending = false;
};
