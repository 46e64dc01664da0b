// What one kind of device has, as tables that fill the device model.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"

#include <filesystem>

class CCommandAssembler;
class CCommandSelector;
class IMenuBuilder;

struct DeviceDescription
{
    ParameterTable parameters;
    std::function<void(CCommandAssembler&, CCommandSelector&)> commands;

    // What user interfaces show: menus, or else a file with whole layouts.
    std::function<void(IMenuBuilder&)> menus;
    std::filesystem::path layoutFile{};
};
