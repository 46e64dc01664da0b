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

    // Cancels the current or next transfer. Does not check `invokeId`, so compare it with GetInvokeId() first.
    // Thread-safe.
    virtual void Cancel(const Text& invokeId) = 0;

    // Undoes Cancel(), so that the next transfer is not cancelled. Thread-safe.
    virtual void ClearCancellation() = 0;

    // The id that identifies the transfer in notifications to the frame. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer to discard changes that the user has not applied. Before a download, asks the user
    // first, and returns false if the user cancels the download.
    virtual bool CheckUnappliedData() = 0;
};
