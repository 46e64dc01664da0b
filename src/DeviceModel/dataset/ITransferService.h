// Transfers parameters between the device and the data set. Start transfers only on the command worker thread. Cancel,
// ClearCancellation, SetInvokeId and GetInvokeId are thread-safe.
//
// No part of the DTM starts a transfer yet.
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

    // Cancel stops the running transfer before its next parameter. If no transfer is running, it stops the next one
    // instead. To prevent this, call ClearCancellation before each transfer.
    virtual void Cancel(const Text& invokeId) = 0;
    virtual void ClearCancellation() = 0;

    // The id that the frame assigned to the transfer.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer. Discards the user's unapplied changes in the data set. Returns false if the user
    // wants to keep them. If so, do not start the transfer.
    virtual bool CheckUnappliedData() = 0;
};
