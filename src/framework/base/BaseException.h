// An exception that records the functions through which it has passed. To handle any exception, use one of these
// functions:
//
//     catch (...) {
//         RethrowException(u"CLamp::TurnOn");           // adds this function to the trace
//         error = GetCaughtException(u"CLamp::TurnOn"); // keeps the exception for later
//         LogException(tag);                            // logs the exception and continues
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

    // Makes the error text available to the caller of a COM method. Returns the HRESULT that the method must return.
    HRESULT ReportComError(const GUID& classId, const GUID& interfaceId) const;

private:
    Text m_trace;
    Text m_detail;
    Text m_errorText; // Used if m_code is NoSpecificCode.
    BaseErrorCode m_code = BaseErrorCode::NoSpecificCode;
    bool m_hasError = false;
};

// Returns the current exception as a CBaseException, with `location` added to its trace. Must be called in a catch
// clause.
CBaseException GetCaughtException(const SourceLocation& location);

// Adds `location` to the trace of the current exception and rethrows it as a CBaseException. Call this only from a
// catch clause.
[[noreturn]] void RethrowException(const SourceLocation& location);

// Logs the current exception, so it must be called in a catch clause. `tag` is the name of the DTM, or empty.
void LogException(std::u16string_view tag, std::source_location place = std::source_location::current());

// Returns the description, the message and the source of a COM error on separate lines.
Text FormatComErrorReport(const ComError& error);
