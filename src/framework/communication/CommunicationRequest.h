// A request to the parent DTM, and its response once it has arrived.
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
        Any // Matches() ignores the kind.
    };

    CCommunicationRequest() = default;
    CCommunicationRequest(Kind kind, Text invokeId, bool allowsSeveralResponses);

    void Reset(); // Resets everything except the response and the invoke id.
    void SetResponse(Text response);
    void SetAborted();
    void SetCommunicationReference(Text invokeId) { m_invokeId = std::move(invokeId); }

    Kind GetRequestKind() const { return m_kind; }
    bool AllowsSeveralResponses() const { return m_allowsSeveralResponses; }
    bool IsAborted() const { return m_isAborted; }
    const Text& GetResponse() const { return m_response; }
    const Text& GetCommunicationReference() const { return m_invokeId; }

    // Returns true if this object can be the response to `waitingRequest`, which means that both have the same invoke
    // id or the same kind, such as Connect. A default-constructed `waitingRequest` matches every response.
    bool Matches(const CCommunicationRequest& waitingRequest) const;

private:
    Text m_response;
    Text m_invokeId; // GetCommunicationReference() returns this invoke id, not a communication reference.
    bool m_isAborted = false;
    Kind m_kind = Kind::Any;
    bool m_allowsSeveralResponses = false;
};
