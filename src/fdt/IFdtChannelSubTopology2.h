// The frame application uses this interface to set the addresses of the devices below a channel.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtChannelSubTopology2 : IDispatch
{
    static constexpr GUID iid = u"6359FBF1-D373-4202-90E8-E696C37739D4"_guid;

    virtual HRESULT SetChildrenAddresses(BSTR deviceList, BSTR* newDeviceList) = 0;

protected:
    ~IFdtChannelSubTopology2() = default;
};
