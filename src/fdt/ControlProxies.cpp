// COM proxies for the interfaces of a DTM's controls. The DTM and the frame application call the controls through these
// proxies.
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

// Forwards calls from a DTM or the frame application to a control that belongs to another thread.
// The classes pass their arguments unchanged to Call, and the registration at the end names them
// together with some plain Proxy instances. Init hands the control an IDtm pointer, whose own
// proxy class is in DtmProxies.cpp.
class DtmActiveXControlProxy final : public Proxy<IDtmActiveXControl>
{
    using Proxy::Proxy;
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override
    {
        return Call(&Interface::Init, invokeId, functionCall, dtm, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override { return Call(&Interface::PrepareToRelease, result); }
};

class UpdateUIProxy final : public Proxy<IUpdateUI>
{
    using Proxy::Proxy;
    // The codes are those in DtmNotification.h, and they decide how the text is read. For example,
    // 100 comes with a parameter id, but 140 with a percentage.
    HRESULT UpdateUI(std::int32_t notificationCode, VARIANT notificationText) override
    {
        return Call(&Interface::UpdateUI, notificationCode, notificationText);
    }
};

class AddressSettingUICallbackProxy final : public Proxy<IAddressSettingUICallback>
{
    using Proxy::Proxy;
    HRESULT ClearDtmList() override { return Call(&Interface::ClearDtmList); }
    HRESULT AddDtm(BSTR identity, BSTR address, BSTR tag, BSTR deviceType, BSTR manufacturer) override
    {
        return Call(&Interface::AddDtm, identity, address, tag, deviceType, manufacturer);
    }
};

// Four interfaces use Proxy directly, without a derived class. If one of them gets a method to
// forward, it needs a class like those above, and that class must replace the Proxy entry here.
const ProxyRegistration<DtmActiveXControlProxy, UpdateUIProxy, Proxy<IUICtrl>, Proxy<IInstrumentListUI>,
                        Proxy<IConfigurationUI>, Proxy<IAddressSettingUI>, AddressSettingUICallbackProxy,
                        Proxy<IDTMInformationView>>
    proxies;

} // namespace
