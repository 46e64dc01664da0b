// The online parameterization control uses this interface to run a device method, such as the self-test. The device
// method shows messages and asks the user questions through IUpdateUI.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IMethodInteraction : IDispatch
{
    static constexpr GUID iid = u"71CBCEDA-2813-4B89-A42A-5C6A45A381AF"_guid;

    // Only one device method can run at a time. If another one is running, `result` is VARIANT_FALSE.
    virtual HRESULT StartMethod(BSTR progId, BSTR methodName, VARIANT_BOOL* result) = 0;
    virtual HRESULT AbortMethod(BSTR unused, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetMethodResponse(BSTR page, VARIANT_BOOL* result) = 0;

protected:
    ~IMethodInteraction() = default;
};
