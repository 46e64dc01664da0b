// The address setting control uses this interface to change the addresses of a serial modem's child DTMs.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IAddressSettingAccess : IDispatch
{
    static constexpr GUID iid = u"80A283CC-BB06-4BBF-B372-CA48A4A19224"_guid;

    virtual HRESULT Reserved7() { return E_NOTIMPL; }
    virtual HRESULT Reserved8() { return E_NOTIMPL; }
    virtual HRESULT RegisterUI(IDispatch* control) = 0; // `control` must implement IAddressSettingUICallback.
    virtual HRESULT ChangeDtmAddress(BSTR identity, std::uint8_t newAddress, BSTR* newTag, std::uint8_t* result) = 0;
    virtual HRESULT OpenOnlineHelp(BSTR topic) = 0;
    virtual HRESULT GetInfoText(BSTR* text) = 0;
    virtual HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) = 0;
    virtual HRESULT ShowMessage(BSTR message) = 0;

protected:
    ~IAddressSettingAccess() = default;
};
