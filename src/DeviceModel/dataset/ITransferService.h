// Transfers a list of parameters between the device and the data set. Transfers run on the command worker. The
// functions for the cancellation and the invoke id are thread-safe. This program does not start any transfers.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    // Must be called during the initialization. The parameters are transferred in the order in which they were added.
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Stops the running transfer before its next parameter. If no transfer is running, the next transfer stops before
    // its first parameter.
    virtual void Cancel(const Text& invokeId) = 0;
    virtual void ClearCancellation() = 0; // Discards a cancellation that arrived too late.

    // The id by which the frame identifies the transfer.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Checks whether the data set contains changes that have not been applied. Returns true if the transfer may start.
    // In this case, the changes have been discarded.
    virtual bool CheckUnappliedData() = 0;
};
