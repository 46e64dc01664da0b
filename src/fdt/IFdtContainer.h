// The frame application's main interface. DTMs call QueryInterface() on it to get the frame's other interfaces.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtContainer : IDispatch
{
    static constexpr GUID iid = u"036D1487-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetXMLSchemaPath(BSTR* path) = 0;
    virtual HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT SaveRequest(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtContainer() = default;
};
