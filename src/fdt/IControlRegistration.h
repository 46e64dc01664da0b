// Controls use this interface, instead of IDTMBaseServices, to register with some third-party DTMs.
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
