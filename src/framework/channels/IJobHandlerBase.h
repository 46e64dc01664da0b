// Executes the requests that a DTM's channels receive. Each request becomes a job. If the request is accepted, `result`
// is set to VARIANT_TRUE, and the response is sent later. `channel` points to the channel's number, or is null if the
// channel has no number.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/Variant.h"

#include <cstdint>

class IJobHandlerBase
{
public:
    // Closes the connections of all child DTMs, and notifies each child DTM if `sendAbort` is true. Must be called when
    // the parent has aborted the DTM's own connection.
    virtual void CloseAllConnections(bool sendAbort) = 0;

    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                                   VARIANT_BOOL* result, const std::uint32_t* channel) = 0;
    virtual HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result,
                                      const std::uint32_t* channel) = 0;
    virtual HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result,
                                       const std::uint32_t* channel) = 0;
    virtual HRESULT ScanRequest(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channel) = 0;
    virtual HRESULT ScanRequestWithDocument(BSTR reference, BSTR request, VARIANT_BOOL* result,
                                            const std::uint32_t* channel) = 0;
    virtual HRESULT CancelAction(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channel) = 0;
    virtual HRESULT Abort(BSTR document, const std::uint32_t* channel) = 0;

protected:
    ~IJobHandlerBase() = default;
};
