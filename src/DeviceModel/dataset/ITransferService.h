// Transfers parameters between the device and the data set. Start transfers on the command worker thread.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    // Call this during initialization, in the order in which the parameters must be transferred.
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Thread-safe. Stops the running transfer, or else the next one, even if `invokeId` belongs to a different
    // transfer. Compare it with GetInvokeId() first.
    virtual void Cancel(const Text& invokeId) = 0;

    // Thread-safe. Call this before each transfer, or an earlier call to Cancel may stop the new transfer.
    virtual void ClearCancellation() = 0;

    // The id that the frame assigned to the transfer. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer to discard unapplied changes. If this returns false, the user wants to keep them, so
    // do not start the transfer.
    virtual bool CheckUnappliedData() = 0;
};
