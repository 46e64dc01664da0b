// Does what the children of a DTM ask of its channels. Each request becomes a job; `result` is true if it was taken,
// and the answer then comes later. `channel` is the number of the channel, null if it has none.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/Variant.h"

#include <cstdint>

class IJobHandlerBase
{
public:
    // The connection to the parent is gone. With `sendAbort` each child hears of it.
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
