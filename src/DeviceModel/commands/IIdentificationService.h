// Checks whether the connected device has the expected type.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    // Asks the device for its type. Returns false if the type is wrong, or if an error occurs.
    virtual bool IsExpectedDeviceTypeConnected() = 0;

    // Returns true if the last call to IsExpectedDeviceTypeConnected found a device of a different type. Returns false
    // if no device responded.
    virtual bool IsWrongDeviceTypeConnected() const { return false; }
};
