// A failed call as an exception, and what the callee said about it.
#pragma once

#include "platform/Guid.h"
#include "platform/Result.h"
#include "platform/Text.h"

#include <optional>

// What a failing method leaves on its thread for the caller to read.
struct ErrorInfo
{
    GUID interfaceId{};
    Text source; // The ProgID of the class, if it has one.
    Text description;
};

void SetErrorInfo(std::optional<ErrorInfo> info);
std::optional<ErrorInfo> TakeErrorInfo(); // Reads and clears that of the calling thread.

// Deliberately no std::exception: who catches both wants to tell them apart, in any order.
class ComError
{
public:
    explicit ComError(HRESULT result, ErrorInfo info = {});

    HRESULT Result() const { return m_result; }
    Text Message() const; // What the code means, in a few words.
    const Text& Description() const { return m_info.description; }
    const Text& Source() const { return m_info.source; }
    const ErrorInfo& Info() const { return m_info; }

private:
    HRESULT m_result;
    ErrorInfo m_info;
};

// Throws ComError if `result` is a failure, with what the callee has left on this thread about it.
void Check(HRESULT result);

// The answer of a method that a failure must not leave as an exception. To be called inside a catch clause: a ComError
// gives its own code and leaves its error information to the caller; anything else gives E_FAIL.
HRESULT ResultOfCurrentException() noexcept;
