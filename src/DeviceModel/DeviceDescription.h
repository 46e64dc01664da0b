// Describes a device type. Contains the functions that add the device type's parameters, commands and menus to the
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

    // Builds the menus of the user interfaces. Not used if `layoutFile` is set.
    std::function<void(IMenuBuilder&)> buildMenus;
    std::filesystem::path layoutFile{};

    // Called after the functions above. Use it to configure the services, for example with
    // CHARTIdentificationService::SetAcceptAnyDevice.
    std::function<void(IDeviceModel&)> configureServices;
};
