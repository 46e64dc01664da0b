// What one kind of device has, as tables that fill the device model.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"

#include <filesystem>

class CCommandAssembler;
class CCommandSelector;
class CHARTMethodEnvironment;
class IDeviceModel;
class IDownloadService;
class IMenuBuilder;
class IUploadService;

struct DeviceDescription
{
    ParameterTable parameters;
    std::function<void(CCommandAssembler&, CCommandSelector&)> commands;
    std::function<void(CHARTMethodEnvironment&)> methods;
    std::function<void(IUploadService&, IDownloadService&)> transfers;

    // What user interfaces show: menus, or else a file with whole layouts.
    std::function<void(IMenuBuilder&)> menus;
    std::filesystem::path layoutFile{};

    std::function<void(IDeviceModel&)> services; // What is left to set in them, last of all.
};
