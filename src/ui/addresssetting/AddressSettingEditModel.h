// Lists the DTMs below the one of a serial modem, which fills the list, and has it give them other addresses.
#pragma once

#include "fdt/IAddressSettingAccess.h"
#include "ui/addresssetting/AddressSettingView.h"
#include "ui/framework/EditModelBase.h"

class CAddressSettingEditModel final : public CEditModelBase
{
public:
    // Through which the DTM reaches the list. It owns this model.
    void SetControl(IDispatch& control) { m_control = &control; }

    void CreateUI() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;

    // For the view. Null after Shutdown.
    ComPtr<IAddressSettingAccess> GetAccess() const { return GetDtm().As<IAddressSettingAccess>(); }

    // From the DTM. Without a list nothing happens.
    HRESULT ClearDtmList() const;
    HRESULT AddDtm(const ListedDtm& dtm) const;

private:
    enum Button : int
    {
        Help,
        Close
    };

    bool OnActionEvent(CActionEvent& event) override;
    CAddressSettingView* GetList() const; // Null if it has gone.

    IDispatch* m_control = nullptr;
};
