// Transfers parameters between the device and the data set. Transfers must run on the command worker thread.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    // Must be called during initialization. The parameters are transferred in the order in which they are added.
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Thread-safe. Stops the running transfer, or else the next one, even if `invokeId` belongs to a different
    // transfer. Compare it with GetInvokeId() first.
    virtual void Cancel(const Text& invokeId) = 0;

    // Deletes an old cancel request, which would otherwise stop the next transfer. Thread-safe.
    virtual void ClearCancellation() = 0;

    // The id that the frame assigned to the transfer. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Discards changes that the user has not applied. If the user refuses, returns false, and the transfer must not
    // start.
    virtual bool CheckUnappliedData() = 0;
};
