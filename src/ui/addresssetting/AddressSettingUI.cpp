// The COM control for changing the addresses of devices that are connected through a serial modem.
#include "fdt/IAddressSettingUI.h"
#include "fdt/IAddressSettingUICallback.h"
#include "fdt/UserInterfaces.h"
#include "platform/ComServer.h"
#include "ui/addresssetting/AddressSettingEditModel.h"
#include "ui/framework/FdtActiveXControl.h"

namespace {

struct AddressSettingUI final
    : FdtActiveXControl<CAddressSettingEditModel, IAddressSettingUI, IAddressSettingUICallback>
{
    AddressSettingUI() : FdtActiveXControl(c_addressSettingControlProgId, c_addressSettingLayoutOptions, {638, 536})
    {
        GetModel().SetOwnerControl(static_cast<IUpdateUI&>(*this));
    }

    HRESULT ClearDtmList() override { return GetModel().ClearDtmList(); }
    HRESULT AddDtm(BSTR identity, BSTR address, BSTR tag, BSTR deviceType, BSTR manufacturer) override
    {
        return GetModel().AddDtm(
            {ToText(identity), ToText(address), ToText(tag), ToText(deviceType), ToText(manufacturer)});
    }
};

constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}};
constexpr ComClass c_classes[] = {{u"85193DDF-8929-4CD3-B808-0A30C18CE532"_guid, u"AddressSettingUI Class",
                                   c_addressSettingControlProgId, u"ZorvikSerialCommDTM.AddrSettingUI.1",
                                   CreateObject<AddressSettingUI>, c_values}};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }
