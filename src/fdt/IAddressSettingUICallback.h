// The DTM of a serial modem calls these functions to fill the list of DTMs in the address setting control.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IAddressSettingUICallback : IDispatch
{
    static constexpr GUID iid = u"80A283CD-BB06-4BBF-B372-CA48A4A19224"_guid;

    virtual HRESULT ClearDtmList() = 0;
    virtual HRESULT AddDtm(BSTR identity, BSTR address, BSTR tag, BSTR deviceType, BSTR manufacturer) = 0;

protected:
    ~IAddressSettingUICallback() = default;
};
