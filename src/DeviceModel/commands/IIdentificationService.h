// Tells whether the device at the other end is of the expected kind.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    virtual bool IsExpectedDeviceTypeConnected() = 0; // Asks the device. False after any failure.

    // After a "no": whether another device has answered. Else nobody has, or the service cannot tell.
    virtual bool IsOtherDeviceConnected() const { return false; }
};
