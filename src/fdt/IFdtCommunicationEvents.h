// A DTM implements this interface to receive the responses to its IFdtCommunication requests.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtCommunicationEvents : IDispatch
{
    static constexpr GUID iid = u"036D1485-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT OnAbort(BSTR communicationReference) = 0;
    virtual HRESULT OnConnectResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) = 0;

protected:
    ~IFdtCommunicationEvents() = default;
};
