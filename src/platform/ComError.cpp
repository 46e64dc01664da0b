#include "platform/ComError.h"

#include <utility>

namespace {

thread_local std::optional<ErrorInfo> t_errorInfo;

struct CodeMeaning
{
    HRESULT code;
    const char16_t* text;
};

constexpr CodeMeaning c_meanings[] = {
    {S_OK, u"Success"},
    {S_FALSE, u"Success, with nothing done"},
    {E_NOTIMPL, u"Not implemented"},
    {E_NOINTERFACE, u"The object does not have this interface"},
    {E_POINTER, u"Invalid pointer"},
    {E_FAIL, u"Unspecified error"},
    {E_OUTOFMEMORY, u"Out of memory"},
    {E_INVALIDARG, u"Invalid argument"},
    {DISP_E_TYPEMISMATCH, u"Type mismatch"},
    {CLASS_E_NOAGGREGATION, u"The class does not support aggregation"},
    {CLASS_E_CLASSNOTAVAILABLE, u"The library does not have this class"},
    {REGDB_E_CLASSNOTREG, u"The class is not registered"},
    {CO_E_NOTINITIALIZED, u"The thread takes no part in calls"},
    {RPC_E_DISCONNECTED, u"The thread of the called object has ended"},
};

} // namespace

void SetErrorInfo(std::optional<ErrorInfo> info) { t_errorInfo = std::move(info); }

std::optional<ErrorInfo> TakeErrorInfo() { return std::exchange(t_errorInfo, std::nullopt); }

ComError::ComError(HRESULT result, ErrorInfo info) : m_result(result), m_info(std::move(info)) {}

Text ComError::Message() const
{
    for (const CodeMeaning& meaning : c_meanings) {
        if (meaning.code == m_result) return meaning.text;
    }
    return u"Unknown error";
}

void ThrowIfFailed(HRESULT result)
{
    if (Failed(result)) throw ComError(result, TakeErrorInfo().value_or(ErrorInfo()));
}

HRESULT ResultOfCurrentException() noexcept
{
    try {
        throw;
    } catch (const ComError& error) {
        SetErrorInfo(error.Info());
        return error.Result();
    } catch (...) {
        SetErrorInfo(std::nullopt);
        return E_FAIL;
    }
}
