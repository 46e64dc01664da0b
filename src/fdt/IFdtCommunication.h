// Communication with a device. A channel serves it to the DTMs below, and a DTM calls that of the channel above. The
// requests are only queued; their answers come through the callback that ConnectRequest brings.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtCommunication : IDispatch
{
    static constexpr GUID iid = u"039ECFC4-9CA8-44E6-944D-B37F288A34D8"_guid;

    virtual HRESULT Abort(BSTR request) = 0;
    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                                   VARIANT_BOOL* result) = 0;
    virtual HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetSupportedProtocols(BSTR* protocols) = 0;
    // Sequences of requests: known by name only, and refused by our channels.
    virtual HRESULT SequenceBegin(BSTR, VARIANT_BOOL* result) = 0;
    virtual HRESULT SequenceStart(BSTR, VARIANT_BOOL* result) = 0;
    virtual HRESULT SequenceEnd(BSTR, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtCommunication() = default;
};
