// The frame application uses this interface to get a channel's function-block data.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtFunctionBlockData : IDispatch
{
    static constexpr GUID iid = u"036D1475-387B-11D4-86E1-00E0987270B9"_guid;

    // Existing frame applications rely on the order of these methods.
    virtual HRESULT UnnamedMethod7(BSTR, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetFunctionBlockData(BSTR, BSTR* functionBlockData) = 0;

protected:
    ~IFdtFunctionBlockData() = default;
};
