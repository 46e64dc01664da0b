// The DTM of a HART multiplexer. Towards the frame it is a device, towards the DTMs of the instruments a parent: each
// loop of the multiplexer is a channel.
//
// It lives on the frame's thread. Whatever waits for the multiplexer runs on the command worker, and a thread of its
// own ends the communication. The source files: DTMCoreImpl.cpp answers the frame, DTMCoreLifeCycle.cpp leads from the
// device type to the release, DTMCoreCommands.cpp is the command worker, DTMCoreSettings.cpp reads the files beside the
// library. The DTM's own user interfaces are served by DTMCoreControls.cpp and DTMCoreParameters.cpp (which also
// prints).
//
// A name with a "_" before it is a call from outside, on the frame's thread: _ReadEventLog queues a request, and never
// waits for it. Its other half, HandleReadEventLog, does the work on the command worker.
#pragma once

#include "DeviceModel/BrandingManager.h"
#include "DtmJobs/ChildDTMManager.h"
#include "DtmSpecific/ZorvikMuxDeviceModel.h"
#include "common/Encryptography.h"
#include "core/DeviceIdentity.h"
#include "core/DeviceTypeInterface.h"
#include "core/EditSession.h"
#include "core/EventLogger.h"
#include "core/IProgressCallback.h"
#include "core/MuxEventLog.h"
#include "core/MuxKX20Communication.h"
#include "core/SharedObject.h"
#include "core/Transfers.h"
#include "framework/DTMBase.h"
#include "framework/StateTracker.h"
#include "framework/channels/ChannelCallbackBase.h"
#include "framework/communication/CommunicationProvider.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/data/SlaveAddressInfo.h"
#include "framework/data/StringObject.h"
#include "platform/MessageReceiver.h"
#include "platform/Thread.h"

// The class id of its COM object.
inline constexpr GUID c_dtmCoreClass = u"54B3A71D-C382-4596-8059-8FE67F661B23"_guid;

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
    HRESULT _GetViewData(std::int32_t store, BSTR controls, BSTR* viewData);
    HRESULT _GetParameterDescription(std::int32_t store, std::int32_t parameterId, std::int32_t* kind,
                                     BSTR* controlData);
    HRESULT _SetEngineeringValue(std::int32_t store, std::int32_t parameterId, BSTR value, BSTR* error);
    HRESULT _QueueParameterRequest(std::int32_t store, BSTR requester, std::int32_t parameterId);
    HRESULT _FlushEditRequests(EditRequestKind kind, BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result);
    HRESULT _ManageEditSession(std::int32_t store, std::int32_t kind, BSTR text, VARIANT_BOOL* result);
    HRESULT _GetFunctionId(BSTR functionCall, std::int32_t* store);
    HRESULT _GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout);

    // IUserInteraction
    HRESULT _ShowMessage(FdtMessageType type, BSTR title, BSTR text);
    HRESULT _ShowDialog(FdtMessageType type, BSTR title, BSTR text, FdtMessageButtons buttons,
                        FdtMessageButton defaultButton, FdtPressedButton* answer);

    // IDtmDocumentation
    HRESULT _GetDocumentation(BSTR functionCall, BSTR* documentation);

    // Begin what takes long; the frame hears of its end by the invoke id. False if it is refused.
    // Nobody in this program asks for it.
    bool UploadParameters(const Text& invokeId);
    bool DownloadParameters(const Text& invokeId);
    void CancelUpDownload(const Text& invokeId);
    bool CheckDeviceIdentity(const Text& invokeId); // The user hears the result.

    // IMethodInteraction
    HRESULT _StartMethod(BSTR progId, BSTR method, VARIANT_BOOL* result);
    HRESULT _AbortMethod(VARIANT_BOOL* result);
    HRESULT _SetMethodResponse(BSTR page, VARIANT_BOOL* result);

private:
    // The frame's questions
    GUID Callback_GetClassID() const override { return c_dtmCoreClass; }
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

    // Life
    void Callback_Initialize(const CDeviceType& deviceType) override;
    bool Callback_SetCommunication() override;
    bool Callback_PrepareToReleaseCommunication(bool& signalLater) override;
    bool Callback_PrepareToRelease() override;
    void CreateModel(std::u16string_view name);
    std::vector<IPersistence*> PersistentObjects(); // Data sets have them in this order.
    std::unique_ptr<CZorvikMuxDeviceModel> CreateDeviceModel(const CDeviceTypeInterface& muxType);
    // Of all models. What this one allows is for the user interface to know.
    static constexpr std::uint8_t c_highestShortAddress = 63;
    static bool IsPossible(const CSlaveAddressInfo& address);
    void LinkSlaveAddressWithDeviceModel(); // Which has it as a parameter, and connects to it.
    void CreateChannels();
    void ShutdownCommunication();

    // The steps of the end; "The road of the end" in docs/architecture.md tells who takes them in which order. Any
    // thread. Those with a limit answer false if something is still in a call that the frame serves. It ends behind
    // that call.
    using Limit = std::optional<std::chrono::milliseconds>;
    void DropCommands();     // What runs ends at its next step.
    void AbortConnections(); // Ends every wait for the parent.
    bool StopCommandWorker(Limit longest = std::nullopt);
    bool EndCommunication(Limit longest = std::nullopt); // All of it. On the DTM's thread.

    // The command worker. A request is refused while the DTM ends, and without communication unless it needs none.
    bool QueueCommandFront(CommandRequest request);
    bool QueueCommandBack(CommandRequest request);
    bool StartWorker(const CommandRequest& request);
    void HandleCommand(const CommandRequest& request);
    void DropCommand(const CommandRequest& request); // In place of HandleCommand. Tells whoever waits.
    void CancelMethod();                             // The one that runs.
    void TellControlOfRefusal();
    void OpenWayThrough(); // To the instruments. The user hears if that fails.

    std::u16string_view WaitForDocument(const std::shared_ptr<DocumentationRequest>& request);

    // The request of that name, on the command worker.
    void HandlePrint(DocumentationRequest& request);
    void HandleMethodInteraction(const CommandRequest& request);
    void FinishRestart(); // That a method or a search has left unfinished.
    void HandleConnectMux();
    void HandleCloseConnection();
    void HandleRefreshInstrumentList(std::uint32_t refresh);
    void HandleReadEventLog(std::uint8_t acknowledgedEvent);
    void HandleResetMuxDevice();
    void HandleReportUnavailableChannels();

    // Files beside the library
    void Callback_ConfigureLogging() override;
    void Callback_SetLanguage(std::u16string_view id) override;
    void ReadSettings();
    std::filesystem::path GetUserFile(std::u16string_view element) const; // Empty if it is missing.

    // The DTM's own user interfaces
    void RegisterFunctions();
    Variant Callback_GetItem(std::u16string_view name) override;
    std::optional<Text> GetTextItem(std::u16string_view name);
    bool Callback_SetItem(std::u16string_view name, const VARIANT& value) override;
    HRESULT AnswerFromModel(const SourceLocation& here, BSTR* answer, const std::function<Text(IUIService&)>& work);
    CEditSession::Queue MakeEditQueue();
    void ShowMessage(FdtMessageType type, std::u16string_view titleKey, std::u16string_view textKey); // Any thread.
    Text BuildInstrumentListXml() const;
    void ReportProgress(const Text& text, std::int32_t percent) override;
    void ReportCancelled(const Text& text) override;
    void ReportFinished(const Text& text, bool hasSucceeded) override;

    std::uint8_t GetShortAddress() const;
    static Text MakeTag(const CDeviceType& deviceType, std::uint8_t shortAddress); // As long as the user gives none.

    std::filesystem::path m_libraryFolder;
    CBrandingManager m_branding;
    CEventLogger m_eventLogger;
    struct
    {
        Text logLevel;
        Text logFile;
        Text logTruncate;
        Text eventLogFile;
        Text eventLogTruncate;
        std::uint32_t cyclicTimeInterval = 10000; // Of the online view, in milliseconds.
        std::vector<std::uint8_t> scrambleKey{c_defaultScrambleKey.begin(), c_defaultScrambleKey.end()};
    } m_settings;

    // The data set
    SharedObject<CStringObject> m_tag;
    SharedObject<CSlaveAddressInfo> m_busInformation;
    CChildDTMManager m_children;
    std::vector<CStateTracker::Registration> m_observations;

    // The communication. What stands further up is used by what follows, until its end.
    std::unique_ptr<CDeviceTypeInterface> m_muxType; // Null until the device type is known, like the next one.
    std::array<std::uint32_t, 256> m_channelNumbers;
    CommandWorkerQueue m_commands;
    std::unique_ptr<CJobHandler> m_jobHandler;
    CHartAccessSynchron m_multiplexer;
    CMuxKX20Communication m_communication;
    CCommunicationProvider m_provider;
    std::unique_ptr<CZorvikMuxDeviceModel> m_deviceModel; // Null as m_muxType is.
    std::unique_ptr<CDeviceIdentity> m_identity;          // These three as well.
    std::unique_ptr<CEditSession> m_editSession;
    std::unique_ptr<CTransfers> m_transfers;
    CMuxEventLog m_muxEventLog{m_communication, m_multiplexer, m_eventLogger};
    std::uint32_t m_lastRefresh = 0;                   // Of the instrument list; they count from 1.
    std::atomic<std::uint32_t> m_cancelledRefresh = 0; // This one and all before it are cancelled.
    std::atomic<int> m_openRefreshes = 0;              // Whose end has still to be told.

    std::atomic<bool> m_isShuttingDown = false; // Until the frame is told that the communication can be released.

    bool m_isReleasing = false; // For the DTM's thread alone, like all below.
    bool m_isDocumenting = false;
    Thread m_shutdown;
    std::unique_ptr<MessageReceiver> m_messages; // Of its other threads.
};
