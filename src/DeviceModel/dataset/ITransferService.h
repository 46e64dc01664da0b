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

    // Cancels the current transfer, or the next one if none is running. Check `invokeId` against GetInvokeId() first;
    // this function does not. Thread-safe.
    virtual void Cancel(const Text& invokeId) = 0;

    // Deletes an old cancel request, which would otherwise stop the next transfer. Thread-safe.
    virtual void ClearCancellation() = 0;

    // The id that the frame assigned to the transfer. Thread-safe.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Discards any unapplied changes. Before a download, the user is asked first. Returns false if the user declines;
    // don't start the transfer then.
    virtual bool CheckUnappliedData() = 0;
};
