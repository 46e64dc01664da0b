// Checks whether the connected device has the expected type.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    // Sends a command to the device. Returns false if the device has another type, or if any error occurs.
    virtual bool IsExpectedDeviceTypeConnected() = 0;

    // Explains why IsExpectedDeviceTypeConnected has returned false. Returns true if a device of another type has
    // responded. Returns false if no device has responded, or if the reason is unknown.
    virtual bool IsWrongDeviceTypeConnected() const { return false; }
};
