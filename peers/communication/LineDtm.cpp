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

// It is no library by itself, and lives with the installed ones.
bool CLineDtm::Initialize(const std::filesystem::path&, IDtm& self)
{
    return CDTMBase::Initialize(LIBRARY_FOLDER, self);
}

void CLineDtm::Callback_SetLanguage(std::u16string_view)
{
    GetLanguageSupport().SetLanguage(LINE_DTM_FILES "/Texts.xml", u"1033", true); // It speaks English only.
}

void CLineDtm::Callback_Initialize(const CDeviceType&)
{
    constexpr auto anyState = FunctionOnlineMode::AnyState;
    GetFunctionManager().AddActiveXFunction(1, u"Polling addresses", c_addressSettingControl, anyState, false);
    GetFunctionManager().AddActiveXFunction(2, u"About", c_aboutControl, anyState, false);
}

Variant CLineDtm::Callback_GetItem(std::u16string_view name)
{
    if (name == u"DTMABOUT_HTML") return Variant(u"" LINE_DTM_FILES "/About.html");
    if (name == u"Manufacturer") return Variant(u"Zorvik");
    return {};
}

// It needs nobody above it, so it is either configured or online.
void CLineDtm::SetIsUsed(bool isUsed)
{
    Run(c_anyState, [&] { GetStatus().SetState(isUsed ? DTMState::Online : DTMState::Configured, true); });
}

std::vector<Text> CLineDtm::FindDtms()
{
    const Text self = GetStatus().GetSystemTag();
    std::vector<Text> found;
    GetContainerServices().GetLinkedDTMs(self, LineDtm::ChannelPath(self), found);
    return found;
}

// One that cannot tell its address has none.
bool CLineDtm::IsAddressFree(std::uint8_t address, const Text& newOwner)
{
    bool isFree = true;
    for (const Text& systemTag : FindDtms())
        if (systemTag != newOwner)
            Run(c_anyState, [&] {
                CSlaveAddressInfo place;
                CDTMProxy(GetContainerServices(), systemTag).GetBusInformation(place);
                if (place.GetSlaveAddress() == address) isFree = false;
            });
    return isFree;
}

HRESULT CLineDtm::_RegisterUI(IDispatch* control)
{
    m_list = ComPtr<IDispatch>(control).As<IAddressSettingUICallback>();
    if (!m_list) return E_POINTER;
    FillList();
    // The list can be used only while nobody is connected, which it learns from a change of state.
    Run(c_anyState, [&] {
        GetUIManager().NotifyAllControls(DtmNotification::DtmInfo,
                                         u"<DTMInfo state='" + StateToText(GetStatus().GetState()) + u"'/>");
    });
    return S_OK;
}

void CLineDtm::FillList()
{
    const ComPtr<IAddressSettingUICallback> list = m_list;
    list->ClearDtmList();
    std::vector<Text> dtms;
    Run(c_anyState, [&] { dtms = FindDtms(); });
    for (const Text& systemTag : dtms)
        Run(c_anyState, [&] { // One that cannot tell its address does not hide the others.
            CDTMParameterDocument document;
            CDTMProxy(GetContainerServices(), systemTag).GetParameterDocument(document);
            CSlaveAddressInfo address;
            document.GetBusInformation(address);
            const CDeviceType type(document.GetXML(), nullptr);
            list->AddDtm(Bstr(systemTag).Get(), Bstr(NumberToText(address.GetSlaveAddress())).Get(),
                         Bstr(document.GetTag()).Get(), Bstr(type.GetVerInfo_Name()).Get(),
                         Bstr(type.GetVerInfo_Vendor()).Get());
        });
}

// Perhaps its address.
void CLineDtm::Callback_OnChildParameterChanged(std::u16string_view)
{
    if (!GetUIManager().IsControlOpen(c_addressSettingControl)) m_list = nullptr;
    if (m_list) FillList();
}

HRESULT CLineDtm::_ChangeDtmAddress(BSTR systemTag, std::uint8_t address, BSTR* newTag, std::uint8_t* result)
{
    if (!newTag || !result) return E_POINTER;
    enum Result : std::uint8_t
    {
        Changed,
        NoSuchDtm,
        NotChanged
    };
    Text tag;
    *result = NotChanged;
    m_refusal.clear();
    Run(c_anyState, [&] {
        const Text name = ToText(systemTag);
        if (std::ranges::count(FindDtms(), name) == 0) {
            *result = NoSuchDtm;
            return;
        }
        if (!IsAddressFree(address, name)) {
            m_refusal = u" Another device has the address " + NumberToText(address) + u".";
            return;
        }
        CDTMProxy dtm(GetContainerServices(), name);
        CSlaveAddressInfo place;
        dtm.GetBusInformation(place);
        place.SetSlaveAddress(address);
        dtm.SetBusInformation(place); // Throws if the DTM refuses it.
        CDTMParameterDocument document;
        dtm.GetParameterDocument(document);
        tag = document.GetTag();
        *result = Changed;
    });
    *newTag = Bstr(tag).Detach();
    return S_OK;
}

HRESULT CLineDtm::_OpenOnlineHelp(BSTR topic)
{
    if (GetStatus().IsPrivateDialogEnabled()) OpenHelp(LIBRARY_FOLDER "/Help/Help.html", ParseLenient(View(topic)));
    return S_OK;
}

HRESULT CLineDtm::_GetInfoText(BSTR* text)
{
    return Enter(u"CLineDtm::_GetInfoText", c_anyState, text,
                 [](Text& answer) { answer = u"The devices at this line and their polling addresses"; });
}

HRESULT CLineDtm::_IsPrivateDialogEnabled(VARIANT_BOOL* isEnabled)
{
    return Enter(u"CLineDtm::_IsPrivateDialogEnabled", c_anyState, isEnabled,
                 [&] { return GetStatus().IsPrivateDialogEnabled(); });
}

// The list reports every failure in the same words.
HRESULT CLineDtm::_ShowMessage(BSTR message)
{
    Run(c_anyState, [&] {
        CUserDialog(GetContainerServices())
            .ShowDialog(FdtMessageType::Information, Callback_GetTag(), Text(View(message)) + m_refusal);
    });
    return S_OK;
}
