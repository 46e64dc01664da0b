/*
 * Answers the calls that user interfaces make on the DTM and supplies them with named items such
 * as paths, labels and settings. Calls that need the multiplexer only put a request in the command
 * queue, so their result tells whether the request was accepted, not whether it succeeded. The
 * command worker later runs the matching handler, and the outcome reaches the user interface
 * through NotifyControl(). A request that is taken out of the queue goes through DropCommand()
 * instead, which reports the end on the handler's behalf. Calls that concern local data, such as
 * the short address or the cached instrument list, are answered directly.
 */
#include "core/DTMCoreImpl.h"

#include "DeviceModel/methods/IOperations.h"
#include "fdt/DtmNotification.h"
#include "fdt/UserInterfaces.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLUtilities.h"
#include "framework/data/DeviceType.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"
#include "platform/Files.h"
#include "platform/Help.h"
#include "platform/Numbers.h"

// Builds the list of functions that the DTM offers. Parameterization and the instrument list are
// registered as online only, while configuration and the about page are available in any state.
void CDTMCoreImpl::RegisterFunctions()
{
    CFunctionManager& functions = GetFunctionManager();
    // Load the empty function list first, because the calls below add their entries to it.
    functions.LoadTemplate(u"<?xml version='1.0' ?><FDT xmlns='x-schema:DTMFunctionsSchema.xml' "
                           u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
                           u"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='DTM Functions' "
                           u"fdt:name='DTMFunctions' help=''></Functions></FDT>");
    functions.AddStandardFunction(c_onlineFunctionId, FdtApplicationId::OnlineParameterize, c_onlineControlProgId,
                                  FunctionOnlineMode::OnlineOnly, true);
    functions.AddStandardFunction(c_configurationFunctionId, FdtApplicationId::Configuration,
                                  c_configurationControlProgId, FunctionOnlineMode::AnyState, false);
    functions.AddActiveXFunction(c_aboutFunctionId, u"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL",
                                 c_multiplexerAboutControlProgId, FunctionOnlineMode::AnyState, false);
    functions.AddActiveXFunction(c_instrumentListFunctionId, u"INSTRUMENT_LIST", c_instrumentListControlProgId,
                                 FunctionOnlineMode::OnlineOnly, false);
}

// Returns S_OK even if no help is opened, which happens when private dialogs are disabled or no
// help file is configured.
HRESULT CDTMCoreImpl::_OpenOnlineHelp(BSTR helpContext)
{
    Trace(u"CDTMCoreImpl::_OpenOnlineHelp");
    TryRun(c_anyState, [&] {
        if (!GetStatus().IsPrivateDialogEnabled()) return;
        const std::filesystem::path file = GetFilePathFromDtmInfo(u"HelpFile");
        // A help context that is not a number becomes 0, so the help file is still opened.
        if (!file.empty()) OpenHelp(file, ParseUnsignedOrZero(View(helpContext)));
    });
    return S_OK;
}

// Looks up an item by name. The time interval is returned as an unsigned integer, the other items
// as text. An unknown name gives an empty Variant, not an exception.
Variant CDTMCoreImpl::Callback_GetItem(std::u16string_view name)
{
    if (name == u"CyclicTimeInterval") return Variant::FromInteger(VT_UINT, m_settings.cyclicReadIntervalMs);
    const std::optional<Text> text = GetTextItem(name);
    return text ? Variant(*text) : Variant();
}

// Returns std::nullopt for an unknown name. The two items that depend on m_identityCheck or
// m_deviceModel also count as unknown while that object does not exist. Yes/no items are returned
// as the texts "1" and "0".
std::optional<Text> CDTMCoreImpl::GetTextItem(std::u16string_view name)
{
    // The name stays empty as long as no device type is set, because there is no node to read it
    // from.
    const Text deviceType = GetDeviceType().HasNode() ? GetDeviceType().GetVerInfo_Name() : Text();
    if (name == u"CompanyLogoPath") return Files::ToText(m_branding.GetCompanyLogoPath());
    if (name == u"DeviceImagePath") return Files::ToText(m_branding.GetDevicePicturePath(deviceType));
    if (name == u"ABOUT_VIEW_URL") {
        // One device type has its own about page, whose path comes from the branding data and is
        // resolved against the installation folder. The other types share the standard page.
        if (deviceType != u"Zorvik RV90 HART Interface") return Files::ToText(m_branding.GetAboutFilePath());
        const Text page = m_branding.GetUserData(u"AboutFileForRV90", u"path").value_or(u"");
        return Files::ToText(Files::Resolve(page, m_installationFolder));
    }
    if (name == u"NameOfDTMInTopology") return Callback_GetTag();
    if (name == u"DeviceCategory") return GetLanguageText(u"ID_CATEGORY_OF_DEVICE");
    if (name == u"Manufacturer") return GetLanguageText(u"ID_MANUFACTURER");
    if (name == u"DTMVersion")
        return CXMLUtilities::GetAttributeValue(m_branding.GetDTMInformation(), u"./DtmInfo/fdt:VersionInformation",
                                                u"version");
    if (name == u"IsIdentityCheckNeeded" && m_identityCheck) {
        // Clear the result of a failed identity check, so that the next request repeats the check.
        m_identityCheck->ClearFailedResult();
        // The item asks whether a check is still needed, so the answer is inverted: a confirmed
        // identity gives "0".
        return m_identityCheck->IsConfirmed() ? u"0" : u"1";
    }
    if (name == u"IsConsistencyUploadNeeded" && m_deviceModel)
        return m_deviceModel->GetOnlineConsistencyService().IsOnlineDataSetConsistent() ? u"0" : u"1";
    return std::nullopt;
}

// Changes a named setting or starts a print request. In contrast to Callback_GetItem(), an unknown
// name causes an exception. Without a device model every name is refused, even one that does not
// use the model.
bool CDTMCoreImpl::Callback_SetItem(std::u16string_view name, const VARIANT& value)
{
    constexpr auto here = u"CDTMCoreImpl::Callback_SetItem";
    if (!m_deviceModel) throw CBaseException(here, BaseErrorCode::NotInitialized);
    // This is a lambda so that the value is parsed only after the name has matched. An unknown
    // name is therefore reported as such, whatever its value is.
    const auto number = [&] { return ParseNumber<std::uint32_t>(VariantToText(value)); };
    if (name == u"MaxNumberOfWorkerQueueItems")
        m_editSession->SetSoftQueueLimit(number());
    else if (name == u"PrintRequest")
        m_deviceModel->GetDocumentationService().RequestPrint(static_cast<std::int32_t>(number()));
    else
        throw CBaseException(here, BaseErrorCode::ItemNotFound, name);
    return true;
}

// Instrument list

Text CDTMCoreImpl::BuildInstrumentListXml() const
{
    Text xml = u"<?xml version=\"1.0\"?><InstrumentList>";
    // Loops count from 0 but channels are shown from 1, so loop 0 becomes Channel="1". The texts
    // must be escaped, because a quote or an ampersand in a tag would otherwise break the XML.
    for (const InstrumentIdentity& device : m_communication.GetInstrumentIdentities())
        xml += u"<Instrument Channel=\"" + NumberToText(device.loop + 1) + u"\" TAG=\"" + EscapeXml(device.tag) +
               u"\" DeviceType=\"" + EscapeXml(device.deviceTypeName) + u"\" Manufacturer=\"" +
               EscapeXml(device.manufacturerName) + u"\"/>";
    return xml + u"</InstrumentList>";
}

// Returns the list from the last scan without contacting the multiplexer. The caller owns the
// returned string and must free it.
HRESULT CDTMCoreImpl::_GetCachedInstrumentList(BSTR* instrumentList)
{
    Trace(u"CDTMCoreImpl::_GetCachedInstrumentList");
    if (!instrumentList) return E_POINTER;
    Text list = u"<?xml version=\"1.0\"?><InstrumentList/>"; // Returned if TryRun() fails.
    TryRun(c_anyState, [&] { list = BuildInstrumentListXml(); });
    *instrumentList = Bstr(list).Detach();
    return S_OK;
}

HRESULT CDTMCoreImpl::_RefreshInstrumentList(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMCoreImpl::_RefreshInstrumentList", c_anyState, result, [&] {
        // Count the refresh before queueing it. The worker may handle the request at once and
        // decrement the counter, and HandleConnectMux() and _CancelRefreshInstrumentList() rely on
        // the counter to know whether a refresh is pending.
        ++m_unfinishedRefreshCount;
        // The request goes to the front of the queue, so it overtakes commands that are already
        // waiting. Its number lets a later cancellation tell old refreshes from new ones.
        if (QueueCommandFront(
                {.code = CommandRequestCode::RefreshInstrumentList, .refreshOrEventNumber = ++m_latestRefreshNumber}))
            return true;
        // Neither the handler nor DropCommand() will see this request, so undo the increment here.
        --m_unfinishedRefreshCount;
        return false;
    });
}

HRESULT CDTMCoreImpl::_CancelRefreshInstrumentList(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMCoreImpl::_CancelRefreshInstrumentList", c_anyState, result, [&] {
        // This cancels every refresh requested so far, including one that is already running. If
        // the latest number is 5, refreshes 4 and 5 stop because their numbers are not above 5,
        // while a later refresh gets number 6 and runs normally.
        m_latestCancelledRefreshNumber = m_latestRefreshNumber;
        // The user interface waits for this report, even if there is no refresh to cancel.
        if (m_unfinishedRefreshCount == 0) ReportCancelled({});
        // The command worker may be busy for a long time, so cancel the queued refreshes right here.
        for (const auto& request : m_commands.TakeIf(
                 [](const auto& each) { return each->code == CommandRequestCode::RefreshInstrumentList; }))
            DropCommand(*request);
    });
}

// Device methods

HRESULT CDTMCoreImpl::_StartMethod(BSTR progId, BSTR method, VARIANT_BOOL* result)
{
    const SourceLocation here = u"CDTMCoreImpl::_StartMethod";
    return HandleCall(here, c_anyState, result, [&] {
        if (!m_deviceModel) throw CBaseException(here, BaseErrorCode::NotInitialized);
        // The device method needs this user interface to ask the user questions.
        if (!GetUIManager().IsControlOpen(View(progId))) return false;
        // The name is checked before the reservation is made, so an unknown method leaves no
        // reservation behind.
        IOperations& operations = m_deviceModel->GetOperations();
        // The user can start only one device method at a time.
        if (!operations.GetMethodByName(View(method)) || !operations.ReserveMethod()) return false;
        // From here on the reservation belongs to the queued request. If the request is dropped,
        // DropCommand() releases the reservation.
        const bool isQueued = QueueCommandBack({.code = CommandRequestCode::MethodInteraction,
                                                .methodNameOrInvokeId = Text(View(method)),
                                                .methodControlProgId = Text(View(progId))});
        if (!isQueued) operations.ReleaseReservation();
        return isQueued;
    });
}

// Cancels the running device method and the one in the queue.
HRESULT CDTMCoreImpl::_AbortMethod(VARIANT_BOOL* result)
{
    const SourceLocation here = u"CDTMCoreImpl::_AbortMethod";
    return HandleCall(here, c_anyState, result, [&] {
        if (!m_deviceModel) throw CBaseException(here, BaseErrorCode::NotInitialized);
        // Empty the queue before cancelling. In the reverse order, the worker could take the
        // request between the two steps and start a method that neither step stops.
        for (const auto& request :
             m_commands.TakeIf([](const auto& each) { return each->code == CommandRequestCode::MethodInteraction; }))
            DropCommand(*request);
        CancelMethod();
    });
}

// Passes the user's answer directly to the device method. It must not go through the command
// queue: the worker is busy executing the method, so a queued answer would be handled only after
// the method had ended.
HRESULT CDTMCoreImpl::_SetMethodResponse(BSTR page, VARIANT_BOOL* result)
{
    const SourceLocation here = u"CDTMCoreImpl::_SetMethodResponse";
    return HandleCall(here, c_anyState, result, [&] {
        if (!m_deviceModel) throw CBaseException(here, BaseErrorCode::NotInitialized);
        m_deviceModel->GetOperations().SetMethodResponse(Text(View(page)));
    });
}

// HandleRefreshInstrumentList() passes this object to UpdateInstrumentList() as the receiver of
// the scan's reports. The text is ignored, and only the percentage is shown.
void CDTMCoreImpl::ReportProgress(const Text&, std::int32_t percent)
{
    GetUIManager().NotifyControl(c_instrumentListControlProgId, DtmNotification::InstrumentListProgress,
                                 NumberToText(percent));
}

// Tells the instrument list view that a refresh ended without a new list. This is also used for
// refreshes that were removed from the queue before they started.
void CDTMCoreImpl::ReportCancelled(const Text&)
{
    GetUIManager().NotifyControl(c_instrumentListControlProgId, DtmNotification::InstrumentListCancelled, u"");
}

// Sends the instrument list to the user interface, which then closes its progress dialog. This is why the list must
// also be sent after a failed scan.
void CDTMCoreImpl::ReportFinished(const Text&, bool)
{
    GetUIManager().NotifyControl(c_instrumentListControlProgId, DtmNotification::NewInstrumentList,
                                 BuildInstrumentListXml());
}

// Event log and reset

HRESULT CDTMCoreImpl::_ReadEventLog(std::uint8_t acknowledgedEvent, VARIANT_BOOL* result)
{
    // The event number travels in the field that also holds refresh numbers. HandleCommand()
    // narrows it back to 8 bits, which loses nothing because the parameter here has 8 bits.
    return HandleCall(u"CDTMCoreImpl::_ReadEventLog", c_anyState, result, [&] {
        return QueueCommandBack({.code = CommandRequestCode::ReadEventLog, .refreshOrEventNumber = acknowledgedEvent});
    });
}

HRESULT CDTMCoreImpl::_ResetMuxDevice(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMCoreImpl::_ResetMuxDevice", c_anyState, result,
                      [&] { return QueueCommandBack({.code = CommandRequestCode::ResetMuxDevice}); });
}

// Sends the notification of a finished read, but with an empty text instead of an event. Rejected
// and dropped resets use it too, not only rejected and dropped reads.
void CDTMCoreImpl::NotifyEventLogViewOfRejection()
{
    GetUIManager().NotifyControl(c_onlineControlProgId, DtmNotification::EventLogRead, u"");
}

// Reads the next event and sends it to the online view. The identity must be confirmed first;
// otherwise the view gets an empty answer. After a failed read, the view still receives the event,
// but with the number 0.
void CDTMCoreImpl::HandleReadEventLog(std::uint8_t acknowledgedEvent)
{
    if (!m_identityCheck->IsConfirmed()) {
        m_communication.SignalError(u"mux_not_supported");
        return NotifyEventLogViewOfRejection();
    }
    MuxEvent event;
    if (!m_muxEventLog.ReadNextEvent(acknowledgedEvent, m_muxType->GetModelCode(), event)) {
        event.eventNumber = 0; // The event is incomplete, so the user must not be able to acknowledge it.
        m_communication.SignalError(u"cmd_243_error");
    }
    GetUIManager().NotifyControl(c_onlineControlProgId, DtmNotification::EventLogRead, event.ToXml());
}

void CDTMCoreImpl::HandleResetMuxDevice()
{
    if (!m_identityCheck->IsConfirmed()) {
        m_communication.SignalError(u"mux_not_supported");
        return NotifyEventLogViewOfRejection();
    }
    const bool isReset = ResetMultiplexer(m_communication, m_muxHartAccess);
    if (!isReset) m_communication.SignalError(u"reset_mux_failed");
    // Sent after a failed reset too, and before AMS mode is restored, so the view does not have to
    // wait for the mode switch.
    GetUIManager().NotifyControl(c_onlineControlProgId, DtmNotification::ResetHasEnded, u"");
    if (isReset) SwitchToAMSMode(); // The reset may have turned off AMS mode.
}

// Polling address and device type

HRESULT CDTMCoreImpl::_SetDTMShortAddress(std::int16_t address, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMCoreImpl::_SetDTMShortAddress", c_anyState, result, [&] {
        // Check the range before the cast below, which keeps only the low 8 bits and would turn
        // 256 into 0.
        if (address < 0 || address > c_highestShortAddress) return false;
        // Remember the old address, because the comparison with the old default tag happens after
        // the address has been replaced.
        const std::uint8_t oldAddress = GetShortAddress();
        const auto newAddress = static_cast<std::uint8_t>(address);
        if (newAddress == oldAddress) return true;

        m_slaveAddressInfo.Change([&](CSlaveAddressInfo& kept) { kept.SetSlaveAddress(newAddress); });
        // A tag that the user chose is kept. Only a tag that equals the default for the old
        // address follows the change: from address 3 to 5, the default tag for 3 becomes the
        // default tag for 5.
        if (Callback_GetTag() == MakeDefaultTag(GetDeviceType(), oldAddress))
            m_tag.Change([&](CStringObject& kept) { kept.SetValue(MakeDefaultTag(GetDeviceType(), newAddress)); });
        // The device model must be linked again after the change, as it is after loading a data
        // set or applying a parameter document.
        LinkSlaveAddressWithDeviceModel();
        GetNotification().SignalParameterChanged();
        return true;
    });
}

HRESULT CDTMCoreImpl::_GetDTMShortAddress(std::int16_t* address, VARIANT_BOOL* result)
{
    // Checked here because the lambda writes through the pointer without a check of its own.
    if (!address) return E_POINTER;
    return HandleCall(u"CDTMCoreImpl::_GetDTMShortAddress", c_anyState, result, [&] { *address = GetShortAddress(); });
}

HRESULT CDTMCoreImpl::_IsPrivateDialogEnabled(VARIANT_BOOL* enabled)
{
    return HandleCall(u"CDTMCoreImpl::_IsPrivateDialogEnabled", c_anyState, enabled,
                      [&] { return GetStatus().IsPrivateDialogEnabled(); });
}

HRESULT CDTMCoreImpl::_GetDeviceType(BSTR* deviceType)
{
    return HandleCall(u"CDTMCoreImpl::_GetDeviceType", c_anyState, deviceType,
                      [&](Text& answer) { answer = CDTMBase::GetDeviceType().GetVerInfo_Name(); });
}

HRESULT CDTMCoreImpl::_GetDTMShortAddressRange(std::int16_t* lowest, std::int16_t* highest)
{
    Trace(u"CDTMCoreImpl::_GetDTMShortAddressRange");
    // The range depends on the multiplexer type, so the call also fails with E_POINTER while the
    // type is not set. Both outputs are then left untouched.
    if (!lowest || !highest || !m_muxType) return E_POINTER;
    *lowest = m_muxType->GetMinShortAddress();
    *highest = m_muxType->GetMaxShortAddress();
    return S_OK;
}

HRESULT CDTMCoreImpl::_GetEventLogPageType(std::uint32_t* pageType)
{
    Trace(u"CDTMCoreImpl::_GetEventLogPageType");
    // A missing multiplexer type and a null pointer give the same error code here, E_INVALIDARG,
    // unlike the E_POINTER of _GetDTMShortAddressRange().
    if (!pageType || !m_muxType) return E_INVALIDARG;
    *pageType = m_muxType->GetEventLogPageType();
    return S_OK;
}
