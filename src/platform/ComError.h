// When a COM method fails, it returns an error code and may provide an ErrorInfo with details. The exception ComError
// holds both.
#pragma once

#include "platform/Guid.h"
#include "platform/Result.h"
#include "platform/Text.h"

#include <optional>

// Details about the failure of a COM method. The method stores them with SetErrorInfo(), and its caller reads them with
// TakeErrorInfo().
struct ErrorInfo
{
    GUID interfaceId{};
    Text source; // The ProgID of the class that reports the error, if it has one.
    Text description;
};

void SetErrorInfo(std::optional<ErrorInfo> info);
std::optional<ErrorInfo> TakeErrorInfo(); // Returns and clears the ErrorInfo of the current thread.

// An exception with a COM error code. It does not derive from std::exception: catch ComError explicitly.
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

// Throws ComError if `result` is an error code. The exception contains the ErrorInfo of the current thread.
void ThrowIfFailed(HRESULT result);

// Call this in the catch (...) block of a COM method to turn the exception into an HRESULT. A ComError keeps its code
// and ErrorInfo; anything else becomes E_FAIL.
HRESULT ResultOfCurrentException() noexcept;
