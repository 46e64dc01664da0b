// The frame application uses this interface to get a description of the DTM and its device types.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmInformation : IDispatch
{
    static constexpr GUID iid = u"036D147F-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetInformation(BSTR* information) = 0;

protected:
    ~IDtmInformation() = default;
};
