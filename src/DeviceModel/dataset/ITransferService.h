// Moves a list of parameters between the device and the data set, on the command worker. All else may be called by any
// thread. Nothing in this program starts a transfer.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class ITransferService
{
public:
    virtual ~ITransferService() = default;

    virtual void AddParameter(std::uint32_t parameter) = 0; // At the start. The order stays.

    // The transfer ends before its next parameter. Without one the next transfer does.
    virtual void Cancel(const Text& invokeId) = 0;
    virtual void ForgetCancel() = 0; // That came too late.

    // By which the frame knows the transfer.
    virtual void SetInvokeId(const Text& invokeId) = 0;
    virtual Text GetInvokeId() const = 0;

    // Whether the transfer may begin, though the data set has changes that nobody has applied. They are dropped then.
    virtual bool CheckUnappliedData() = 0;
};
