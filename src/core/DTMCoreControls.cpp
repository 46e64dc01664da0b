#include "core/DTMCoreImpl.h"

#include "framework/IDTMStatus.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/UIManager.h"
#include "platform/Help.h"
#include "platform/Numbers.h"

// The DTM's own user interfaces, and the list of instruments that one of them shows.

// What the list hears, besides what all controls do.
enum InstrumentListUpdate : std::int32_t
{
    Progress = 600, // In percent.
    NewList,
    Cancelled
};
static constexpr std::u16string_view c_instrumentListControl = u"ZorvikKX20Mux.InstruListUI";

void CDTMCoreImpl::RegisterFunctions()
{
    CFunctionManager& functions = GetFunctionManager();
    functions.LoadTemplate(u"<?xml version='1.0' ?><FDT xmlns='x-schema:DTMFunctionsSchema.xml' "
                           u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
                           u"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='DTM Functions' "
                           u"fdt:name='DTMFunctions' help=''></Functions></FDT>");
    functions.AddStandardFunction(3, FdtApplicationId::OnlineParameterize, u"Onskor.UICtrl",
                                  FunctionOnlineMode::OnlineOnly, true);
    functions.AddStandardFunction(50, FdtApplicationId::Configuration, u"ZorvikKX20Mux.ConfigUI",
                                  FunctionOnlineMode::AnyState, false);
    functions.AddActiveXFunction(10, u"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL", u"ZorvikKX20MuxAboutUI.DTMInformationView",
                                 FunctionOnlineMode::AnyState, false);
    functions.AddActiveXFunction(51, u"INSTRUMENT_LIST", c_instrumentListControl, FunctionOnlineMode::OnlineOnly,
                                 false);
}

HRESULT CDTMCoreImpl::_OpenOnlineHelp(BSTR helpContext)
{
    Trace(u"CDTMCoreImpl::_OpenOnlineHelp");
    Run(c_anyState, [&] {
        if (!GetStatus().IsPrivateDialogEnabled()) return;
        const std::filesystem::path file = GetUserFile(u"HelpFile");
        if (!file.empty()) OpenHelp(file, ParseLenient(View(helpContext)));
    });
    return S_OK;
}

// The list of instruments

Text CDTMCoreImpl::BuildInstrumentListXml() const
{
    Text xml = u"<?xml version=\"1.0\"?><InstrumentList>";
    for (const DeviceIdentity& device : m_communication.GetDeviceIdentities())
        xml += u"<Instrument Channel=\"" + NumberToText(device.loop + 1) + u"\" TAG=\"" + EscapeXml(device.tag) +
               u"\" DeviceType=\"" + EscapeXml(device.deviceTypeName) + u"\" Manufacturer=\"" +
               EscapeXml(device.manufacturerName) + u"\"/>";
    return xml + u"</InstrumentList>";
}

HRESULT CDTMCoreImpl::_GetCachedInstrumentList(BSTR* instrumentList)
{
    return Enter(u"CDTMCoreImpl::_GetCachedInstrumentList", c_anyState, instrumentList,
                 [&](Text& answer) { answer = BuildInstrumentListXml(); });
}

HRESULT CDTMCoreImpl::_RefreshInstrumentList(VARIANT_BOOL* result)
{
    return Enter(u"CDTMCoreImpl::_RefreshInstrumentList", c_anyState, result, [&] {
        if (!StartWorker()) return false;
        auto request = Request(CommandRequestCode::RefreshInstrumentList);
        request->refresh = ++m_lastRefresh;
        return m_commands.PushFront(std::move(request));
    });
}

HRESULT CDTMCoreImpl::_CancelRefreshInstrumentList(VARIANT_BOOL* result)
{
    return Enter(u"CDTMCoreImpl::_CancelRefreshInstrumentList", c_anyState, result, [&] { CancelRefresh(); });
}

void CDTMCoreImpl::ReportProgress(const Text&, std::int32_t percent)
{
    GetUIManager().NotifyControl(c_instrumentListControl, InstrumentListUpdate::Progress, NumberToText(percent));
}

void CDTMCoreImpl::ReportCancelled(const Text&)
{
    GetUIManager().NotifyControl(c_instrumentListControl, InstrumentListUpdate::Cancelled, u"");
}

// Also after a failure: the list shows what there is.
void CDTMCoreImpl::ReportFinished(const Text&, bool)
{
    GetUIManager().NotifyControl(c_instrumentListControl, InstrumentListUpdate::NewList, BuildInstrumentListXml());
}
