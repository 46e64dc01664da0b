// Child DTMs use this interface to communicate with their devices.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtCommunication : IDispatch
{
    static constexpr GUID iid = u"039ECFC4-9CA8-44E6-944D-B37F288A34D8"_guid;

    virtual HRESULT Abort(BSTR request) = 0;

    // `callback` receives the responses to all requests of this connection.
    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                                   VARIANT_BOOL* result) = 0;
    virtual HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetSupportedProtocols(BSTR* protocols) = 0;

    // Our channels do not support sequences of requests, so these functions always set `result` to VARIANT_FALSE.
    virtual HRESULT SequenceBegin(BSTR, VARIANT_BOOL* result) = 0;
    virtual HRESULT SequenceStart(BSTR, VARIANT_BOOL* result) = 0;
    virtual HRESULT SequenceEnd(BSTR, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtCommunication() = default;
};
