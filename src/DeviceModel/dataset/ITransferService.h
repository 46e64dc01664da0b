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

    // Cancels the current transfer, or the next one if none is running. Does not check `invokeId`, so compare it with
    // GetInvokeId() first. Thread-safe.
    virtual void Cancel(const Text& invokeId) = 0;

    // Discards an earlier request to cancel, which would otherwise cancel the next transfer. Thread-safe.
    virtual void ClearCancellation() = 0;

    // The frame's id for the transfer. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer, to discard changes that the user has not applied. Before a download, the user is
    // asked first. Returns false if the user clicks Cancel; do not start the download then.
    virtual bool CheckUnappliedData() = 0;
};
