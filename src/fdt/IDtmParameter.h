// The frame and the parent DTM use this interface to read and write a DTM's tag and exported parameters. Both are in
// one XML document.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmParameter : IDispatch
{
    static constexpr GUID iid = u"036D147D-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetParameters(BSTR parameterPath, BSTR* parameters) = 0;
    virtual HRESULT SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result) = 0;

protected:
    ~IDtmParameter() = default;
};
