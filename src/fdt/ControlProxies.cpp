// Proxies for the interfaces that the controls implement.
#include "fdt/IAddressSettingUI.h"
#include "fdt/IAddressSettingUICallback.h"
#include "fdt/IConfigurationUI.h"
#include "fdt/IDTMInformationView.h"
#include "fdt/IDtmActiveXControl.h"
#include "fdt/IInstrumentListUI.h"
#include "fdt/IUICtrl.h"
#include "fdt/IUpdateUI.h"

#include "platform/Proxy.h"

namespace {

class DtmActiveXControlProxy final : public Proxy<IDtmActiveXControl>
{
    using Proxy::Proxy;
    HRESULT Init(BSTR a, BSTR b, IDtm* c, VARIANT_BOOL* d) override { return Call(&Interface::Init, a, b, c, d); }
    HRESULT PrepareToRelease(VARIANT_BOOL* a) override { return Call(&Interface::PrepareToRelease, a); }
};

class UpdateUIProxy final : public Proxy<IUpdateUI>
{
    using Proxy::Proxy;
    HRESULT UpdateUI(std::int32_t a, VARIANT b) override { return Call(&Interface::UpdateUI, a, b); }
};

class AddressSettingUICallbackProxy final : public Proxy<IAddressSettingUICallback>
{
    using Proxy::Proxy;
    HRESULT ClearDtmList() override { return Call(&Interface::ClearDtmList); }
    HRESULT AddDtm(BSTR a, BSTR b, BSTR c, BSTR d, BSTR e) override { return Call(&Interface::AddDtm, a, b, c, d, e); }
};

const ProxyRegistration<DtmActiveXControlProxy, UpdateUIProxy, Proxy<IUICtrl>, Proxy<IInstrumentListUI>,
                        Proxy<IConfigurationUI>, Proxy<IAddressSettingUI>, AddressSettingUICallbackProxy,
                        Proxy<IDTMInformationView>>
    proxies;

} // namespace
