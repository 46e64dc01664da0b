// The frame application and the parent DTM use this interface to read and write the parameters of a DTM.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmParameter : IDispatch
{
    static constexpr GUID iid = u"036D147D-387B-11D4-86E1-00E0987270B9"_guid;

    // `parameters` is an XML document that contains the DTM's tag and exported parameters.
    virtual HRESULT GetParameters(BSTR parameterPath, BSTR* parameters) = 0;
    virtual HRESULT SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result) = 0;

protected:
    ~IDtmParameter() = default;
};
