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

    // Thread-safe. Stops any running transfer, or the next one if none is running. This function does not check
    // `invokeId`, so compare it with GetInvokeId() first.
    virtual void Cancel(const Text& invokeId) = 0;

    // Thread-safe. Call this before each transfer, so that an earlier call to Cancel does not stop it.
    virtual void ClearCancellation() = 0;

    // The id that the frame assigned to the transfer. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer to discard the user's unapplied changes. If the user refuses, returns false, and the
    // transfer must not start.
    virtual bool CheckUnappliedData() = 0;
};
