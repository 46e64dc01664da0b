// Lets the identification of a HART device accept any device that answers.
#pragma once

#include "DeviceModel/IInitializer.h"

class IDeviceModel;

class CDeviceModelServicesInitializer final : public IInitializer
{
public:
    explicit CDeviceModelServicesInitializer(IDeviceModel& deviceModel) : m_deviceModel(deviceModel) {}

    void Initialize() override; // Never fails. The log tells of an error.

private:
    IDeviceModel& m_deviceModel;
};
