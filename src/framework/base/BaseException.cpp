/*
 * Brings the exception types used in the DTM into one form, CBaseException, which carries a code
 * or a text, a detail and a trace of locations. GetCaughtException() and LogException() find out
 * the type by rethrowing the current exception, so they must be called while one is being handled;
 * otherwise the program terminates.
 */
#include "framework/base/BaseException.h"

#include "common/StringUtilities.h"
#include "framework/base/IBaseExceptionAdapter.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "platform/ClassRegistry.h"
#include "platform/Numbers.h"

// No text is stored here. GetErrorText() looks it up when asked, so it follows the language in use
// at that time.
CBaseException::CBaseException(const SourceLocation& location, BaseErrorCode code, std::u16string_view detail)
    : m_trace(location.ToText()),
      m_detail(detail),
      m_code(code),
      m_hasError(true)
{
}

CBaseException::CBaseException(const SourceLocation& location, std::u16string_view errorText,
                               std::u16string_view detail)
    : m_trace(location.ToText()),
      m_detail(detail),
      m_errorText(errorText),
      m_hasError(true)
{
}

// Keeps the code, the texts and the trace of `inner`, and puts the new location in front.
CBaseException::CBaseException(const SourceLocation& location, const CBaseException& inner) : CBaseException(inner)
{
    AddLocation(location);
    m_hasError = true;
}

CBaseException::CBaseException(const SourceLocation& location, const ComError& error)
    : CBaseException(location, BaseErrorCode::ComFailure, FormatComErrorReport(error))
{
}

CBaseException::CBaseException(const SourceLocation& location, const std::exception& error)
    : CBaseException(location, BaseErrorCode::StandardException, FromUtf8(error.what()))
{
}

// The number is taken over unchecked. If it is not a known code and has no translation,
// GetErrorText() returns "_not_found_".
CBaseException::CBaseException(const SourceLocation& location, const IBaseExceptionAdapter& error)
    : CBaseException(location, BaseErrorCode{error.GetErrorCode()}, error.GetDetailText())
{
    m_trace += u'\n';
}

Text CBaseException::GetErrorText() const
{
    if (m_code == BaseErrorCode::NoSpecificCode) return m_errorText;
    // A translation wins over the built-in English text.
    return GetLanguageSupport().FindText(GetErrorKey()).value_or(Text(GetDefaultErrorText(m_code)));
}

Text CBaseException::GetErrorKey() const { return CLanguageSupport::GetErrorKey(m_code); }

// The newest location comes first: an exception thrown at A and passed on at B has the trace "B",
// then "A" on the next line.
void CBaseException::AddLocation(const SourceLocation& location) { m_trace = location.ToText() + u'\n' + m_trace; }

void CBaseException::Rethrow(const SourceLocation& location) const { throw CBaseException(location, *this); }

Text CBaseException::Format(std::u16string_view pattern) const
{
    // The order matters. The error text goes in first, so a %d or %s inside it is filled by the
    // later steps.
    Text text = CStringUtilities::Replace(pattern, u"%m", GetErrorText());
    text = CStringUtilities::Replace(text, u"%d", m_detail);
    return CStringUtilities::Replace(text, u"%s", m_trace);
}

HRESULT CBaseException::ReportComError(const GUID& classId, const GUID& interfaceId) const
{
    SetErrorInfo(ErrorInfo{interfaceId, ClassRegistry::GetVersionedProgId(classId), GetErrorText()});
    // The code fills the low 16 bits. RejectedByStateMachine is 525, or 0x20D, and becomes
    // 0x8004020D.
    return MakeResult(0x80040000 | static_cast<std::uint32_t>(m_code));
}

CBaseException GetCaughtException(const SourceLocation& location)
{
    try {
        throw;
    } catch (const CBaseException& error) {
        return {location, error};
    } catch (const ComError& error) {
        return {location, error};
    } catch (const Text& text) {
        // A thrown Text becomes the error text itself, without a lookup by code.
        return {location, text};
    } catch (const std::exception& error) {
        return {location, error};
    } catch (const IBaseExceptionAdapter& error) {
        return {location, error};
    } catch (...) {
        return {location, BaseErrorCode::Unknown};
    }
}

// Whatever was caught leaves here as a CBaseException, so callers further up can rely on that
// type.
void RethrowException(const SourceLocation& location) { throw GetCaughtException(location); }

void LogException(std::u16string_view tag, std::source_location place)
{
    const auto log = [&](const SourceLocation& location, std::u16string_view message, std::u16string_view detail) {
        GetLogger().Log(LogLevel::Error, tag, location, message, detail);
    };
    // Used for exceptions that do not carry a location of their own. The log then names the place
    // passed in, not the origin of the exception.
    const SourceLocation here(u"", place);
    try {
        throw;
    } catch (const CBaseException& error) {
        log(error.GetLocation(), error.GetErrorText(), error.GetDetailText());
    } catch (const ComError& error) {
        log(here, u"COM exception", FormatComErrorReport(error));
    } catch (const Text& text) {
        log(here, text, {});
    } catch (const std::exception& error) {
        log(here, u"C++ Exception", FromUtf8(error.what()));
    } catch (const IBaseExceptionAdapter& error) {
        log(error.GetLocation(), u"IBaseExceptionAdapter Exception, ErrorCode=" + NumberToText(error.GetErrorCode()),
            error.GetDetailText());
    } catch (...) {
        log(here, u"Unhandled Exception", {});
    }
}

Text FormatComErrorReport(const ComError& error)
{
    return u"Report:\nDescription: " + error.Description() + u"\nError Message: " + error.Message() + u"\nSource: " +
           error.Source() + u"\n";
}
