// An exception that describes an error and records the functions through which it has passed. Throw it by value. To
// handle exceptions of any type, use `catch (...)` and call one of these functions:
//
//     catch (...) {
//         RethrowException(u"CLamp::TurnOn");           // rethrows the exception and adds this function to its trace
//         error = GetCaughtException(u"CLamp::TurnOn"); // returns the exception, to handle it later
//         LogException(tag);                            // writes the exception to the log and continues
//     }
#pragma once

#include "framework/base/BaseErrorCode.h"
#include "framework/base/SourceLocation.h"
#include "platform/ComError.h"

#include <exception>

class IBaseExceptionAdapter;

class CBaseException
{
public:
    CBaseException() = default; // No error. HasError() returns false.
    CBaseException(const SourceLocation& location, BaseErrorCode code, std::u16string_view detail = {});
    CBaseException(const SourceLocation& location, std::u16string_view errorText, std::u16string_view detail = {});

    // Copies `inner` and adds `location` to the trace.
    CBaseException(const SourceLocation& location, const CBaseException& inner);

    // These constructors convert other exceptions to a CBaseException.
    CBaseException(const SourceLocation& location, const ComError& error);
    CBaseException(const SourceLocation& location, const std::exception& error);
    CBaseException(const SourceLocation& location, const IBaseExceptionAdapter& error);

    bool HasError() const { return m_hasError; }
    BaseErrorCode GetErrorCode() const { return m_code; }
    Text GetErrorText() const; // In the user's language.
    Text GetErrorKey() const;  // The key of the error text in the language file.
    const Text& GetDetailText() const { return m_detail; }

    // Returns the functions through which the exception has passed, one per line, with the most recent one first.
    const Text& GetLocation() const { return m_trace; }

    void AddLocation(const SourceLocation& location);
    [[noreturn]] void Rethrow(const SourceLocation& location) const;

    // Returns `pattern` with the first "%m" replaced by the error text, the first "%d" by the detail text, and the
    // first "%s" by the trace.
    Text Format(std::u16string_view pattern) const;

    // Reports the error to the caller of a COM method. Stores the error text as the thread's COM error information, and
    // returns the HRESULT that the COM method must return.
    HRESULT ReportComError(const GUID& classId, const GUID& interfaceId) const;

private:
    Text m_trace;
    Text m_detail;
    Text m_errorText; // Used if m_code is None.
    BaseErrorCode m_code = BaseErrorCode::NoSpecificCode;
    bool m_hasError = false;
};

// Converts the current exception, whatever its type, to a CBaseException, and adds `location` to its trace. Call this
// function only in a catch clause.
CBaseException GetCaughtException(const SourceLocation& location);

// Throws the exception that GetCaughtException() returns. Call this function only in a catch clause.
[[noreturn]] void RethrowException(const SourceLocation& location);

// Writes the current exception to the log. `tag` is the name of the DTM in which the error occurred, or empty. Call
// this function only in a catch clause.
void LogException(std::u16string_view tag, std::source_location place = std::source_location::current());

// Returns the description, the message and the source of a COM error on separate lines.
Text FormatComErrorReport(const ComError& error);
