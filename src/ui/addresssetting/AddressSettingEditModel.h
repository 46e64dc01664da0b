// The edit model of the address window, where the user changes the addresses of devices on a serial modem.
#pragma once

#include "fdt/IAddressSettingAccess.h"
#include "ui/addresssetting/AddressSettingView.h"
#include "ui/framework/EditModelBase.h"

class CAddressSettingEditModel final : public CEditModelBase
{
public:
    // Must be called before Init(). `control` is the COM object that owns this model.
    void SetOwnerControl(IDispatch& control) { m_ownerControl = &control; }

    void CreateUI() override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;

    // Returns null after Shutdown().
    ComPtr<IAddressSettingAccess> GetDtmAccess() const { return GetDtm().As<IAddressSettingAccess>(); }

    // The DTM of the serial modem calls these functions. They have no effect if the window is closed.
    HRESULT ClearDtmList() const;
    HRESULT AddDtm(const ListedDtm& dtm) const;

private:
    enum ButtonId : int
    {
        Help,
        Close
    };

    bool OnActionEvent(CActionEvent& event) override;
    CAddressSettingView* GetListView() const; // Returns null if the window is closed.

    // The COM object that owns this model. The DTM calls ClearDtmList() and AddDtm() through this object.
    IDispatch* m_ownerControl = nullptr;
};
