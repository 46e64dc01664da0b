// An exception that records the functions it has passed through. In a catch (...) clause, call one of these:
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

    // Returns the functions that the exception has passed through, one per line. The innermost function is last.
    const Text& GetLocation() const { return m_trace; }

    void AddLocation(const SourceLocation& location);
    [[noreturn]] void Rethrow(const SourceLocation& location) const;

    // Replaces the first "%m", "%d" and "%s" in `pattern` with the error text, detail text and trace.
    Text Format(std::u16string_view pattern) const;

    // Passes the error text to the COM caller. The COM method must return the resulting HRESULT.
    HRESULT ReportComError(const GUID& classId, const GUID& interfaceId) const;

private:
    Text m_trace;
    Text m_detail;
    Text m_errorText; // Used if m_code is NoSpecificCode.
    BaseErrorCode m_code = BaseErrorCode::NoSpecificCode;
    bool m_hasError = false;
};

// Call these functions only in a catch clause. They handle exceptions of any type. `tag` is the DTM's name, or empty.
CBaseException GetCaughtException(const SourceLocation& location);
[[noreturn]] void RethrowException(const SourceLocation& location); // Throws a CBaseException.
void LogException(std::u16string_view tag, std::source_location place = std::source_location::current());

Text FormatComErrorReport(const ComError& error);
