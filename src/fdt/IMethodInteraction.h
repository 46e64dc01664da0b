// Lets the online parameterization control run the methods of a device. StartMethod fails while another method is
// running. The control receives the pages of the method through IUpdateUI.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IMethodInteraction : IDispatch
{
    static constexpr GUID iid = u"71CBCEDA-2813-4B89-A42A-5C6A45A381AF"_guid;

    virtual HRESULT StartMethod(BSTR progId, BSTR method, VARIANT_BOOL* result) = 0;
    virtual HRESULT AbortMethod(BSTR text, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetMethodResponse(BSTR page, VARIANT_BOOL* result) = 0;

protected:
    ~IMethodInteraction() = default;
};
