// An optional interface of child DTMs. Newer parent DTMs call OnConnectResponse2() instead of
// IFdtCommunicationEvents::OnConnectResponse() to send their FDT version together with the response.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtCommunicationEvents2 : IDispatch
{
    static constexpr GUID iid = u"7A0AEF6A-A9E7-4673-8F45-01B8AC28F55D"_guid;

    virtual HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) = 0;

protected:
    ~IFdtCommunicationEvents2() = default;
};
