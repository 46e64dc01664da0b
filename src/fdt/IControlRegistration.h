// Some third-party DTMs implement this interface instead of IDTMBaseServices. Controls register here to receive
// notifications from the DTM.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IControlRegistration : IDispatch
{
    static constexpr GUID iid = u"EB452898-962E-4299-BFC4-98F4C258DF3D"_guid;

    virtual HRESULT RegisterControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                                    VARIANT_BOOL* result) = 0;
    virtual HRESULT UnregisterControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) = 0;

protected:
    ~IControlRegistration() = default;
};
