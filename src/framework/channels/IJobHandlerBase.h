// Executes the requests that the DTM's channels receive. Each request becomes a job, which runs on other threads.
//
// If a request is accepted, `result` is set to VARIANT_TRUE, and the response is sent later. `channelNumber` identifies
// the channel that received the request, and is null if the channel has no number.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/Variant.h"

#include <cstdint>

class IJobHandlerBase
{
public:
    // Closes the connections of all child DTMs, and notifies each child DTM if `sendAbort` is true. Must be called when
    // the DTM loses its own connection to the parent, because child DTMs cannot communicate without it.
    virtual void CloseAllConnections(bool sendAbort) = 0;

    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                                   VARIANT_BOOL* result, const std::uint32_t* channelNumber) = 0;
    virtual HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result,
                                      const std::uint32_t* channelNumber) = 0;
    virtual HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result,
                                       const std::uint32_t* channelNumber) = 0;
    virtual HRESULT ScanRequest(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channelNumber) = 0;
    virtual HRESULT ScanRequestWithDocument(BSTR reference, BSTR request, VARIANT_BOOL* result,
                                            const std::uint32_t* channelNumber) = 0;
    virtual HRESULT CancelAction(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channelNumber) = 0;
    virtual HRESULT Abort(BSTR request, const std::uint32_t* channelNumber) = 0;

protected:
    ~IJobHandlerBase() = default;
};
