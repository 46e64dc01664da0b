/*
 * Looks up the device model's identification service and changes one setting on it.
 */
#include "DtmSpecific/DeviceModelServicesInitializer.h"

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/commands/HARTIdentificationService.h"
#include "framework/base/BaseException.h"

void CDeviceModelServicesInitializer::Initialize()
{
    try {
        // The pointer cast yields null for another service type, so that case neither throws nor
        // logs.
        if (auto* const hart = dynamic_cast<CHARTIdentificationService*>(&m_deviceModel.GetIdentificationService()))
            hart->SetAcceptAnyDevice(true);
    } catch (...) {
        LogException({});
    }
}
