// A request to a communication partner and, later, its answer.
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
        None // Of a request that waits: any.
    };

    CCommunicationRequest() = default;
    CCommunicationRequest(Kind kind, Text reference, bool keepPending);

    void Reset(); // Ready for the next answer; the texts stay.
    void SetResponse(Text answer);
    void SetAborted();
    void SetCommunicationReference(Text reference) { m_reference = std::move(reference); }

    Kind GetRequestKind() const { return m_kind; }
    bool IsKeptPending() const { return m_keepPending; } // It may be answered more than once.
    bool IsAborted() const { return m_isAborted; }
    const Text& GetResponse() const { return m_response; }
    const Text& GetCommunicationReference() const { return m_reference; }

    // Whether this answer is for the request that waits: any answer, one of its reference, or one of its kind.
    bool Matches(const CCommunicationRequest& waiting) const;

private:
    Text m_response; // Empty after an abort.
    Text m_reference;
    bool m_isAborted = false;
    Kind m_kind = Kind::None;
    bool m_keepPending = false;
};
