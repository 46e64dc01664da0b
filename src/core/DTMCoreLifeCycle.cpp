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

// A frame may begin the release inside any call that it serves, and wait there for the signal that ends it: whoever
// made that call cannot end before. It gets this time, and first another one to end by itself.
static constexpr auto c_longestCall = 2s;
static constexpr auto c_longestCommand = 3s;

// From the device type to the release.

void CDTMCoreImpl::Callback_Initialize(const CDeviceType& deviceType)
{
    const Text name = deviceType.GetVerInfo_Name();
    if (!m_muxType)
        CreateModel(name);
    else if (m_muxType->GetName() != name) // A new try after a broken data set; the channels know this model.
        throw CBaseException(u"CDTMCoreImpl::Callback_Initialize", BaseErrorCode::DeviceTypeNotSupported, name);
    if (!m_muxType) return;

    const std::uint8_t address = m_muxType->GetDefaultShortAddress();
    m_busInformation.Change([&](CSlaveAddressInfo& kept) { kept.SetSlaveAddress(address); });
    m_tag.Change([&](CStringObject& kept) { kept.SetValue(MakeTag(deviceType, address)); });
    LinkSlaveAddressWithDeviceModel();
}

// Does nothing for a device type that is no multiplexer of ours.
void CDTMCoreImpl::CreateModel(std::u16string_view name)
{
    RegisterFunctions();
    std::unique_ptr<CDeviceTypeInterface> muxType = CreateDeviceTypeInterface(name);
    if (!muxType) return;
    m_deviceModel = CreateDeviceModel(*muxType); // After a failure the frame may try again.
    m_identity = std::make_unique<CDeviceIdentity>(*m_deviceModel, GetUIManager(),
                                                   std::bind_front(&CDTMCoreImpl::ShowMessage, this),
                                                   [this] { HandleCloseConnection(); });
    m_editSession = std::make_unique<CEditSession>(*this, *m_deviceModel, *m_identity, MakeEditQueue());
    m_transfers = std::make_unique<CTransfers>(*this, *m_deviceModel, m_communication, m_commands);
    m_muxType = std::move(muxType);
    m_jobHandler = m_muxType->CreateJobHandler({.status = GetStatus(),
                                                .notification = GetNotification(),
                                                .communication = m_communication,
                                                .commands = m_commands});
    m_children.SetMuxType(*m_muxType);
    for (IPersistence* object : PersistentObjects())
        GetPersistenceManager().RegisterPersistentObject(*object);

    CStateTracker& states = GetStateMachine().GetStateTracker();
    m_observations.push_back(
        states.RegisterTransitionObserver(DTMState::CommunicationSet, DTMState::Configured, *this));
    m_observations.push_back(
        states.RegisterTransitionObserver(DTMState::Configured, DTMState::CommunicationSet, *this));
    m_observations.push_back(states.RegisterStateObserver(DTMState::ExistingCreated, *this));
    CreateChannels();
}

std::vector<IPersistence*> CDTMCoreImpl::PersistentObjects()
{
    return {&m_tag, &m_busInformation, &m_children, &m_deviceModel->GetPersistenceService().GetPersistence()};
}

std::unique_ptr<CZorvikMuxDeviceModel> CDTMCoreImpl::CreateDeviceModel(const CDeviceTypeInterface& muxType)
{
    auto deviceModel = std::make_unique<CZorvikMuxDeviceModel>(m_communication);
    deviceModel->InitializeWithDTM(*this, m_multiplexer, m_libraryFolder, c_offlineControl, c_onlineControl);
    for (const std::uint32_t store : {c_offlineStore, c_onlineStore})
        deviceModel->GetParameters()
            .GetVirtualMemory(store)
            .GetPrimitiveParameter(MuxTables::ParameterId(u"long_tag"))
            .SetVisible(muxType.IsHART7());
    IDocumentationService& documentation = deviceModel->GetDocumentationService();
    documentation.CreateStoreDocumentation(c_offlineFunction, c_offlineStore, u"DOCUMENTATION_TITLE_OFFLINE",
                                           u"offline section");
    documentation.CreateStoreDocumentation(c_onlineFunction, c_onlineStore, u"DOCUMENTATION_TITLE_ONLINE",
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
    ReportException(Callback_GetTag());
}

void CDTMCoreImpl::CreateChannels()
{
    for (std::int32_t loop = 0; loop < m_muxType->GetChannelCount(); ++loop) {
        try {
            std::uint32_t& number = m_channelNumbers[static_cast<std::size_t>(loop)];
            const Text id = m_children.MakeChannelId(number + 1);
            const ComPtr<IFdtChannel> channel = CreateChannel(CChannel::Scan, this, m_jobHandler.get(), this, &number);
            const auto configuration = channel.As<IChannelConfiguration>();
            configuration->SetChannelId(Bstr(id).Get());
            configuration->AddSupportedProtocol(Bstr(c_hartProtocolId).Get(), Bstr(u"HART").Get());
            AddChannel(channel, id);
        } catch (...) {
            ReportException(Callback_GetTag());
        }
    }
}

bool CDTMCoreImpl::Callback_SetCommunication()
{
    constexpr auto here = u"CDTMCoreImpl::Callback_SetCommunication";
    if (!m_muxType) throw CBaseException(here, BaseErrorCode::DeviceTypeNotSupported);
    if (m_isShuttingDown || !EndCommunication(c_longestCall)) throw CBaseException(here, BaseErrorCode::Busy);
    if (m_isShuttingDown || m_isReleasing) throw CBaseException(here, BaseErrorCode::Busy); // The frame was served.

    m_provider.Initialize(GetStatus(), GetInterfaceAccess());
    m_multiplexer.SetCommProvider(m_provider);
    m_multiplexer.SetConnectData(Callback_GetTag(), GetShortAddress(), u"");
    m_communication.Initialize({.status = GetStatus(),
                                .notification = GetNotification(),
                                .parent = GetInterfaceAccess(),
                                .multiplexer = m_multiplexer,
                                .pollingAddress = [this] { return GetShortAddress(); },
                                .muxType = *m_muxType},
                               GetUserFile(u"HARTDBFile"), GetUserFile(u"AllowedMuxFile"), m_settings.scrambleKey);
    m_jobHandler->Start();
    m_provider.SetConnectionObserver(*m_jobHandler);
    m_deviceModel->GetCommunicationService().SetIsEnding(false);
    m_deviceModel->GetCommunicationService().GetCommunicationOptimizer().Clear();
    m_deviceModel->GetOnlineConsistencyService().SetOnlineDataSetInconsistent();
    m_editSession->DiscardEntries();
    m_identity->Forget();
    try {
        QueueCommandFront({.code = CommandRequestCode::ConnectMux});
        QueueCommandBack({.code = CommandRequestCode::ReportUnavailableChannels});
    } catch (...) { // There is communication all the same.
        ReportException(Callback_GetTag());
    }
    return true;
}

// The end of the communication. The parent lives on this thread, so another one has to wait for it.
bool CDTMCoreImpl::Callback_PrepareToReleaseCommunication(bool& signalLater)
{
    signalLater = true;
    if (m_isShuttingDown) return true;
    m_isShuttingDown = true;
    DropCommands();
    if (m_shutdown.IsRunning()) WaitForObjectPumpingMessages(m_shutdown.Ended()); // Of the last communication.
    try {
        m_shutdown = Thread([this] { ShutdownCommunication(); });
    } catch (...) {
        m_isShuttingDown = false;
        throw;
    }
    return true;
}

void CDTMCoreImpl::ShutdownCommunication()
{
    const ApartmentScope apartment;
    const auto step = [this](auto work) { // One that fails must not keep the DTM from its end.
        try {
            work();
        } catch (...) {
            ReportException(Callback_GetTag());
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
        StopCommandWorker(c_longestCall);
    });
    step([&] { m_jobHandler->Stop(c_longestCall); });
    step([&] { m_provider.Shutdown(); });
    step([&] {
        m_communication.ClearResetFlag();
        m_communication.CloseConnections();
    });
    step([&] { ticker->Stop(true, c_longestCall); });
    step([&] { m_muxType->ResetConfiguration(); });

    // The end is told last, and not from here: the frame may release everything when it hears of it.
    step([&] { WaitUntilTold(c_longestCall); });
    m_messages->Post([this] {
        const ComPtr<IUnknown> self = GetObject();
        m_isShuttingDown = false;
        GetNotification().SignalPreparedToReleaseCommunication();
    });
    step([&] { ticker->Terminate(); });
}

// What is queued is still handled. A parent that does not answer would hold the worker for ever.
bool CDTMCoreImpl::StopCommandWorker(Limit longest)
{
    CancelMethod();
    if (m_commands.Stop(true, c_longestCommand)) return true;
    CancelMethod(); // Its end may have pages, too.
    AbortConnections();
    return m_commands.Stop(true, longest);
}

void CDTMCoreImpl::AbortConnections()
{
    m_provider.Shutdown();
    m_communication.AbortConnections();
}

bool CDTMCoreImpl::Callback_PrepareToRelease()
{
    m_isReleasing = true;
    DropCommands();
    AfterServedCalls([this, self = GetObject()] { StopCommandWorker(); });
    return true;
}

// The frame may let go of a DTM that still communicates, or give it another communication.
bool CDTMCoreImpl::EndCommunication(Limit longest)
{
    if (m_shutdown.IsRunning() && !WaitForObjectPumpingMessages(m_shutdown.Ended(), longest)) return false;
    if (!m_jobHandler) return true;
    DropCommands();
    AbortConnections();
    CancelMethod();
    const bool hasEnded = longest ? m_commands.Stop(true, longest) : StopCommandWorker();
    return hasEnded && m_jobHandler->Stop(longest);
}
