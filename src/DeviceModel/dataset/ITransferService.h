// Transfers parameters between the device and the data set. Transfers run on the command worker. The functions that
// cancel or identify a transfer are thread-safe.
//
// The multiplexer DTM supports transfers, but no code starts one yet.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    // Adds a parameter to the list of parameters to transfer. Must be called during the initialization. The parameters
    // are transferred in the order in which they were added.
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Stops the running transfer before its next parameter. If no transfer is running, the next transfer stops before
    // its first parameter.
    virtual void Cancel(const Text& invokeId) = 0;
    virtual void ClearCancellation() = 0; // Call it before a transfer, in case the last one was cancelled too late.

    // The id that the frame has given to the transfer.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Must be called before a transfer, because the data set may contain changes that the user has not applied yet.
    // Returns true if the transfer may start. The unapplied changes have then been discarded.
    virtual bool CheckUnappliedData() = 0;
};
