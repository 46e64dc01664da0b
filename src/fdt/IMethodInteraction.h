// The online user interface calls these functions to run device methods, such as the self-test.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IMethodInteraction : IDispatch
{
    static constexpr GUID iid = u"71CBCEDA-2813-4B89-A42A-5C6A45A381AF"_guid;

    // `result` is VARIANT_FALSE if another device method is already running.
    virtual HRESULT StartMethod(BSTR progId, BSTR methodName, VARIANT_BOOL* result) = 0;
    virtual HRESULT AbortMethod(BSTR unused, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetMethodResponse(BSTR page, VARIANT_BOOL* result) = 0;

protected:
    ~IMethodInteraction() = default;
};
