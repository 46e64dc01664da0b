// The states in the life cycle of a DTM. The tables in DTMState.cpp define which state may follow which, and which
// calls the DTM may receive and make in each state.
#pragma once

#include "platform/Text.h"

#include <cstdint>

enum class DTMState : std::int32_t
{
    Up = 0,          // Created, but without a data set.
    NewCreated,      // Has a new data set.
    NewEnabled,      // Connected to the frame, but without a device type.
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

// The calls that a DTM receives. Each of them is allowed only in some states.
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

// The calls that a DTM makes to the frame. Each of them is allowed only in some states.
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

// Return false if an argument is not a value of its enumeration.
bool IsTransitionAllowed(DTMState from, DTMState to);
bool IsAllowed(DTMCondition condition, DTMState state);
bool IsAllowed(DTMOutgoingCondition condition, DTMState state);

// Returns true if the DTM has a communication path to its parent in this state.
bool IsCommunicationState(DTMState state);

// Return the name of the value, or a string that contains "Unknown" if the value does not exist.
Text StateToText(DTMState state);
Text ConditionToText(DTMCondition condition);
Text OutgoingConditionToText(DTMOutgoingCondition condition);
