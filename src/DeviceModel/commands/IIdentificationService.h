// Checks whether the connected device has the expected type.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    // Asks the device for its type. Returns false if it is the wrong type or cannot be read.
    virtual bool IsExpectedDeviceTypeConnected() = 0;

    // Call this after IsExpectedDeviceTypeConnected has returned false. Returns true if a device of a different type
    // responded, and false if there was no response or the service cannot tell.
    virtual bool IsWrongDeviceTypeConnected() const { return false; }
};
