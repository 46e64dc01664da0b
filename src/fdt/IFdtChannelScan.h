// The frame application uses this interface to scan for devices below a channel.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtChannelScan : IDispatch
{
    static constexpr GUID iid = u"64A4310D-F9EE-411D-B4F9-51D3360DF359"_guid;

    // Scans for devices that are connected to the channel, and reports them through IScanIdentificationEvents.
    // `request` is an XML document with the scan settings.
    virtual HRESULT ScanRequest(BSTR scanId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT CancelAction(BSTR scanId, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtChannelScan() = default;
};
