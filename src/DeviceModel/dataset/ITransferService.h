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

    // Cancels the current transfer, or the next one if none is running. First make sure that `invokeId` matches
    // GetInvokeId(), because this function does not compare them. Thread-safe.
    virtual void Cancel(const Text& invokeId) = 0;

    // Undoes Cancel(). Thread-safe.
    virtual void ClearCancellation() = 0;

    // Identifies the transfer in notifications to the frame application. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Call this before a transfer to discard changes that the user has not applied. Before a download, asks the user
    // first, and returns false if the user cancels the download.
    virtual bool CheckUnappliedData() = 0;
};
