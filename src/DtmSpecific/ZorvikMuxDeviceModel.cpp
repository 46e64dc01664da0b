#include "DtmSpecific/ZorvikMuxDeviceModel.h"

#include "DtmSpecific/CommandInitializer.h"
#include "DtmSpecific/CommunicationServiceInitializer.h"
#include "DtmSpecific/DeviceModelServicesInitializer.h"
#include "DtmSpecific/MenuInitializer.h"
#include "DtmSpecific/MethodInitializer.h"
#include "DtmSpecific/ParameterInitializer.h"
#include "DtmSpecific/ZorvikMuxIdentificationService.h"

static DeviceDescription DescribeMultiplexer()
{
    return {
        .parameters = [](IVirtualMemory& store, ICommonServices* services,
                         IOperations* operations) { CParameterInitializer(store, services, operations).Initialize(); },
        .commands = [](CCommandAssembler& assembler,
                       CCommandSelector& selector) { CCommandInitializer(assembler, selector).Initialize(); },
        .methods = [](CHARTMethodEnvironment& environment) { CMethodInitializer(environment).Initialize(); },
        .transfers =
            [](IUploadService& upload, IDownloadService& download) {
                CCommunicationServiceInitializer(upload, download).Initialize();
            },
        .menus = [](IMenuBuilder& menus) { CMenuInitializer(menus).Initialize(); },
        .services = [](IDeviceModel& model) { CDeviceModelServicesInitializer(model).Initialize(); }};
}

CZorvikMuxDeviceModel::CZorvikMuxDeviceModel(CMuxKX20Communication& multiplexer)
    : CHARTDeviceModel(DescribeMultiplexer()),
      m_multiplexer(multiplexer)
{
}

std::unique_ptr<IIdentificationService> CZorvikMuxDeviceModel::Callback_CreateIdentificationService()
{
    return std::make_unique<CZorvikMuxIdentificationService>(m_multiplexer);
}
