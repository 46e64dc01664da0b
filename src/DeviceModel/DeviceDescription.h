// Describes a device type. Each function adds one part of the description to the device model.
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
    CreateParametersFunction createParameters;
    std::function<void(CCommandAssembler&, CCommandSelector&)> registerCommands;
    std::function<void(CHARTMethodEnvironment&)> addMethods;
    std::function<void(IUploadService&, IDownloadService&)> addTransferParameters;

    // The user interfaces show the content of `layoutFile`, or the menus from `buildMenus` if no file is set.
    std::function<void(IMenuBuilder&)> buildMenus;
    std::filesystem::path layoutFile{};

    // Runs at the end of the initialization, for settings such as CHARTIdentificationService::SetAcceptAnyDevice.
    std::function<void(IDeviceModel&)> configureServices;
};
