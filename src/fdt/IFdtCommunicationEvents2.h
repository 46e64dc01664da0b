// Child DTMs can implement this interface to receive the parent DTM's FDT version when they connect.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtCommunicationEvents2 : IDispatch
{
    static constexpr GUID iid = u"7A0AEF6A-A9E7-4673-8F45-01B8AC28F55D"_guid;

    // Newer parent DTMs call this function instead of IFdtCommunicationEvents::OnConnectResponse().
    virtual HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) = 0;

protected:
    ~IFdtCommunicationEvents2() = default;
};
