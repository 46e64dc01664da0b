// Transfers parameters between the device and the data set. Start transfers only on the command worker thread. Cancel,
// ClearCancellation, SetInvokeId and GetInvokeId are thread-safe.
//
// The DTM does not start any transfers yet.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    // Adds a parameter to all transfers. Call this only during initialization. Parameters are transferred in the order
    // they were added.
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Stops the running transfer before its next parameter, whatever its invoke id is. If no transfer is running, the
    // next one will stop immediately.
    virtual void Cancel(const Text& invokeId) = 0;

    // Call this before each transfer, so that an earlier call to Cancel does not stop it.
    virtual void ClearCancellation() = 0;

    // The id that the frame assigned to the transfer.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer, and start the transfer only if this function returns true.
    //
    // Discards the user's unapplied changes in the data set. A download asks the user first, and returns false if the
    // user wants to keep the changes.
    virtual bool CheckUnappliedData() = 0;
};
