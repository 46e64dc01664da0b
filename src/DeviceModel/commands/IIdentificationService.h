// Checks whether the connected device has the expected type.
#pragma once

class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    // Sends a command to the device. Returns false if the device has a different type, or if an error occurs.
    virtual bool IsExpectedDeviceTypeConnected() = 0;

    // Call this if IsExpectedDeviceTypeConnected returns false. Returns true if a device of a different type responded.
    // Returns false if no device responded, or if the reason is unknown.
    virtual bool IsWrongDeviceTypeConnected() const { return false; }
};
