// The edit model of the address setting user interface of a serial modem. The user can change the addresses of the
// connected devices, and the modem's DTM passes each new address on to the device's DTM.
#pragma once

#include "fdt/IAddressSettingAccess.h"
#include "ui/addresssetting/AddressSettingView.h"
#include "ui/framework/EditModelBase.h"

class CAddressSettingEditModel final : public CEditModelBase
{
public:
    // Must be called before Init. `control` is the COM object that owns this model. The DTM calls `control` to fill the
    // list.
    void SetOwnerControl(IDispatch& control) { m_ownerControl = &control; }

    void CreateUI() override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;

    // The view calls the DTM through this interface. Returns null after Shutdown.
    ComPtr<IAddressSettingAccess> GetDtmAccess() const { return GetDtm().As<IAddressSettingAccess>(); }

    // The DTM calls these functions to fill the list. They have no effect if the list does not exist.
    HRESULT ClearDtmList() const;
    HRESULT AddDtm(const ListedDtm& dtm) const;

private:
    enum ButtonId : int
    {
        Help,
        Close
    };

    bool OnActionEvent(CActionEvent& event) override;
    CAddressSettingView* GetListView() const; // Returns null if the list does not exist.

    IDispatch* m_ownerControl = nullptr;
};
