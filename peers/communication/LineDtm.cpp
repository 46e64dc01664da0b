/*
 * Lists the DTMs on a simulated line and changes their addresses on behalf of a user interface
 * control. The control registers itself with _RegisterUI(), which stores it in m_addressList and
 * fills it; later parameter changes of a child fill it again. The control then requests changes
 * with _ChangeDtmAddress(), which leaves the reason for a conflict in m_rejectionReason, where
 * _ShowMessage() picks it up. Calls to other DTMs can throw, so they run inside TryRun(), and one
 * failing DTM does not stop the work on the others.
 */
#include "peers/communication/LineDtm.h"

#include "fdt/DtmNotification.h"
#include "fdt/UserInterfaces.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/DeviceType.h"
#include "framework/data/SlaveAddressInfo.h"
#include "framework/frame/DTMProxy.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/IContainerServices.h"
#include "framework/frame/UIManager.h"
#include "framework/frame/UserDialog.h"
#include "platform/Help.h"
#include "platform/Numbers.h"

#include <algorithm>

// This DTM has no library of its own. Use the folder that contains the libraries of the other DTMs.
bool CLineDtm::Initialize(const std::filesystem::path&, IDtm& self)
{
    return CDTMBase::Initialize(LIBRARY_FOLDER, self);
}

void CLineDtm::Callback_SetLanguage(std::u16string_view)
{
    GetLanguageSupport().SetLanguage(LINE_DTM_FILES "/Texts.xml", u"1033", true); // Only English is available.
}

void CLineDtm::Callback_Initialize(const CDeviceType&)
{
    constexpr auto anyState = FunctionOnlineMode::AnyState;
    GetFunctionManager().AddActiveXFunction(1, u"Polling addresses", c_addressSettingControlProgId, anyState, false);
    GetFunctionManager().AddActiveXFunction(2, u"About", c_aboutControlProgId, anyState, false);
}

Variant CLineDtm::Callback_GetItem(std::u16string_view name)
{
    if (name == u"DTMABOUT_HTML") return Variant(u"" LINE_DTM_FILES "/About.html");
    if (name == u"Manufacturer") return Variant(u"Zorvik");
    // An empty Variant means that this DTM has no such item.
    return {};
}

// This DTM never connects to a device. Its state shows whether other DTMs are using the line.
void CLineDtm::SetLineInUse(bool isUsed)
{
    TryRun(c_anyState, [&] { GetStatus().SetState(isUsed ? DTMState::Online : DTMState::Configured, true); });
}

// Asks the frame which DTMs are linked to this DTM's channel. For the system tag "L1", this is the
// channel "L1/Channel_001".
std::vector<Text> CLineDtm::FindChildDtms()
{
    const Text self = GetStatus().GetSystemTag();
    std::vector<Text> found;
    GetContainerServices().GetLinkedDTMs(self, LineDtm::ChannelPath(self), found);
    return found;
}

// Skips DTMs that cannot report their address.
bool CLineDtm::IsAddressFree(std::uint8_t address, const Text& excludedDtm)
{
    // `excludedDtm` is the DTM whose address is about to change. Its current address is no
    // conflict, so setting the same address again is allowed.
    bool isFree = true;
    for (const Text& systemTag : FindChildDtms())
        if (systemTag != excludedDtm)
            TryRun(c_anyState, [&] {
                CSlaveAddressInfo busInformation;
                CDTMProxy(GetContainerServices(), systemTag).GetBusInformation(busInformation);
                if (busInformation.GetSlaveAddress() == address) isFree = false;
            });
    return isFree;
}

HRESULT CLineDtm::_RegisterUI(IDispatch* control)
{
    // This replaces any earlier control, even if the new one lacks the interface. In that case the
    // list becomes null and the call fails.
    m_addressList = ComPtr<IDispatch>(control).As<IAddressSettingUICallback>();
    if (!m_addressList) return E_POINTER;
    FillAddressList();
    // Send the DTM's state to the control. If the state is Online, the line is in use, and the control locks the
    // address list.
    TryRun(c_anyState, [&] {
        GetUIManager().NotifyAllControls(DtmNotification::DtmInfoChanged,
                                         u"<DTMInfo state='" + StateToText(GetStatus().GetState()) + u"'/>");
    });
    return S_OK;
}

void CLineDtm::FillAddressList()
{
    // This copy keeps the control alive and the target the same, even if m_addressList changes
    // while the other DTMs are being called.
    const ComPtr<IAddressSettingUICallback> list = m_addressList;
    // Clearing comes before the search, so if the search fails, the list is empty rather than
    // outdated.
    list->ClearDtmList();
    std::vector<Text> dtms;
    TryRun(c_anyState, [&] { dtms = FindChildDtms(); });
    for (const Text& systemTag : dtms)
        TryRun(c_anyState, [&] { // If a DTM cannot report its address, still list the others.
            CDTMParameterDocument document;
            CDTMProxy(GetContainerServices(), systemTag).GetParameterDocument(document);
            CSlaveAddressInfo address;
            document.GetBusInformation(address);
            const CDeviceType type(document.GetXML(), nullptr);
            // Add the row only after everything has been read. A DTM that fails earlier gets no
            // row, instead of an incomplete one.
            list->AddDtm(Bstr(systemTag).Get(), Bstr(NumberToText(address.GetSlaveAddress())).Get(),
                         Bstr(document.GetTag()).Get(), Bstr(type.GetVerInfo_Name()).Get(),
                         Bstr(type.GetVerInfo_Vendor()).Get());
        });
}

// The child's address may have changed, so refresh the address list.
void CLineDtm::Callback_OnChildParameterChanged(std::u16string_view)
{
    // The control may have been closed since it registered. Release it then, instead of filling a
    // list that nobody sees.
    if (!GetUIManager().IsControlOpen(c_addressSettingControlProgId)) m_addressList = nullptr;
    if (m_addressList) FillAddressList();
}

// Returns S_OK even if the address stays the same; the control learns the outcome from `result`.
// It starts as NotChanged, so an exception from any DTM leaves that value in place.
HRESULT CLineDtm::_ChangeDtmAddress(BSTR systemTag, std::uint8_t address, BSTR* newTag, std::uint8_t* result)
{
    if (!newTag || !result) return E_POINTER;
    enum Result : std::uint8_t
    {
        // The control receives these values as plain bytes (0, 1 and 2), so keep their order.
        Changed,
        NoSuchDtm,
        NotChanged
    };
    // Stays empty unless the change succeeds. The caller gets a string in either case and must
    // free it.
    Text tag;
    *result = NotChanged;
    m_rejectionReason.clear();
    TryRun(c_anyState, [&] {
        const Text name = ToText(systemTag);
        if (std::ranges::count(FindChildDtms(), name) == 0) {
            *result = NoSuchDtm;
            return;
        }
        if (!IsAddressFree(address, name)) {
            // Starts with a space, because _ShowMessage() appends it to the control's own
            // sentence.
            m_rejectionReason = u" Another device has the address " + NumberToText(address) + u".";
            return;
        }
        CDTMProxy dtm(GetContainerServices(), name);
        CSlaveAddressInfo busInformation;
        // Read the existing settings first, so that writing them back changes nothing but the
        // address.
        dtm.GetBusInformation(busInformation);
        busInformation.SetSlaveAddress(address);
        dtm.SetBusInformation(busInformation); // Throws if the DTM rejects the address.
        CDTMParameterDocument document;
        // Read the tag after the change, so that the control shows the one that the DTM has now.
        dtm.GetParameterDocument(document);
        tag = document.GetTag();
        *result = Changed;
    });
    *newTag = Bstr(tag).Detach();
    return S_OK;
}

HRESULT CLineDtm::_OpenOnlineHelp(BSTR topic)
{
    // If private dialogs are disabled, the request is ignored without an error.
    if (GetStatus().IsPrivateDialogEnabled())
        OpenHelp(LIBRARY_FOLDER "/Help/Help.html", ParseUnsignedOrZero(View(topic)));
    return S_OK;
}

HRESULT CLineDtm::_GetInfoText(BSTR* text)
{
    return HandleCall(u"CLineDtm::_GetInfoText", c_anyState, text,
                      [](Text& info) { info = u"The devices on this line and their polling addresses"; });
}

HRESULT CLineDtm::_IsPrivateDialogEnabled(VARIANT_BOOL* isEnabled)
{
    return HandleCall(u"CLineDtm::_IsPrivateDialogEnabled", c_anyState, isEnabled,
                      [&] { return GetStatus().IsPrivateDialogEnabled(); });
}

// Appends m_rejectionReason, because the control passes the same message for every rejected address.
HRESULT CLineDtm::_ShowMessage(BSTR message)
{
    TryRun(c_anyState, [&] {
        CUserDialog(GetContainerServices())
            .ShowDialog(FdtMessageType::Information, Callback_GetTag(), Text(View(message)) + m_rejectionReason);
    });
    return S_OK;
}
