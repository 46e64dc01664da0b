// What one kind of device has, as tables that fill the device model.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"

class CCommandAssembler;
class CCommandSelector;

struct DeviceDescription
{
    ParameterTable parameters;
    std::function<void(CCommandAssembler&, CCommandSelector&)> commands;
};
