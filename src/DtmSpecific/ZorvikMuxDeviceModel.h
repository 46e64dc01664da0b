// The device model of the multiplexer: its parameters, commands, device methods and menus.
#pragma once

#include "DeviceModel/DeviceModel.h"

class CMuxKX20Communication;

class CZorvikMuxDeviceModel final : public CHARTDeviceModel
{
public:
    explicit CZorvikMuxDeviceModel(CMuxKX20Communication& multiplexer);

private:
    std::unique_ptr<IIdentificationService> Callback_CreateIdentificationService() override;

    CMuxKX20Communication& m_multiplexer;
};
