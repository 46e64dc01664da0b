// If the device model uses CHARTIdentificationService, makes this service accept any HART device.
#pragma once

#include "DeviceModel/IInitializer.h"

class IDeviceModel;

class CDeviceModelServicesInitializer final : public IInitializer
{
public:
    explicit CDeviceModelServicesInitializer(IDeviceModel& deviceModel) : m_deviceModel(deviceModel) {}

    void Initialize() override; // Does not throw. Errors are logged.

private:
    IDeviceModel& m_deviceModel;
};
