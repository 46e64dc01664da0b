// Proxies for the interfaces that DTMs implement for their own controls.
#include "fdt/IAddressSettingAccess.h"
#include "fdt/IControlRegistration.h"
#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/IUserInteraction.h"

#include "platform/Proxy.h"

namespace {

class DTMBaseServicesProxy final : public Proxy<IDTMBaseServices>
{
    using Proxy::Proxy;
    HRESULT CloseRequest(BSTR a) override { return Call(&Interface::CloseRequest, a); }
    HRESULT GetTranslatedText(BSTR a, BSTR* b) override { return Call(&Interface::GetTranslatedText, a, b); }
    HRESULT LockDataSet(VARIANT_BOOL* a) override { return Call(&Interface::LockDataSet, a); }
    HRESULT UnlockDataSet(VARIANT_BOOL* a) override { return Call(&Interface::UnlockDataSet, a); }
    HRESULT GetVersionInfo(BSTR* a) override { return Call(&Interface::GetVersionInfo, a); }
    HRESULT GetDTMInfo(BSTR* a) override { return Call(&Interface::GetDTMInfo, a); }
    HRESULT GetItem(BSTR a, VARIANT* b) override { return Call(&Interface::GetItem, a, b); }
    HRESULT SetItem(BSTR a, VARIANT b, VARIANT_BOOL* c) override { return Call(&Interface::SetItem, a, b, c); }
    HRESULT RegisterActiveXControl(BSTR a, BSTR b, IDispatch* c, VARIANT_BOOL d, VARIANT_BOOL* e) override
    {
        return Call(&Interface::RegisterActiveXControl, a, b, c, d, e);
    }
    HRESULT UnregisterActiveXControl(BSTR a, VARIANT_BOOL b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::UnregisterActiveXControl, a, b, c);
    }
};

class ParameterAccessProxy final : public Proxy<IParameterAccess>
{
    using Proxy::Proxy;
    HRESULT GetLayoutDescription(BSTR a, std::int32_t b, BSTR* c) override
    {
        return Call(&Interface::GetLayoutDescription, a, b, c);
    }
    HRESULT GetViewDataEx(BSTR a, std::int32_t b, std::int32_t c, BSTR* d) override
    {
        return Call(&Interface::GetViewDataEx, a, b, c, d);
    }
    HRESULT GetViewData(std::int32_t a, BSTR b, BSTR* c) override { return Call(&Interface::GetViewData, a, b, c); }
    HRESULT GetParameterDescription(std::int32_t a, std::int32_t b, std::int32_t* c, BSTR* d) override
    {
        return Call(&Interface::GetParameterDescription, a, b, c, d);
    }
    HRESULT SetEngineeringValue(std::int32_t a, std::int32_t b, BSTR c, BSTR* d) override
    {
        return Call(&Interface::SetEngineeringValue, a, b, c, d);
    }
    HRESULT QueueParameterRequest(std::int32_t a, BSTR b, std::int32_t c, BSTR d, BSTR e) override
    {
        return Call(&Interface::QueueParameterRequest, a, b, c, d, e);
    }
    HRESULT Slot13(BSTR a, BSTR b, BSTR c, BSTR d, BSTR e) override { return Call(&Interface::Slot13, a, b, c, d, e); }
    HRESULT FlushEditRequests(BSTR a, VARIANT_BOOL b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::FlushEditRequests, a, b, c);
    }
    HRESULT FlushWriteEditRequests(BSTR a, VARIANT_BOOL b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::FlushWriteEditRequests, a, b, c);
    }
    HRESULT ManageEditSession(std::int32_t a, std::int32_t b, BSTR c, VARIANT_BOOL* d) override
    {
        return Call(&Interface::ManageEditSession, a, b, c, d);
    }
    HRESULT GetFunctionId(BSTR a, std::int32_t* b) override { return Call(&Interface::GetFunctionId, a, b); }
    HRESULT GetViewLayoutDescription(BSTR a, std::int32_t b, std::int32_t c, BSTR* d) override
    {
        return Call(&Interface::GetViewLayoutDescription, a, b, c, d);
    }
};

class UserInteractionProxy final : public Proxy<IUserInteraction>
{
    using Proxy::Proxy;
    HRESULT ShowMessage(FdtMessageType a, BSTR b, BSTR c) override { return Call(&Interface::ShowMessage, a, b, c); }
    HRESULT ShowDialog(FdtMessageType a, BSTR b, BSTR c, FdtMessageButtons d, FdtMessageButton e,
                       FdtPressedButton* f) override
    {
        return Call(&Interface::ShowDialog, a, b, c, d, e, f);
    }
};

class MethodInteractionProxy final : public Proxy<IMethodInteraction>
{
    using Proxy::Proxy;
    HRESULT StartMethod(BSTR a, BSTR b, VARIANT_BOOL* c) override { return Call(&Interface::StartMethod, a, b, c); }
    HRESULT AbortMethod(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::AbortMethod, a, b); }
    HRESULT SetMethodResponse(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::SetMethodResponse, a, b); }
};

class TavrelAccessProxy final : public Proxy<ITavrelAccess>
{
    using Proxy::Proxy;
    HRESULT SetDTMShortAddress(std::int16_t a, VARIANT_BOOL* b) override
    {
        return Call(&Interface::SetDTMShortAddress, a, b);
    }
    HRESULT GetDTMShortAddress(std::int16_t* a, VARIANT_BOOL* b) override
    {
        return Call(&Interface::GetDTMShortAddress, a, b);
    }
    HRESULT OpenOnlineHelp(BSTR a) override { return Call(&Interface::OpenOnlineHelp, a); }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* a) override { return Call(&Interface::IsPrivateDialogEnabled, a); }
    HRESULT GetCachedInstrumentList(BSTR* a) override { return Call(&Interface::GetCachedInstrumentList, a); }
    HRESULT RefreshInstrumentList(VARIANT_BOOL* a) override { return Call(&Interface::RefreshInstrumentList, a); }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL* a) override
    {
        return Call(&Interface::CancelRefreshInstrumentList, a);
    }
    HRESULT ReadEventLog(std::uint8_t a, VARIANT_BOOL* b) override { return Call(&Interface::ReadEventLog, a, b); }
    HRESULT ResetMuxDevice(VARIANT_BOOL* a) override { return Call(&Interface::ResetMuxDevice, a); }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL* a) override { return Call(&Interface::IsReadEventLogSupported, a); }
    HRESULT IsMuxKX10(VARIANT_BOOL* a) override { return Call(&Interface::IsMuxKX10, a); }
};

class TavrelAccess2Proxy final : public Proxy<ITavrelAccess2>
{
    using Proxy::Proxy;
    HRESULT GetDeviceType(BSTR* a) override { return Call(&Interface::GetDeviceType, a); }
    HRESULT GetDTMShortAddressRange(std::int16_t* a, std::int16_t* b) override
    {
        return Call(&Interface::GetDTMShortAddressRange, a, b);
    }
    HRESULT GetEventLogPageType(std::uint32_t* a) override { return Call(&Interface::GetEventLogPageType, a); }
};

class ControlRegistrationProxy final : public Proxy<IControlRegistration>
{
    using Proxy::Proxy;
    HRESULT RegisterControl(BSTR a, BSTR b, IDispatch* c, VARIANT_BOOL d, VARIANT_BOOL* e) override
    {
        return Call(&Interface::RegisterControl, a, b, c, d, e);
    }
    HRESULT UnregisterControl(BSTR a, VARIANT_BOOL b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::UnregisterControl, a, b, c);
    }
};

class DTMInfoAccessProxy final : public Proxy<IDTMInfoAccess>
{
    using Proxy::Proxy;
    HRESULT Slot7() override { return Call(&Interface::Slot7); }
    HRESULT Slot8() override { return Call(&Interface::Slot8); }
    HRESULT Slot9() override { return Call(&Interface::Slot9); }
    HRESULT GetTranslatedText(BSTR a, BSTR* b) override { return Call(&Interface::GetTranslatedText, a, b); }
    HRESULT Slot11() override { return Call(&Interface::Slot11); }
    HRESULT Slot12() override { return Call(&Interface::Slot12); }
    HRESULT Slot13() override { return Call(&Interface::Slot13); }
    HRESULT GetDtmStatus(BSTR* a) override { return Call(&Interface::GetDtmStatus, a); }
};

class AddressSettingAccessProxy final : public Proxy<IAddressSettingAccess>
{
    using Proxy::Proxy;
    HRESULT Slot7() override { return Call(&Interface::Slot7); }
    HRESULT Slot8() override { return Call(&Interface::Slot8); }
    HRESULT RegisterUI(IDispatch* a) override { return Call(&Interface::RegisterUI, a); }
    HRESULT ChangeDtmAddress(BSTR a, std::uint8_t b, BSTR* c, std::uint8_t* d) override
    {
        return Call(&Interface::ChangeDtmAddress, a, b, c, d);
    }
    HRESULT OpenOnlineHelp(BSTR a) override { return Call(&Interface::OpenOnlineHelp, a); }
    HRESULT GetInfoText(BSTR* a) override { return Call(&Interface::GetInfoText, a); }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* a) override { return Call(&Interface::IsPrivateDialogEnabled, a); }
    HRESULT ShowMessage(BSTR a) override { return Call(&Interface::ShowMessage, a); }
};

const ProxyRegistration<DTMBaseServicesProxy, ParameterAccessProxy, UserInteractionProxy, MethodInteractionProxy,
                        TavrelAccessProxy, TavrelAccess2Proxy, ControlRegistrationProxy, DTMInfoAccessProxy,
                        AddressSettingAccessProxy>
    proxies;

} // namespace
