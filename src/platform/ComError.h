// A COM method that fails returns an error code and sometimes an ErrorInfo with details. ComError is an exception that
// carries both.
#pragma once

#include "platform/Guid.h"
#include "platform/Result.h"
#include "platform/Text.h"

#include <optional>

// Details about why a COM method failed. The method passes them to SetErrorInfo() before it returns, and the caller
// gets them from TakeErrorInfo().
struct ErrorInfo
{
    GUID interfaceId{};
    Text source; // The ProgID of the class that reported the error. Empty if the class has none.
    Text description;
};

void SetErrorInfo(std::optional<ErrorInfo> info);
std::optional<ErrorInfo> TakeErrorInfo(); // Returns and clears the ErrorInfo of the current thread.

// An exception with a COM error code. It does not derive from std::exception, so `catch (const std::exception&)` does
// not catch it.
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

// Throws ComError if `result` is an error code. The exception includes the details that the failed method left in the
// thread's ErrorInfo.
void ThrowIfFailed(HRESULT result);

// Call this in the catch (...) block of a COM method to turn the exception into an HRESULT. A ComError keeps its code
// and ErrorInfo; anything else becomes E_FAIL.
HRESULT ResultOfCurrentException() noexcept;
