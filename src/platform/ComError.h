// Converts error codes of COM methods to exceptions, and exceptions to error codes.
#pragma once

#include "platform/Guid.h"
#include "platform/Result.h"
#include "platform/Text.h"

#include <optional>

// Details about a failed COM call.
struct ErrorInfo
{
    GUID interfaceId{};
    Text source; // The ProgID of the class that reported the error. Empty if the class has none.
    Text description;
};

// Before a COM method returns an error code, it can pass details to SetErrorInfo(). Its caller gets these details from
// TakeErrorInfo().
void SetErrorInfo(std::optional<ErrorInfo> info);
std::optional<ErrorInfo> TakeErrorInfo();

// An exception with a COM error code. Does not derive from std::exception.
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

// Throws ComError with the ErrorInfo of the failed COM call.
void ThrowIfFailed(HRESULT result);

// Call this in the catch (...) block of a COM method.
HRESULT ResultOfCurrentException() noexcept;
