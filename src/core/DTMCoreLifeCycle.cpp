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

// The timeouts below prevent a deadlock during the shutdown. The frame may release the DTM while it is still serving a
// call from one of the DTM's threads, and may not return from that call before the release is complete. The calling
// thread cannot end before the call returns. The shutdown thread must therefore never wait for another thread without a
// timeout.
static constexpr auto c_callTimeout = 2s;
static constexpr auto c_commandTimeout = 3s; // If the running command takes longer, the connections are aborted.

// The functions in this file initialize the DTM when its device type is known, start the communication, and shut it
// down.

// Creates all objects that depend on the multiplexer model. If a data set cannot be loaded, the frame may call this
// function again. The model must then be the same, because the channels of the first model already exist.
void CDTMCoreImpl::Callback_Initialize(const CDeviceType& deviceType)
{
    const Text name = deviceType.GetVerInfo_Name();
    if (!m_muxType)
        InitializeMuxType(name);
    else if (m_muxType->GetName() != name)
        throw CBaseException(u"CDTMCoreImpl::Callback_Initialize", BaseErrorCode::DeviceTypeNotSupported, name);
    if (!m_muxType) return;

    const std::uint8_t address = m_muxType->GetDefaultShortAddress();
    m_busInformation.Change([&](CSlaveAddressInfo& kept) { kept.SetSlaveAddress(address); });
    m_tag.Change([&](CStringObject& kept) { kept.SetValue(MakeDefaultTag(deviceType, address)); });
    LinkSlaveAddressWithDeviceModel();
}

// Creates the objects for the model with this name. If this program does not support the model, only registers the
// DTM's functions, and m_muxType stays null.
void CDTMCoreImpl::InitializeMuxType(std::u16string_view name)
{
    RegisterFunctions();
    std::unique_ptr<CDeviceTypeInterface> muxType = CreateDeviceTypeInterface(name);
    if (!muxType) return;
    m_deviceModel = CreateDeviceModel(*muxType); // If this throws, the frame may try again.
    m_identityCheck = std::make_unique<CDeviceIdentityCheck>(*m_deviceModel, GetUIManager(),
                                                             std::bind_front(&CDTMCoreImpl::ShowMessage, this),
                                                             [this] { HandleCloseConnection(); });
    m_editSession = std::make_unique<CEditSession>(*this, *m_deviceModel, *m_identityCheck, CreateEditRequestQueue());
    m_parameterTransfer = std::make_unique<CParameterTransfer>(*this, *m_deviceModel, m_communication, m_commands);
    m_muxType = std::move(muxType);
    m_jobHandler = m_muxType->CreateJobHandler({.status = GetStatus(),
                                                .notification = GetNotification(),
                                                .communication = m_communication,
                                                .commands = m_commands});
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
    return {&m_tag, &m_busInformation, &m_children, &m_deviceModel->GetPersistenceService().GetPersistence()};
}

std::unique_ptr<CZorvikMuxDeviceModel> CDTMCoreImpl::CreateDeviceModel(const CDeviceTypeInterface& muxType)
{
    auto deviceModel = std::make_unique<CZorvikMuxDeviceModel>(m_communication);
    deviceModel->InitializeWithDTM(*this, m_multiplexer, m_libraryFolder, c_offlineControlProgId,
                                   c_onlineControlProgId);
    for (const std::uint32_t store : {c_offlineStore, c_onlineStore})
        deviceModel->GetParameters()
            .GetVirtualMemory(store)
            .GetPrimitiveParameter(MuxTables::ParameterId(u"long_tag"))
            .SetVisible(muxType.IsHART7());
    IDocumentationService& documentation = deviceModel->GetDocumentationService();
    documentation.CreateStoreDocumentation(c_offlineFunctionId, c_offlineStore, u"DOCUMENTATION_TITLE_OFFLINE",
                                           u"offline section");
    documentation.CreateStoreDocumentation(c_onlineFunctionId, c_onlineStore, u"DOCUMENTATION_TITLE_ONLINE",
                                           u"online section");
    deviceModel->GetUIService().SetBrandingManager(&m_branding);
    deviceModel->GetUIService().SetMaxValueAge(10);
    return deviceModel;
}

void CDTMCoreImpl::LinkSlaveAddressWithDeviceModel()
try {
    if (!m_deviceModel) return;
    IVirtualMemory& dataSet = m_deviceModel->GetParameters().GetVirtualMemory(c_offlineStore);
    const std::uint8_t address = GetShortAddress();
    m_multiplexer.SetAddress(Callback_GetTag(), address);
    dataSet.GetPrimitiveParameter(MuxTables::ParameterId(u"polling_address")).GetValueWrapper().SetData({&address, 1});
} catch (...) {
    LogException(Callback_GetTag());
}

void CDTMCoreImpl::CreateChannels()
{
    for (std::int32_t loop = 0; loop < m_muxType->GetChannelCount(); ++loop) {
        try {
            std::uint32_t& number = m_loopNumbers[static_cast<std::size_t>(loop)];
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
    // While EnsureCommunicationEnded() waits, it serves calls from the frame. Check the flags again, because the frame
    // may have started the shutdown or the release.
    if (m_isShuttingDown || m_isReleasing) throw CBaseException(here, BaseErrorCode::Busy);

    m_muxConnection.Initialize(GetStatus(), GetInterfaceAccess());
    m_multiplexer.SetCommProvider(m_muxConnection);
    m_multiplexer.SetConnectData(Callback_GetTag(), GetShortAddress(), u"");
    m_communication.Initialize({.status = GetStatus(),
                                .notification = GetNotification(),
                                .interfaceAccess = GetInterfaceAccess(),
                                .multiplexer = m_multiplexer,
                                .getPollingAddress = [this] { return GetShortAddress(); },
                                .muxType = *m_muxType},
                               GetFilePathFromDtmInfo(u"HARTDBFile"), GetFilePathFromDtmInfo(u"AllowedMuxFile"),
                               m_settings.scrambleKey);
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
    } catch (...) { // The communication works without these commands.
        LogException(Callback_GetTag());
    }
    return true;
}

// Starts a thread that shuts down the communication. The shutdown must wait for the parent, and the parent runs on the
// thread that calls this function.
bool CDTMCoreImpl::Callback_PrepareToReleaseCommunication(bool& signalLater)
{
    signalLater = true;
    if (m_isShuttingDown) return true;
    m_isShuttingDown = true;
    DropCommands();
    if (m_shutdownThread.IsRunning())
        WaitForObjectPumpingMessages(m_shutdownThread.GetEndedEvent()); // The previous shutdown.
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
    const auto step = [this](auto work) { // If a step fails, continue with the next one.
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

    // SignalPreparedToReleaseCommunication() must be the last notification, and must be sent on the DTM's thread,
    // because the frame may release the DTM during the call. So first wait until the frame has received all other
    // notifications.
    step([&] { WaitUntilFrameNotified(c_callTimeout); });
    m_dtmThreadQueue->Post([this] {
        const ComPtr<IUnknown> self = GetComObject();
        m_isShuttingDown = false;
        GetNotification().SignalPreparedToReleaseCommunication();
    });
    step([&] { ticker->Terminate(); });
}

// Lets the command worker execute the commands that are still in the queue, and ends it. If this takes too long, aborts
// the connections. Otherwise the command worker would wait forever for a parent that does not respond.
bool CDTMCoreImpl::StopCommandWorker(Timeout timeout)
{
    CancelMethod();
    if (m_commands.Stop(true, c_commandTimeout)) return true;
    // Cancel again, because a cancelled method may show one more page and wait for the user.
    CancelMethod();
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
    DropCommands();
    RunAfterServedCalls([this, self = GetComObject()] { StopCommandWorker(); });
    return true;
}

// Frames should end the communication before they release the DTM or connect it to another parent. If the frame has not
// done so, this function ends it.
bool CDTMCoreImpl::EnsureCommunicationEnded(Timeout timeout)
{
    if (m_shutdownThread.IsRunning() && !WaitForObjectPumpingMessages(m_shutdownThread.GetEndedEvent(), timeout))
        return false;
    if (!m_jobHandler) return true;
    DropCommands();
    AbortConnections();
    CancelMethod();
    const bool hasEnded = timeout ? m_commands.Stop(true, timeout) : StopCommandWorker();
    return hasEnded && m_jobHandler->Stop(timeout);
}
