// Checks whether the connected device has the expected type.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    virtual bool IsExpectedDeviceTypeConnected() = 0; // Sends a command to the device. Returns false on any failure.

    // Must be called after IsExpectedDeviceTypeConnected has returned false. Returns true if a device of another type
    // has responded, and false if no device has responded or if the service does not know the reason.
    virtual bool IsWrongDeviceTypeConnected() const { return false; }
};
