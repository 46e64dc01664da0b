// Describes a device type: its parameters, commands, methods and menus. Each function adds one of these parts to the
// device model.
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

    // Define the content of the user interfaces. If `layoutFile` is set, the content comes from this file, and
    // `buildMenus` is not called.
    std::function<void(IMenuBuilder&)> buildMenus;
    std::filesystem::path layoutFile{};

    // Called last. Can change the settings of services, such as CHARTIdentificationService::SetAcceptAnyDevice.
    std::function<void(IDeviceModel&)> configureServices;
};
