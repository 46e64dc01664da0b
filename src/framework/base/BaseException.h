// A failure on its way: what went wrong, and every place that it passed. It is thrown by value. Who catches anything
// catches everything, with a bare `catch (...)` and one of the three functions below:
//
//     catch (...) {
//         RethrowException(u"CLamp::TurnOn");        // lets it pass, with this place in its trace
//         error = CaughtException(u"CLamp::TurnOn"); // keeps it for later
//         ReportException(tag);                      // writes it to the log, and all goes on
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
    CBaseException() = default; // No error yet.
    CBaseException(const SourceLocation& location, BaseErrorCode code, std::u16string_view detail = {});
    CBaseException(const SourceLocation& location, std::u16string_view errorText, std::u16string_view detail = {});

    // From other kinds of exceptions. An inner one keeps its code, texts and trace.
    CBaseException(const SourceLocation& location, const CBaseException& inner);
    CBaseException(const SourceLocation& location, const ComError& error);
    CBaseException(const SourceLocation& location, const std::exception& error);
    CBaseException(const SourceLocation& location, const IBaseExceptionAdapter& error);

    bool HasError() const { return m_hasError; }
    BaseErrorCode GetErrorCode() const { return m_code; }
    Text GetErrorText() const; // In the user's language.
    Text GetErrorKey() const;  // The name of that text in the language file.
    const Text& GetDetailText() const { return m_detail; }
    const Text& GetLocation() const { return m_trace; } // A place a line, the latest first.

    void AddLocation(const SourceLocation& location);
    [[noreturn]] void Rethrow(const SourceLocation& location) const;

    // Fills one "%m", "%d" and "%s" of the pattern with error text, detail and trace.
    Text Format(std::u16string_view pattern) const;

    // Leaves the error on this thread for a COM caller and answers the HRESULT to return.
    HRESULT ReportComError(const GUID& classId, const GUID& interfaceId) const;

private:
    Text m_trace;
    Text m_detail;
    Text m_errorText; // If there is no code.
    BaseErrorCode m_code = BaseErrorCode::None;
    bool m_hasError = false;
};

// For catch clauses: what was caught, whatever it is, as a CBaseException.
CBaseException CaughtException(const SourceLocation& location);
[[noreturn]] void RethrowException(const SourceLocation& location);

// Writes what was caught to the log, for the DTM with this tag.
void ReportException(std::u16string_view tag, std::source_location place = std::source_location::current());

// All that a COM error says about itself, in four lines.
Text FormatComErrorReport(const ComError& error);
