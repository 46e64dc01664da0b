// Implemented by each DTM to receive events from the frame. Our DTMs ignore `first` and `second`.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtEvents : IDispatch
{
    static constexpr GUID iid = u"036D1478-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT OnChildParameterChanged(BSTR text) = 0;
    virtual HRESULT OnParameterChanged(BSTR first, BSTR second) = 0;
    // The frame calls OnLockDataSet() when the data set is locked outside the DTM, and OnUnlockDataSet() when the lock
    // is released. The DTM must not change the data set in between.
    virtual HRESULT OnLockDataSet(BSTR first, BSTR second) = 0;
    virtual HRESULT OnUnlockDataSet(BSTR first, BSTR second, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtEvents() = default;
};
