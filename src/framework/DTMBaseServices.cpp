/*
 * Passes requests on to the manager or callback that does the work, and keeps exceptions from
 * reaching the COM caller. How a failure shows depends on the route: methods that use TryRun()
 * drop its result and return S_OK, while those that use RunAndReturnError() log the exception and
 * return its error code. Registering a control can also lock the data set, through the same
 * persistence manager that serves the direct lock requests.
 */
#include "framework/DTMBase.h"
#include "framework/DTMBaseImpl.h"

#include "common/Conversions.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"

// Implements IDTMBaseServices, which the DTM's own user interfaces call.

HRESULT CDTMBase::_CloseRequest(BSTR invokeId)
{
    Trace(u"CDTMBase::_CloseRequest");
    // The result of TryRun() is dropped, so the caller does not learn whether the request
    // succeeded.
    TryRun(c_anyState, [&] { GetUIManager().CloseRequest(View(invokeId)); });
    return S_OK;
}

HRESULT CDTMBase::_GetTranslatedText(BSTR key, BSTR* text)
{
    if (!text) return E_POINTER;
    Text translated;
    // If the lookup fails, `translated` stays empty, and the caller receives an empty text
    // together with S_OK. Detach() then hands the string over to the caller, who has to free it.
    TryRun(c_anyState, [&] { translated = GetLanguageText(View(key)); });
    *text = Bstr(translated).Detach();
    return S_OK;
}

HRESULT CDTMBase::_LockDataSet(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_LockDataSet", c_anyState, result,
                      [&] { return GetPersistenceManager().LockDataSet(); });
}

HRESULT CDTMBase::_UnlockDataSet(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_UnlockDataSet", c_anyState, result,
                      [&] { return GetPersistenceManager().UnlockDataSet(); });
}

HRESULT CDTMBase::_GetVersionInfo(BSTR* version)
{
    return HandleCall(u"CDTMBase::_GetVersionInfo", c_anyState, version,
                      [&](Text& output) { output = Callback_GetVersionInfo(); });
}

// Like HandleCall(), but returns an error code if `work` throws.
HRESULT CDTMBase::RunAndReturnError(const SourceLocation& here, const std::function<void()>& work)
try {
    // Stands inside the function's try block, so a call to an uninitialized DTM also ends as a
    // logged error code.
    ThrowIfNotInitialized();
    work();
    return S_OK;
} catch (...) {
    const CBaseException error = GetCaughtException(here);
    GetLogger().Log(LogLevel::Error, m_impl->status.GetTag(), error.GetLocation(), error.GetErrorText(),
                    error.GetDetailText());
    return error.ReportComError({}, {});
}

HRESULT CDTMBase::_GetDTMInfo(BSTR* information)
{
    constexpr auto here = u"CDTMBase::_GetDTMInfo";
    Trace(here);
    if (!information) return E_POINTER;
    // Doubles as the answer after a failure: `output` is replaced only when the complete document
    // has been built, so the caller then gets this element without attributes, along with the
    // error code.
    Text output = u"<DTMInfo/>";
    const HRESULT result = RunAndReturnError(here, [&] {
        const DTMStatus& status = m_impl->status;
        const std::pair<std::u16string_view, Text> values[] = {
            {u"state", StateToText(status.GetState())},
            {u"dataSetState", DataSetStateToText(status.GetDataSetState())},
            {u"tag", status.GetTag()},
            {u"name", GetDeviceType().GetVerInfo_Name()},
            {u"userLevel", UserLevelToText(GetUserInfo().GetUserLevel())},
            {u"isPrivateDialogEnabled", CConversions::bool_to_string(status.IsPrivateDialogEnabled())},
            {u"modifiedInDevice", CConversions::bool_to_string(status.IsModifiedInDevice())}};
        const XmlDocument document = GetXMLLoader().LoadFromString(output, false);
        for (const auto& [name, value] : values)
            document.RootElement().SetAttribute(name, value);
        output = document.ToXml();
    });
    *information = Bstr(output).Detach();
    return result;
}

HRESULT CDTMBase::_GetItem(BSTR name, VARIANT* value)
{
    // If the callback throws, `*value` keeps what the caller had put there. On success, it is
    // overwritten without being cleared first, and the caller owns the new content.
    if (!value) return E_POINTER;
    return RunAndReturnError(u"CDTMBase::_GetItem", [&] { *value = Callback_GetItem(View(name)).Detach(); });
}

HRESULT CDTMBase::_SetItem(BSTR name, const VARIANT& value, VARIANT_BOOL* result)
{
    // `*result` is set before the callback runs, so it is defined even after an exception. S_OK
    // with VARIANT_FALSE means that the callback refused the item; an error code means that it
    // threw.
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    return RunAndReturnError(u"CDTMBase::_SetItem",
                             [&] { *result = ToVariantBool(Callback_SetItem(View(name), value)); });
}

HRESULT CDTMBase::_RegisterActiveXControl(BSTR progId, BSTR invokeId, ComPtr<IDispatch> control,
                                          VARIANT_BOOL lockDataSet, VARIANT_BOOL* result)
{
    // The control is registered before the data set is locked and stays registered if the lock is
    // refused; the result is then false. Only VARIANT_TRUE, which is -1, asks for the lock: with 0
    // or 1, the result is true without one.
    return HandleCall(u"CDTMBase::_RegisterActiveXControl", c_anyState, result, [&] {
        GetUIManager().RegisterActiveXControl(View(progId), View(invokeId), control);
        return lockDataSet != VARIANT_TRUE || GetPersistenceManager().LockDataSet();
    });
}

HRESULT CDTMBase::_UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_UnregisterActiveXControl", c_anyState, result, [&] {
        // A control that was never registered cannot have locked the data set.
        if (!GetUIManager().UnregisterActiveXControl(View(invokeId))) return true;
        // Without a request to unlock, the removal of the control alone counts as success.
        return unlockDataSet != VARIANT_TRUE || GetPersistenceManager().UnlockDataSet();
    });
}
