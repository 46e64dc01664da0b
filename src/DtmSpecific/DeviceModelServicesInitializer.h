// Makes CHARTIdentificationService accept any HART device. Has no effect if the device model uses a different
// identification service.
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
