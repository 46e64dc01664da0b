#include "core/DTMCoreImpl.h"

#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLUtilities.h"
#include "framework/data/DeviceType.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/UIManager.h"
#include "platform/Files.h"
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

// Named values

Variant CDTMCoreImpl::Callback_GetItem(std::u16string_view name)
{
    if (name == u"CyclicTimeInterval") return Variant::Number(VT_UINT, m_settings.cyclicTimeInterval);
    const std::optional<Text> text = GetTextItem(name);
    return text ? Variant(*text) : Variant();
}

std::optional<Text> CDTMCoreImpl::GetTextItem(std::u16string_view name)
{
    const Text deviceType = GetDeviceType().HasNode() ? GetDeviceType().GetVerInfo_Name() : Text();
    if (name == u"CompanyLogoPath") return Files::ToText(m_branding.GetCompanyLogoPath());
    if (name == u"DeviceImagePath") return Files::ToText(m_branding.GetDevicePicturePath(deviceType));
    if (name == u"ABOUT_VIEW_URL") {
        if (deviceType != u"Zorvik RV90 HART Interface") return Files::ToText(m_branding.GetAboutFilePath());
        const Text page = m_branding.GetUserData(u"AboutFileForRV90", u"path").value_or(u"");
        return Files::ToText(Files::Resolve(page, m_libraryFolder));
    }
    if (name == u"NameOfDTMInTopology") return Callback_GetTag();
    if (name == u"DeviceCategory") return GetLanguageText(u"ID_CATEGORY_OF_DEVICE");
    if (name == u"Manufacturer") return GetLanguageText(u"ID_MANUFACTURER");
    if (name == u"DTMVersion")
        return CXMLUtilities::GetAttributeValue(m_branding.GetDTMInformation(), u"./DtmInfo/fdt:VersionInformation",
                                                u"version");
    return std::nullopt;
}

// There is none to set yet.
bool CDTMCoreImpl::Callback_SetItem(std::u16string_view name, const VARIANT&)
{
    throw CBaseException(u"CDTMCoreImpl::Callback_SetItem", BaseErrorCode::ItemNotFound, name);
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
    Trace(u"CDTMCoreImpl::_GetCachedInstrumentList");
    if (!instrumentList) return E_POINTER;
    Text list = u"<?xml version=\"1.0\"?><InstrumentList/>"; // Also if the DTM has ended.
    Run(c_anyState, [&] { list = BuildInstrumentListXml(); });
    *instrumentList = Bstr(list).Detach();
    return S_OK;
}

HRESULT CDTMCoreImpl::_RefreshInstrumentList(VARIANT_BOOL* result)
{
    return Enter(u"CDTMCoreImpl::_RefreshInstrumentList", c_anyState, result, [&] {
        ++m_openRefreshes;
        if (QueueCommandFront({.code = CommandRequestCode::RefreshInstrumentList, .number = ++m_lastRefresh}))
            return true;
        --m_openRefreshes;
        return false;
    });
}

HRESULT CDTMCoreImpl::_CancelRefreshInstrumentList(VARIANT_BOOL* result)
{
    return Enter(u"CDTMCoreImpl::_CancelRefreshInstrumentList", c_anyState, result, [&] {
        m_cancelledRefresh = m_lastRefresh;
        if (m_openRefreshes == 0) ReportCancelled({}); // Whoever cancels waits for an end.
    });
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
