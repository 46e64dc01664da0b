// The edit model of the address setting user interface, which belongs to the DTM of a serial modem. The user interface
// lists the DTMs of the devices at the modem. When the user changes an address, the DTM of the modem passes the new
// address to the DTM of the device.
#pragma once

#include "fdt/IAddressSettingAccess.h"
#include "ui/addresssetting/AddressSettingView.h"
#include "ui/framework/EditModelBase.h"

class CAddressSettingEditModel final : public CEditModelBase
{
public:
    // Must be called before Init. `control` is the COM object that owns this model. The DTM calls this object to fill
    // the list.
    void SetControl(IDispatch& control) { m_control = &control; }

    void CreateUI() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;

    // Called by the view. Returns null after Shutdown.
    ComPtr<IAddressSettingAccess> GetAccess() const { return GetDtm().As<IAddressSettingAccess>(); }

    // The DTM calls these functions to fill the list. They have no effect if the list does not exist.
    HRESULT ClearDtmList() const;
    HRESULT AddDtm(const ListedDtm& dtm) const;

private:
    enum Button : int
    {
        Help,
        Close
    };

    bool OnActionEvent(CActionEvent& event) override;
    CAddressSettingView* GetList() const; // Returns null if the list does not exist.

    IDispatch* m_control = nullptr;
};
