// A DTM uses this interface to ask the frame application to open or close one of the DTM's controls.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtActiveX : IDispatch
{
    static constexpr GUID iid = u"5959F485-2C51-4A55-80A7-DD3C45D8BAF2"_guid;

    virtual HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) = 0;
    virtual HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtActiveX() = default;
};
