// Checks whether the connected device has the expected type.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    // Returns false if the device has a different type or does not respond.
    virtual bool IsExpectedDeviceTypeConnected() = 0;

    // Call this if IsExpectedDeviceTypeConnected() returned false. Returns true only if a device of another type
    // responded.
    virtual bool IsWrongDeviceTypeConnected() const { return false; }
};
