// Implemented by each DTM to receive events from the frame application.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtEvents : IDispatch
{
    static constexpr GUID iid = u"036D1478-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT OnChildParameterChanged(BSTR text) = 0;
    virtual HRESULT OnParameterChanged(BSTR ignored1, BSTR ignored2) = 0;

    // The DTM must not change the data set between these two calls, because another client has locked it.
    virtual HRESULT OnLockDataSet(BSTR ignored1, BSTR ignored2) = 0;
    virtual HRESULT OnUnlockDataSet(BSTR ignored1, BSTR ignored2, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtEvents() = default;
};
