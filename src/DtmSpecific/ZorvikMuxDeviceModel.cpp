#include "DtmSpecific/ZorvikMuxDeviceModel.h"

#include "DtmSpecific/CommandInitializer.h"
#include "DtmSpecific/CommunicationServiceInitializer.h"
#include "DtmSpecific/DeviceModelServicesInitializer.h"
#include "DtmSpecific/MenuInitializer.h"
#include "DtmSpecific/MethodInitializer.h"
#include "DtmSpecific/ParameterInitializer.h"
#include "DtmSpecific/ZorvikMuxIdentificationService.h"

static DeviceDescription CreateDeviceDescription()
{
    return {
        .createParameters =
            [](IVirtualMemory& store, ICommonServices* services, IOperations* operations) {
                CParameterInitializer(store, services, operations).Initialize();
            },
        .registerCommands = [](CCommandAssembler& assembler,
                               CCommandSelector& selector) { CCommandInitializer(assembler, selector).Initialize(); },
        .addMethods = [](CHARTMethodEnvironment& environment) { CMethodInitializer(environment).Initialize(); },
        .addTransferParameters =
            [](IUploadService& upload, IDownloadService& download) {
                CCommunicationServiceInitializer(upload, download).Initialize();
            },
        .buildMenus = [](IMenuBuilder& menus) { CMenuInitializer(menus).Initialize(); },
        .configureServices = [](IDeviceModel& model) { CDeviceModelServicesInitializer(model).Initialize(); }};
}

CZorvikMuxDeviceModel::CZorvikMuxDeviceModel(CMuxKX20Communication& multiplexer)
    : CHARTDeviceModel(CreateDeviceDescription()),
      m_multiplexer(multiplexer)
{
}

std::unique_ptr<IIdentificationService> CZorvikMuxDeviceModel::Callback_CreateIdentificationService()
{
    return std::make_unique<CZorvikMuxIdentificationService>(m_multiplexer);
}
