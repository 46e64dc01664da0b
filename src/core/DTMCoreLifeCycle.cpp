#include "core/DTMCoreImpl.h"

#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "DtmSpecific/ParameterTable.h"
#include "fdt/IChannelConfiguration.h"
#include "fdt/UserInterfaces.h"
#include "framework/DTMStateMachine.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/channels/Channel.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/data/DeviceType.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/ProgressTicker.h"
#include "framework/frame/UIManager.h"
#include "platform/Apartment.h"
#include "platform/Files.h"

using namespace std::chrono_literals;

// How long to wait for another thread. Without a limit, the two threads could wait for each other forever.
static constexpr auto c_callTimeout = 2s;
static constexpr auto c_commandTimeout = 3s; // How long StopCommandWorker() waits before it aborts the connections.

void CDTMCoreImpl::Callback_Initialize(const CDeviceType& deviceType)
{
    const Text name = deviceType.GetVerInfo_Name();
    // An earlier, failed attempt to load a data set may have set m_muxType already.
    if (!m_muxType)
        CreateObjectsForModel(name);
    else if (m_muxType->GetName() != name)
        // The model cannot change, because the channels for the old model already exist.
        throw CBaseException(u"CDTMCoreImpl::Callback_Initialize", BaseErrorCode::DeviceTypeNotSupported, name);
    if (!m_muxType) return;

    const std::uint8_t address = m_muxType->GetDefaultShortAddress();
    m_slaveAddressInfo.Change([&](CSlaveAddressInfo& kept) { kept.SetSlaveAddress(address); });
    m_tag.Change([&](CStringObject& kept) { kept.SetValue(MakeDefaultTag(deviceType, address)); });
    LinkSlaveAddressWithDeviceModel();
}

void CDTMCoreImpl::CreateObjectsForModel(std::u16string_view modelName)
{
    RegisterFunctions();
    std::unique_ptr<CDeviceTypeInterface> muxType = CreateDeviceTypeInterface(modelName);
    if (!muxType) return;
    // Create these objects before setting m_muxType. If creating them fails, m_muxType stays null, and the next call to
    // Callback_Initialize() tries again.
    m_deviceModel = CreateDeviceModel(*muxType);
    m_identityCheck = std::make_unique<CDeviceIdentityCheck>(*m_deviceModel, GetUIManager(),
                                                             std::bind_front(&CDTMCoreImpl::ShowMessage, this),
                                                             [this] { HandleCloseConnection(); });
    m_editSession = std::make_unique<CEditSession>(*this, *m_deviceModel, *m_identityCheck, CreateEditQueueAccess());
    m_parameterTransfer = std::make_unique<CParameterTransfer>(*this, *m_deviceModel, m_communication, m_commands);
    m_muxType = std::move(muxType);
    m_jobHandler = m_muxType->CreateJobHandler({.dtmStatus = GetStatus(),
                                                .notification = GetNotification(),
                                                .communication = m_communication,
                                                .commandQueue = m_commands});
    m_children.SetMuxType(*m_muxType);
    for (IPersistence* object : GetPersistentObjects())
        GetPersistenceManager().RegisterPersistentObject(*object);

    CStateTracker& states = GetStateMachine().GetStateTracker();
    m_stateObserverRegistrations.push_back(
        states.RegisterTransitionObserver(DTMState::CommunicationSet, DTMState::Configured, *this));
    m_stateObserverRegistrations.push_back(
        states.RegisterTransitionObserver(DTMState::Configured, DTMState::CommunicationSet, *this));
    m_stateObserverRegistrations.push_back(states.RegisterStateObserver(DTMState::ExistingCreated, *this));
    CreateChannels();
}

std::vector<IPersistence*> CDTMCoreImpl::GetPersistentObjects()
{
    return {&m_tag, &m_slaveAddressInfo, &m_children, &m_deviceModel->GetPersistenceService().GetPersistence()};
}

std::unique_ptr<CZorvikMuxDeviceModel> CDTMCoreImpl::CreateDeviceModel(const CDeviceTypeInterface& muxType)
{
    auto deviceModel = std::make_unique<CZorvikMuxDeviceModel>(m_communication);
    deviceModel->InitializeWithDTM(*this, m_muxHartAccess, m_installationFolder, c_offlineControlProgId,
                                   c_onlineControlProgId);
    for (const std::uint32_t store : {c_offlineStoreId, c_onlineStoreId})
        deviceModel->GetParameters()
            .GetVirtualMemory(store)
            .GetPrimitiveParameter(MuxTables::ParameterId(u"long_tag"))
            .SetVisible(muxType.IsHART7());
    IDocumentationService& documentation = deviceModel->GetDocumentationService();
    documentation.CreateStoreDocumentation(c_offlineFunctionId, c_offlineStoreId, u"DOCUMENTATION_TITLE_OFFLINE",
                                           u"offline section");
    documentation.CreateStoreDocumentation(c_onlineFunctionId, c_onlineStoreId, u"DOCUMENTATION_TITLE_ONLINE",
                                           u"online section");
    deviceModel->GetUIService().SetBrandingManager(&m_branding);
    deviceModel->GetUIService().SetMaxValueAge(10);
    return deviceModel;
}

void CDTMCoreImpl::LinkSlaveAddressWithDeviceModel()
try {
    if (!m_deviceModel) return;
    IVirtualMemory& dataSet = m_deviceModel->GetParameters().GetVirtualMemory(c_offlineStoreId);
    const std::uint8_t address = GetShortAddress();
    m_muxHartAccess.SetAddress(Callback_GetTag(), address);
    dataSet.GetPrimitiveParameter(MuxTables::ParameterId(u"polling_address")).GetValueWrapper().SetData({&address, 1});
} catch (...) {
    LogException(Callback_GetTag());
}

void CDTMCoreImpl::CreateChannels()
{
    for (std::int32_t loop = 0; loop < m_muxType->GetChannelCount(); ++loop) {
        try {
            std::uint32_t& number = m_channelLoopNumbers[static_cast<std::size_t>(loop)];
            const Text id = m_children.MakeChannelId(number + 1);
            const ComPtr<IFdtChannel> channel =
                CreateChannel(CChannel::ScanAndCommunication, this, m_jobHandler.get(), this, &number);
            const auto configuration = channel.As<IChannelConfiguration>();
            configuration->SetChannelId(Bstr(id).Get());
            configuration->AddSupportedProtocol(Bstr(c_hartProtocolId).Get(), Bstr(u"HART").Get());
            AddChannel(channel, id);
        } catch (...) {
            LogException(Callback_GetTag());
        }
    }
}

bool CDTMCoreImpl::Callback_SetCommunication()
{
    constexpr auto here = u"CDTMCoreImpl::Callback_SetCommunication";
    if (!m_muxType) throw CBaseException(here, BaseErrorCode::DeviceTypeNotSupported);
    if (m_isShuttingDown || !EnsureCommunicationEnded(c_callTimeout)) throw CBaseException(here, BaseErrorCode::Busy);
    // The frame application may have started to shut down or release the DTM while EnsureCommunicationEnded() was
    // waiting.
    if (m_isShuttingDown || m_isReleasing) throw CBaseException(here, BaseErrorCode::Busy);

    m_muxConnection.Initialize(GetStatus(), GetInterfaceAccess());
    m_muxHartAccess.SetCommProvider(m_muxConnection);
    m_muxHartAccess.SetConnectData(Callback_GetTag(), GetShortAddress(), u"");
    m_communication.Initialize({.status = GetStatus(),
                                .notification = GetNotification(),
                                .interfaceAccess = GetInterfaceAccess(),
                                .multiplexer = m_muxHartAccess,
                                .getPollingAddress = [this] { return GetShortAddress(); },
                                .muxType = *m_muxType},
                               GetFilePathFromDtmInfo(u"HARTDBFile"), GetFilePathFromDtmInfo(u"AllowedMuxFile"),
                               m_settings.allowedMuxFileKey);
    m_jobHandler->Start();
    m_muxConnection.SetConnectionObserver(*m_jobHandler);
    m_deviceModel->GetCommunicationService().SetIsShuttingDown(false);
    m_deviceModel->GetCommunicationService().GetCommunicationOptimizer().Clear();
    m_deviceModel->GetOnlineConsistencyService().SetOnlineDataSetInconsistent();
    m_editSession->DiscardUnsentValues();
    m_identityCheck->ResetResult();
    try {
        QueueCommandFront({.code = CommandRequestCode::ConnectMux});
        QueueCommandBack({.code = CommandRequestCode::ReportUnavailableChannels});
    } catch (...) { // Not fatal: the DTM can communicate without these commands.
        LogException(Callback_GetTag());
    }
    return true;
}

// Shuts down the communication on a separate thread. The DTM's thread must not be blocked, because the parent DTM needs
// the same thread to respond.
bool CDTMCoreImpl::Callback_PrepareToReleaseCommunication(bool& signalLater)
{
    signalLater = true;
    if (m_isShuttingDown) return true;
    m_isShuttingDown = true;
    CancelOnlineCommands();
    // Wait until the previous shutdown has finished.
    if (m_shutdownThread.IsRunning()) WaitForObjectPumpingMessages(m_shutdownThread.GetEndedEvent());
    try {
        m_shutdownThread = Thread([this] { ShutdownCommunication(); });
    } catch (...) {
        m_isShuttingDown = false;
        throw;
    }
    return true;
}

void CDTMCoreImpl::ShutdownCommunication()
{
    const ApartmentScope apartment;
    // Each step must run even if an earlier one has failed, so exceptions are only logged.
    const auto step = [this](auto work) {
        try {
            work();
        } catch (...) {
            LogException(Callback_GetTag());
        }
    };
    const std::unique_ptr<CProgressTicker> ticker = CreateProgressTicker();
    step([&] {
        if (ticker->Initialize(GetNotification(), {}, true))
            ticker->RunProgress(500ms, 10, GetLanguageText(u"DTMCOREIMPL_SHUTDOWN_THREAD"));
    });
    step([&] {
        for (const auto code : {CommandRequestCode::CloseConnection, CommandRequestCode::StopMux})
            m_commands.PushBack(std::make_unique<CommandRequest>(CommandRequest{.code = code}));
        StopCommandWorker(c_callTimeout);
    });
    step([&] { m_jobHandler->Stop(c_callTimeout); });
    step([&] { m_muxConnection.Shutdown(); });
    step([&] {
        m_communication.ClearResetFlag();
        m_communication.CloseConnections();
    });
    step([&] { ticker->Stop(true, c_callTimeout); });
    step([&] { m_muxType->ResetConfiguration(); });

    // After the last notification, the frame application may release the DTM. Deliver all other notifications first,
    // and send the last one on the DTM's thread, where releasing the DTM is safe.
    step([&] { WaitUntilFrameNotified(c_callTimeout); });
    m_dtmThreadQueue->Post([this] {
        const ComPtr<IUnknown> self = GetComObject();
        m_isShuttingDown = false;
        GetNotification().SignalPreparedToReleaseCommunication();
    });
    step([&] { ticker->Terminate(); });
}

bool CDTMCoreImpl::StopCommandWorker(Timeout timeout)
{
    CancelMethod();
    if (m_commands.Stop(true, c_commandTimeout)) return true;
    // Cancelling a device method can start its abort method, which may wait for user input. Cancel that one, too.
    CancelMethod();
    // The running command may be waiting for a parent DTM that never responds.
    AbortConnections();
    return m_commands.Stop(true, timeout);
}

void CDTMCoreImpl::AbortConnections()
{
    m_muxConnection.Shutdown();
    m_communication.AbortConnections();
}

bool CDTMCoreImpl::Callback_PrepareToRelease()
{
    m_isReleasing = true;
    CancelOnlineCommands();
    RunAfterIncomingCalls([this, self = GetComObject()] { StopCommandWorker(); });
    return true;
}

// Ends the communication with the parent DTM, if necessary. Returns false on timeout.
bool CDTMCoreImpl::EnsureCommunicationEnded(Timeout timeout)
{
    if (m_shutdownThread.IsRunning() && !WaitForObjectPumpingMessages(m_shutdownThread.GetEndedEvent(), timeout))
        return false;
    if (!m_jobHandler) return true;
    CancelOnlineCommands();
    AbortConnections();
    CancelMethod();
    const bool hasEnded = timeout ? m_commands.Stop(true, timeout) : StopCommandWorker();
    return hasEnded && m_jobHandler->Stop(timeout);
}
