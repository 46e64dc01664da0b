// Implemented by the frame application to receive the devices found by IFdtChannelScan::ScanRequest().
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IScanIdentificationEvents : IDispatch
{
    static constexpr GUID iid = u"515590B9-5177-474A-9310-708A3E785B2B"_guid;

    virtual HRESULT OnScanResponse(BSTR scanId, BSTR response) = 0;

protected:
    ~IScanIdentificationEvents() = default;
};
