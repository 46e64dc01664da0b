// Transfers parameters between the device and the data set. Transfers must run on the command worker thread.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    // Call this only during initialization. Parameters are transferred in the order in which they are added.
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // The next four functions are thread-safe. The frame application identifies each transfer by its `invokeId`.

    // Cancels the current transfer, or the next one if none is running. Does not check `invokeId`: the caller must
    // first make sure that it matches GetInvokeId().
    virtual void Cancel(const Text& invokeId) = 0;

    virtual void ClearCancellation() = 0;
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Discards changes that the user has not applied yet. Call this before every transfer. The download service asks
    // the user first, and returns false if the user cancels.
    virtual bool CheckUnappliedData() = 0;
};
