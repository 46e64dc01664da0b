// The life cycle of a DTM, and what it allows: which state may follow which, which call of the frame may run in which
// state, and which call the DTM may make to the frame.
#pragma once

#include "platform/Text.h"

#include <cstdint>

enum class DTMState : std::int32_t
{
    Up = 0,          // Just made, without a data set.
    NewCreated,      // Has a new data set.
    NewEnabled,      // Knows its frame, too, but not its device type.
    ExistingCreated, // Has a loaded data set.
    Running,
    Configured,
    GoingOffline,
    Online,
    GoingOnline,
    Destroyed,
    CommunicationSet,
    Zombie, // Ready to be released.
};

// The calls that the DTM receives.
enum class DTMCondition : std::int32_t
{
    PersistInitNew = 0,
    PersistLoad,
    PersistSave,
    Environment,
    InitNew,
    Config,
    SetCommunication,
    ReleaseCommunication,
    PrepareToDelete,
    PrepareToRelease,
    SetLanguage,
    InvokeFunctionRequest,
    PrepareToReleaseCommunication,
    PrivateDialogEnabled,
    GetFunctions,
    DtmActiveXInformation,
    DtmApplication,
    DtmChannel,
    DtmDocumentation,
    DtmDiagnosis,
    DtmInformation,
    DtmImportExport,
    DtmOnlineDiagnosis,
    DtmOnlineParameter,
    DtmParameter,
    FdtCommunicationEvents,
    FdtEvents,
    FdtChannel,
    FdtChannelActiveXInformation,
    OnAddChild,
    OnRemoveChild,
    SubTopologyScanRequest,
    ValidateAddChild,
    ValidateRemoveChild,
    Abort,
    ConnectRequest,
    DisconnectRequest,
    TransactionRequest,
    GetSupportedProtocols,
    SequenceBegin,
    SequenceStart,
    SequenceEnd,
    FdtFunctionBlockData,
    Environment2,
    SetSystemGuiLabel,
    DtmInformation2,
    DtmHardwareIdentification,
    FdtCommunicationEvents2,
    SetChildrenAddresses,
    ScanRequest,
    CancelAction,
    InstanceGetItemList,
    InstanceRead,
    InstanceWrite,
    DeviceCancelRequest,
    DeviceItemListRequest,
    DeviceReadRequest,
    DeviceWriteRequest,
};

// The calls that the DTM makes to the frame application.
enum class DTMOutgoingCondition : std::int32_t
{
    GetXMLSchemaPath = 0,
    LockDataSet,
    SaveRequest,
    UnlockDataSet,
    OnApplicationClosed,
    OnDownloadFinished,
    OnErrorMessage,
    OnFunctionChanged,
    OnChannelFunctionChanged,
    OnInvokedFunctionFinished,
    OnNavigation,
    OnOnlineStateChanged,
    OnParameterChanged,
    OnPreparedToRelease,
    OnPreparedToReleaseCommunication,
    OnPrint,
    OnProgress,
    OnScanResponse,
    OnUploadFinished,
    DtmAuditTrailEvents,
    FdtActiveX,
    FdtActiveX2,
    FdtBulkData,
    FdtDialog,
    FdtTopology,
    OnItemListResponse,
    OnDeviceItemListChanged,
    OnReadResponse,
    OnWriteResponse,
    InstanceDataAccessEvents,
};

// Anything outside the tables is not allowed and has a text that says so.
bool IsTransitionAllowed(DTMState from, DTMState to);
bool IsAllowed(DTMCondition condition, DTMState state);
bool IsAllowed(DTMOutgoingCondition condition, DTMState state);

// A communication path to the parent exists.
bool IsCommunicationState(DTMState state);

Text StateToText(DTMState state);
Text ConditionToText(DTMCondition condition);
Text OutgoingConditionToText(DTMOutgoingCondition condition);
