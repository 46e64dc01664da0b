// The frame application uses this interface to scan a channel for devices, and to add or remove child DTMs.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtChannelSubTopology : IDispatch
{
    static constexpr GUID iid = u"036D1484-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT ScanRequest(BSTR scanId, VARIANT_BOOL* result) = 0;
    virtual HRESULT ValidateAddChild(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT ValidateRemoveChild(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT OnAddChild(BSTR systemTag) = 0;
    virtual HRESULT OnRemoveChild(BSTR systemTag) = 0;

protected:
    ~IFdtChannelSubTopology() = default;
};
