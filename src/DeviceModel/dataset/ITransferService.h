// Transfers parameters between the device and the data set. Transfers run on the command worker. The functions Cancel,
// ClearCancellation, SetInvokeId and GetInvokeId are thread-safe.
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

    // Cancel() stops the running transfer before its next parameter. If no transfer is running, Cancel() stops the next
    // transfer instead. To prevent this, call ClearCancellation() before each transfer.
    virtual void Cancel(const Text& invokeId) = 0;
    virtual void ClearCancellation() = 0;

    // The id that the frame has given to the transfer.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Discards all changes in the data set that the user has not applied yet. Must be called before a transfer. Returns
    // false if the user wants to keep the changes. In this case, the transfer must not start.
    virtual bool CheckUnappliedData() = 0;
};
