// Errors of COM calls: the exception ComError, and the additional information that a failed method provides.
#pragma once

#include "platform/Guid.h"
#include "platform/Result.h"
#include "platform/Text.h"

#include <optional>

// Describes an error. A COM method that fails stores an ErrorInfo for its thread, where the caller can read it.
struct ErrorInfo
{
    GUID interfaceId{};
    Text source; // The ProgID of the class, if it has one.
    Text description;
};

void SetErrorInfo(std::optional<ErrorInfo> info);
std::optional<ErrorInfo> TakeErrorInfo(); // Returns the ErrorInfo of the calling thread and clears it.

// Not derived from std::exception, so that code can catch both types in any order.
class ComError
{
public:
    explicit ComError(HRESULT result, ErrorInfo info = {});

    HRESULT Result() const { return m_result; }
    Text Message() const; // A short description of the error code.
    const Text& Description() const { return m_info.description; }
    const Text& Source() const { return m_info.source; }
    const ErrorInfo& Info() const { return m_info; }

private:
    HRESULT m_result;
    ErrorInfo m_info;
};

// Throws ComError if `result` is an error code. The exception contains the ErrorInfo of the calling thread.
void Check(HRESULT result);

// Converts the current exception into the result of a COM method, because exceptions must not leave a COM method. Must
// be called in a catch clause. For a ComError, returns the error code and stores the ErrorInfo for the caller. For any
// other exception, returns E_FAIL.
HRESULT ResultOfCurrentException() noexcept;
