/*
 * Builds the device model in a fixed sequence: parameter stores, communication, identification,
 * transfer services, methods, user interface, export, and finally the device's own parameters,
 * commands and menus. The base class sets the order, and the Callback_ methods of the HART class
 * supply the protocol-specific parts. The services share the two parameter stores through
 * m_parameters and refer to each other by reference or plain pointer, while the model's members
 * own them. Moving a step can therefore hand out an object that does not exist yet.
 */
#include "DeviceModel/DeviceModel.h"

#include "DeviceModel/commands/HARTCommunicationService.h"
#include "DeviceModel/commands/HARTIdentificationService.h"
#include "DeviceModel/dataset/AuditService.h"
#include "DeviceModel/dataset/DownloadService.h"
#include "DeviceModel/dataset/HARTExportService.h"
#include "DeviceModel/dataset/HartUploadService.h"
#include "DeviceModel/dataset/OnlineConsistencyService.h"
#include "DeviceModel/descriptions/MenuBuilder.h"
#include "DeviceModel/descriptions/UIService.h"
#include "DeviceModel/methods/MethodEnvironment.h"
#include "DeviceModel/methods/Operations.h"
#include "DeviceModel/parameters/HARTParameterInitializer.h"
#include "framework/DTMBase.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"

CDeviceModelBase::~CDeviceModelBase() { LogInfo(u"Shutting down Device Model ..."); }

// Each step uses the results of earlier ones, so keep the order. CreateOperations() and
// CreateExportService() report their own failures and rethrow. Such an error is then reported a
// second time here, with the general message.
void CDeviceModelBase::Initialize(std::unique_ptr<CBaseLibraryInterfaces> interfaces, const Text& offlineProgId,
                                  const Text& onlineProgId)
try {
    // Must come first: the steps below and the error report both reach the DTM through
    // m_dtmObjects.
    m_dtmObjects = std::move(interfaces);
    LogInfo(u"Initializing Device Model!");
    CreateCore(offlineProgId, onlineProgId);
    m_communication = Callback_CreateCommunicationService();
    LogInfo(u"Communication is up and running!");
    m_identification = Callback_CreateIdentificationService();
    LogInfo(u"Identification Service is up and running!");
    CreateFDTServices();
    CreateOperations();
    CreateUIService();
    CreateExportService();
    // Runs after all services exist, because it fills the stores, the command tables, the menus
    // and the transfer lists.
    Callback_RunInitializers();
    // All initial values are set, so create the copy that the user edits. It is misleadingly called the "before image".
    m_offlineStore->CreateBeforeImage();
    // Must follow the initializers, or the remembered values would not be the initial ones.
    m_persistence->RememberInitialValues();
    m_onlineConsistency = std::make_unique<COnlineConsistencyService>(
        *m_communication, *m_onlineStore, m_dtmObjects->GetDTMBase()->GetNotification(), *m_dtmObjects->GetUIManager());
    LogInfo(u"Device Model is up and running!");
} catch (...) {
    ReportAndThrow(GetCaughtException(u"CDeviceModelBase::Initialize"), u"Could not create Device Model",
                   u"ERROR_CREATING_DEVICE_MODEL");
}

void CDeviceModelBase::CreateOperations()
try {
    m_operations = Callback_CreateMethodLayer();
    // Passes a plain pointer. m_operations stays the owner. The link is set here because the
    // communication service is created before the method layer.
    m_communication->SetOperations(m_operations.get());
    LogInfo(u"Method Layer is up and ready!");
} catch (...) {
    ReportAndThrow(GetCaughtException(u"CDeviceModelBase::CreateOperations"), u"Could not create operations",
                   u"ERROR_CREATING_OPERATIONS");
}

// Writes the technical text to the log, shows the user a translated message, and then throws. It
// never returns normally. `throw error` throws a copy of type CBaseException, so outer handlers
// cannot catch a more specific type.
void CDeviceModelBase::ReportAndThrow(const CBaseException& error, std::u16string_view logMessage,
                                      std::u16string_view userMessageKey)
{
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, logMessage, error.GetErrorText());
    m_dtmObjects->GetDTMBase()->GetNotification().SignalError(GetLanguageText(userMessageKey));
    throw error;
}

// Creates one store and ties it to the user interface with the given ProgID. The caller becomes
// the owner.
std::unique_ptr<CVirtualMemory> CDeviceModelBase::CreateParameterStore(const Text& name, bool isOnline,
                                                                       const Text& progId)
{
    auto store = std::make_unique<CVirtualMemory>(m_services, name, isOnline);
    store->SetUIManager(m_dtmObjects->GetUIManager());
    store->AddUserInterface(progId);
    return store;
}

void CDeviceModelBase::CreateCore(const Text& offlineProgId, const Text& onlineProgId)
{
    m_onlineStore = CreateParameterStore(u"OnlineParameters", true, onlineProgId);
    LogInfo(u"Diagnosis Parameters are up and running!");
    m_offlineStore = CreateParameterStore(u"OfflineParameters", false, offlineProgId);
    LogInfo(u"Configuration Parameters are up and running!");
    // The stores are registered under an ID, by which one is selected as current. The unique
    // pointers keep the ownership.
    m_parameters.AddVirtualMemory(*m_onlineStore, c_onlineStoreId);
    m_parameters.AddVirtualMemory(*m_offlineStore, c_offlineStoreId);
    // The online store is the current one after start-up.
    m_parameters.SelectVirtualMemory(c_onlineStoreId);
}

void CDeviceModelBase::CreateFDTServices()
{
    CDTMBase& dtm = *m_dtmObjects->GetDTMBase();
    IDTMNotification& notification = dtm.GetNotification();
    // Created before the environment below, which refers to it.
    m_audit = std::make_unique<CAuditService>(m_services, notification);
    m_audit->StartService();
    // This bundle is a local variable and is gone when the function returns, so an override of
    // Callback_CreateUploadService() must not keep a reference to the bundle itself.
    const CUpDownLoadEnvironment environment = {
        .communication = *m_communication,
        .parameters = m_parameters,
        .services = m_services,
        .notification = notification,
        .identification = *m_identification,
        .dtmStatus = *m_dtmObjects->GetDTMStatus(),
        .persistence = *m_dtmObjects->GetPersistenceManager(),
        .audit = *m_audit,
        .container = *m_dtmObjects->GetContainerServices(),
    };
    m_upload = Callback_CreateUploadService(environment);
    m_download = std::make_unique<CDownloadService>(environment);
    // Still has no user interface service at this point. CreateUIService() adds it later.
    m_documentation = std::make_unique<CDocumentationService>(m_services, m_parameters, dtm, *m_communication);
    m_persistence = std::make_unique<CPersistenceService>(m_services, m_parameters, notification);
    LogInfo(u"FDT Services are up and running!");
}

// Without a layout file, the menus are built in code: CMenuBuilder starts here and the device
// description fills it in Callback_RunInitializers(). With a layout file, CUIService gets its path
// instead. Both need the audit service and the operations, so this runs after those have been
// created.
void CDeviceModelBase::CreateUIService()
{
    if (m_description.layoutFile.empty())
        m_ui = std::make_unique<CMenuBuilder>(m_parameters, m_services, *m_audit, m_operations.get());
    else
        m_ui = std::make_unique<CUIService>(m_parameters, m_services, *m_audit, m_operations.get(),
                                            m_description.layoutFile, m_dtmObjects->GetDTMBase()->GetNotification());
    m_documentation->SetUIService(m_ui.get());
    LogInfo(u"UI Service is up and running!");
}

// Has its own handler so that the user is told which part failed.
void CDeviceModelBase::CreateExportService()
try {
    m_export = Callback_CreateExportService();
} catch (...) {
    ReportAndThrow(GetCaughtException(u"CDeviceModelBase::CreateExportService"), u"Could not create Export Service",
                   u"ERROR_CREATING_EXPORT_SERVICE");
}

// Collects the DTM's objects for Initialize(). The HART access comes first, and the rest follows
// the order of the CBaseLibraryInterfaces constructor. Only pointers are kept, so `dtm` and
// `access` must outlive the model.
void CHARTDeviceModel::InitializeWithDTM(CDTMBase& dtm, CHartAccessSynchron& access,
                                         const std::filesystem::path& libraryFolder, const Text& offlineProgId,
                                         const Text& onlineProgId)
{
    Initialize(std::make_unique<CHartBaseLibraryInterfaces>(
                   &access, &dtm, &dtm.GetUIManager(), libraryFolder, &dtm.GetDeviceType(), &dtm.GetContainerServices(),
                   &dtm.GetFunctionManager(), &dtm.GetStatus(), &dtm.GetPersistenceManager()),
               offlineProgId, onlineProgId);
}

CHartAccessSynchron& CHARTDeviceModel::GetHartAccess() const
{
    // The cast to a reference throws std::bad_cast if Initialize() was given a plain
    // CBaseLibraryInterfaces. InitializeWithDTM() always passes the HART variant.
    return *dynamic_cast<CHartBaseLibraryInterfaces&>(*m_dtmObjects).GetHartAccessSynchron();
}

std::unique_ptr<CCommunicationService> CHARTDeviceModel::Callback_CreateCommunicationService()
{
    auto service = std::make_unique<CHARTCommunicationService>(m_parameters, *m_dtmObjects->GetDTMBase(), m_services);
    service->SetBaseLibraryInterfaces(*m_dtmObjects);
    return service;
}

std::unique_ptr<IIdentificationService> CHARTDeviceModel::Callback_CreateIdentificationService()
{
    return std::make_unique<CHARTIdentificationService>(GetHartAccess());
}

std::unique_ptr<IUploadService>
CHARTDeviceModel::Callback_CreateUploadService(const CUpDownLoadEnvironment& environment)
{
    return std::make_unique<CHartUploadService>(environment);
}

// Uses m_audit, so it can run only after CreateFDTServices().
std::unique_ptr<IExportService> CHARTDeviceModel::Callback_CreateExportService()
{
    return std::make_unique<CHARTExportService>(m_services, m_parameters, *m_audit,
                                                m_dtmObjects->GetDTMBase()->GetNotification());
}

std::unique_ptr<IOperations> CHARTDeviceModel::Callback_CreateMethodLayer()
{
    // The method layer needs a communication service that implements IHARTCommunication. With
    // another one the cast throws, and CreateOperations() reports it.
    auto environment = std::make_unique<CHARTMethodEnvironment>(
        dynamic_cast<IHARTCommunication&>(*m_communication), m_communication->GetCommandAssembler(), *m_dtmObjects,
        m_parameters, m_services, *m_identification, m_description.createParameters);
    // Taken before the move, because `environment` is null afterwards. The object itself stays at
    // its address, now owned by the operations, so the methods can still be added through this
    // reference.
    CHARTMethodEnvironment& methodEnvironment = *environment;
    auto operations = std::make_unique<COperations>(std::move(environment));
    m_description.addMethods(methodEnvironment);
    return operations;
}

void CHARTDeviceModel::Callback_RunInitializers()
{
    // Both stores have the same parameters. Pass m_services only for the first store, so that the parameter names are
    // registered only once.
    CHARTParameterInitializer(m_description.createParameters, *m_onlineStore, &m_services, m_operations.get())
        .Initialize();
    CHARTParameterInitializer(m_description.createParameters, *m_offlineStore, nullptr, m_operations.get())
        .Initialize();
    m_description.registerCommands(m_communication->GetCommandAssembler(), m_communication->GetCommandSelector());
    // The cast gives null if the user interface service is not a menu builder, as with a layout
    // file. `buildMenus` is then not called and may be left empty.
    if (auto* menus = dynamic_cast<IMenuBuilder*>(m_ui.get())) m_description.buildMenus(*menus);
    m_description.addTransferParameters(*m_upload, *m_download);
    // Comes last so that the device can adjust services that are already filled.
    m_description.configureServices(*this);
}
