// The DTM (device driver) of a HART multiplexer. Other DTMs communicate with their instruments through this DTM.

// Threads, and what they execute:
//
//     DTM's thread       calls from the frame application and the user interfaces, such as _StartMethod()
//     command worker     queued requests, such as HandleReadEventLog()
//     shutdown thread    ShutdownCommunication()

// Source files:
//
//     DTMCoreImpl.cpp         child DTMs, and XML documents for the frame
//     DTMCoreLifeCycle.cpp    initialization and shutdown
//     DTMCoreCommands.cpp     the command worker
//     DTMCoreSettings.cpp     settings, log files and languages
//     DTMCoreControls.cpp     instrument list, device methods and event log for the user interfaces
//     DTMCoreParameters.cpp   parameters for the user interfaces, and printing
#pragma once

#include "DeviceModel/BrandingManager.h"
#include "DtmJobs/ChildDTMManager.h"
#include "DtmSpecific/ZorvikMuxDeviceModel.h"
#include "common/Encryptography.h"
#include "core/DeviceIdentityCheck.h"
#include "core/DeviceTypeInterface.h"
#include "core/EditSession.h"
#include "core/EventLogger.h"
#include "core/IProgressCallback.h"
#include "core/MuxEventLog.h"
#include "core/MuxKX20Communication.h"
#include "core/ParameterTransfer.h"
#include "core/ThreadSafeObject.h"
#include "framework/DTMBase.h"
#include "framework/StateTracker.h"
#include "framework/channels/ChannelCallbackBase.h"
#include "framework/communication/CommunicationProvider.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/data/SlaveAddressInfo.h"
#include "framework/data/StringObject.h"
#include "platform/MessageReceiver.h"
#include "platform/Thread.h"

inline constexpr GUID c_dtmCoreClassId = u"54B3A71D-C382-4596-8059-8FE67F661B23"_guid;

class CDTMCoreImpl final : public CDTMBase,
                           private IStateObserver,
                           private CChannelCallbackBase,
                           private IProgressCallback
{
public:
    CDTMCoreImpl();

    bool Initialize(const std::filesystem::path& libraryFolder, IDtm& self) override;
    void Terminate() override;

    // ITavrelAccess
    HRESULT _OpenOnlineHelp(BSTR helpContext);
    HRESULT _GetCachedInstrumentList(BSTR* instrumentList);
    HRESULT _RefreshInstrumentList(VARIANT_BOOL* result);
    HRESULT _CancelRefreshInstrumentList(VARIANT_BOOL* result);
    HRESULT _SetDTMShortAddress(std::int16_t address, VARIANT_BOOL* result);
    HRESULT _GetDTMShortAddress(std::int16_t* address, VARIANT_BOOL* result);
    HRESULT _IsPrivateDialogEnabled(VARIANT_BOOL* enabled);
    HRESULT _ReadEventLog(std::uint8_t acknowledgedEvent, VARIANT_BOOL* result);
    HRESULT _ResetMuxDevice(VARIANT_BOOL* result);

    // ITavrelAccess2
    HRESULT _GetDeviceType(BSTR* deviceType);
    HRESULT _GetDTMShortAddressRange(std::int16_t* lowest, std::int16_t* highest);
    HRESULT _GetEventLogPageType(std::uint32_t* pageType);

    // IParameterAccess
    HRESULT _GetLayoutDescription(BSTR progId, std::int32_t store, BSTR* layout);
    HRESULT _GetViewDataEx(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* viewData);
    HRESULT _GetViewData(std::int32_t store, BSTR listOfControls, BSTR* viewData);
    HRESULT _GetParameterDescription(std::int32_t store, std::int32_t parameterId, std::int32_t* descriptionType,
                                     BSTR* controlData);
    HRESULT _SetEngineeringValue(std::int32_t store, std::int32_t parameterId, BSTR value, BSTR* error);
    HRESULT _QueueParameterRequest(std::int32_t store, BSTR requester, std::int32_t parameterId);
    HRESULT _FlushEditRequests(EditRequestKind kind, BSTR requester, VARIANT_BOOL allRequesters, VARIANT_BOOL* result);
    HRESULT _ManageEditSession(std::int32_t store, std::int32_t requestKind, BSTR argument, VARIANT_BOOL* result);
    HRESULT _GetFunctionId(BSTR functionCall, std::int32_t* storeId);
    HRESULT _GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout);

    // IUserInteraction
    HRESULT _ShowMessage(FdtMessageType type, BSTR title, BSTR text);
    HRESULT _ShowDialog(FdtMessageType type, BSTR title, BSTR text, FdtMessageButtons buttons,
                        FdtMessageButton defaultButton, FdtPressedButton* answer);

    // IDtmDocumentation
    HRESULT _GetDocumentation(BSTR functionCall, BSTR* documentation);

    // Only tests call these functions so far. They return false if the operation cannot be queued. When the operation
    // has finished, the frame application receives the `invokeId`.
    bool UploadParameters(const Text& invokeId);
    bool DownloadParameters(const Text& invokeId);
    void CancelUpDownload(const Text& invokeId);
    bool CheckDeviceIdentity(const Text& invokeId); // Shows the result to the user.

    // IMethodInteraction
    HRESULT _StartMethod(BSTR progId, BSTR method, VARIANT_BOOL* result);
    HRESULT _AbortMethod(VARIANT_BOOL* result);
    HRESULT _SetMethodResponse(BSTR page, VARIANT_BOOL* result);

private:
    // Data for the frame application
    GUID Callback_GetClassID() const override { return c_dtmCoreClassId; }
    Text Callback_GetTag() const override { return m_tag.WriteToXML(); }
    bool Callback_IsDeviceTypeSupported(const CDeviceType& deviceType) override;
    void Callback_FillInformationDocument(CDTMInformationDocument& document) override;
    Text Callback_GetDeviceIdentificationInformation(const CDeviceType& deviceType,
                                                     std::u16string_view protocolId) override;
    void Callback_FillParameterDocument(CDTMParameterDocument& document) override;
    bool Callback_SetParameterDocument(CDTMParameterDocument& document) override;

    // IStateObserver and CChannelCallbackBase
    void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) override;
    bool Callback_ValidateChild(const Text& channelId, CDTMProxy& child, bool isAdded) override;
    void Callback_OnChildChanged(const Text& channelId, CDTMProxy& child, bool isAdded) override;

    // Life cycle
    void Callback_Initialize(const CDeviceType& deviceType) override;
    bool Callback_SetCommunication() override;
    bool Callback_PrepareToReleaseCommunication(bool& signalLater) override;
    bool Callback_PrepareToRelease() override;
    void CreateObjectsForModel(std::u16string_view modelName);
    std::vector<IPersistence*> GetPersistentObjects(); // The parts of the data set, in the order they are saved.
    std::unique_ptr<CZorvikMuxDeviceModel> CreateDeviceModel(const CDeviceTypeInterface& muxType);

    // The highest polling address that any multiplexer model supports. For the current model, use GetMaxShortAddress().
    static constexpr std::uint8_t c_highestShortAddress = 63;
    static bool HasValidAddress(const CSlaveAddressInfo& address);

    // Copies the polling address to m_deviceModel and m_muxHartAccess. Call this whenever the address changes.
    void LinkSlaveAddressWithDeviceModel();
    void CreateChannels();
    void ShutdownCommunication();

    // These functions are used during shutdown (see docs/architecture.md). They are thread-safe, except where noted.
    // The functions with a timeout return false if it expires.
    using Timeout = std::optional<std::chrono::milliseconds>;
    void CancelOnlineCommands(); // Cancels all commands that need the multiplexer, even the running command.
    void AbortConnections();     // Closes all connections without waiting for the parent DTM.
    bool StopCommandWorker(Timeout timeout = std::nullopt);
    bool EnsureCommunicationEnded(Timeout timeout = std::nullopt); // Must be called on the DTM's thread.

    // Returns false if the DTM cannot execute the request, for example while the DTM is offline.
    bool QueueCommandFront(CommandRequest request);
    bool QueueCommandBack(CommandRequest request);
    bool TryStartCommandWorkerFor(const CommandRequest& request);

    void HandleCommand(const CommandRequest& request);
    void DropCommand(const CommandRequest& request); // Notifies the sender that the request will not be executed.
    void CancelMethod();
    void NotifyEventLogViewOfRejection();

    // Lets the multiplexer forward commands to the instruments (AMS mode). Shows an error on failure.
    void SwitchToAMSMode();

    std::u16string_view WaitForDocument(const std::shared_ptr<DocumentationRequest>& request);

    // The command worker thread calls these functions to execute queued requests.
    void HandlePrint(DocumentationRequest& request);
    void HandleMethodInteraction(const CommandRequest& request);

    void WaitForUnfinishedRestart(); // Returns immediately if the multiplexer is not restarting.
    void HandleConnectMux();
    void HandleCloseConnection();
    void HandleRefreshInstrumentList(std::uint32_t refreshNumber);
    void HandleReadEventLog(std::uint8_t acknowledgedEvent);
    void HandleResetMuxDevice();
    void HandleReportUnavailableChannels();

    // Settings
    void Callback_ConfigureLogging() override;
    void Callback_SetLanguage(std::u16string_view id) override;
    void ReadSettings();
    std::filesystem::path GetFilePathFromDtmInfo(std::u16string_view element) const; // Empty if `element` has no path.

    // User interfaces
    void RegisterFunctions();
    Variant Callback_GetItem(std::u16string_view name) override;
    std::optional<Text> GetTextItem(std::u16string_view name);
    bool Callback_SetItem(std::u16string_view name, const VARIANT& value) override;
    HRESULT GetTextFromUIService(const SourceLocation& here, BSTR* result,
                                 const std::function<Text(IUIService&)>& work);
    CEditSession::QueueAccess CreateEditQueueAccess();
    void ShowMessage(FdtMessageType type, std::u16string_view titleKey, std::u16string_view textKey); // Thread-safe.
    Text BuildInstrumentListXml() const;
    void ReportProgress(const Text& text, std::int32_t percent) override;
    void ReportCancelled(const Text& text) override;
    void ReportFinished(const Text& text, bool hasSucceeded) override;

    std::uint8_t GetShortAddress() const;

    // Returns, for example, "Zorvik KX20 Multiplexer [0]".
    static Text MakeDefaultTag(const CDeviceType& deviceType, std::uint8_t shortAddress);

    std::filesystem::path m_installationFolder;
    CBrandingManager m_branding;
    CEventLogger m_eventLogger;
    struct
    {
        Text logLevel;
        Text logFile;
        Text truncateLogOnOpen;
        Text eventLogFile;
        Text truncateEventLog;
        std::uint32_t cyclicReadIntervalMs = 10000; // The time between two updates of the displayed values.
        std::vector<std::uint8_t> allowedMuxFileKey{c_defaultScrambleKey.begin(), c_defaultScrambleKey.end()};
    } m_settings;

    // The data set
    ThreadSafeObject<CStringObject> m_tag;
    ThreadSafeObject<CSlaveAddressInfo> m_slaveAddressInfo;
    CChildDTMManager m_children;
    std::vector<CStateTracker::Registration> m_stateObserverRegistrations;

    // Do not reorder these members: each member may use the members above it, even in its destructor. The unique_ptr
    // members are null until the device type is known.
    std::unique_ptr<CDeviceTypeInterface> m_muxType;
    std::array<std::uint32_t, 256> m_channelLoopNumbers; // Each CChannel keeps a pointer to its element.
    CommandWorkerQueue m_commands;
    std::unique_ptr<CJobHandler> m_jobHandler;
    CHartAccessSynchron m_muxHartAccess;
    CMuxKX20Communication m_communication;
    CCommunicationProvider m_muxConnection;
    std::unique_ptr<CZorvikMuxDeviceModel> m_deviceModel;
    std::unique_ptr<CDeviceIdentityCheck> m_identityCheck;
    std::unique_ptr<CEditSession> m_editSession;
    std::unique_ptr<CParameterTransfer> m_parameterTransfer;
    CMuxEventLog m_muxEventLog{m_communication, m_muxHartAccess, m_eventLogger};

    // Each refresh of the instrument list has a number. Cancelling a refresh also cancels all earlier ones.
    std::uint32_t m_latestRefreshNumber = 0;
    std::atomic<std::uint32_t> m_latestCancelledRefreshNumber = 0;
    std::atomic<int> m_unfinishedRefreshCount = 0;

    // True from Callback_PrepareToReleaseCommunication() until SignalPreparedToReleaseCommunication().
    std::atomic<bool> m_isShuttingDown = false;

    // Only the DTM's thread uses the next three members.
    bool m_isReleasing = false;
    bool m_isWaitingForDocument = false;
    Thread m_shutdownThread;

    std::unique_ptr<MessageReceiver> m_dtmThreadQueue; // Other threads post work for the DTM's thread here.
};
