// Tells whether the device at the other end is of the expected kind.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    virtual bool IsExpectedDeviceTypeConnected() = 0; // Asks the device. False after any failure.
};
