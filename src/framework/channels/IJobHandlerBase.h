// Executes the requests that the DTM's channels receive.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/Variant.h"

#include <cstdint>

class IJobHandlerBase
{
public:
    // If `sendAbort` is true, notifies the child DTMs.
    virtual void CloseAllConnections(bool sendAbort) = 0;

    // Sets `*result` to VARIANT_TRUE if the request is accepted. `channelNumber` is null if the channel has no number.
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
