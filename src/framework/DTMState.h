// The states in the life cycle of a DTM. DTMState.cpp defines which transitions and COM calls each state allows.
#pragma once

#include "platform/Text.h"

#include <cstdint>

enum class DTMState : std::int32_t
{
    Up = 0,          // Created, but without a data set.
    NewCreated,      // Has a new data set, but is not connected to the frame application.
    NewEnabled,      // Connected to the frame application, and waiting for IDtm::InitNew() to set the device type.
    ExistingCreated, // Has loaded a data set, but is not connected to the frame application.
    Running,         // Connected to the frame application. The device type is known.
    Configured,      // Running, and has received the user information from the frame application.
    GoingOffline,
    Online,
    GoingOnline,
    Destroyed,
    CommunicationSet, // Offline, but has a communication path to the parent DTM.
    Zombie,           // Ready to be released.
};

// The COM calls that a DTM can receive. Not every call is allowed in every state.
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

// The COM calls that a DTM can make to the frame application. Not every call is allowed in every state.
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

// These functions return false for an invalid enumerator.
bool IsTransitionAllowed(DTMState from, DTMState to);
bool IsAllowed(DTMCondition incomingCall, DTMState state);
bool IsAllowed(DTMOutgoingCondition outgoingCall, DTMState state);

// Returns true if a DTM in this state can communicate through its parent DTM.
bool IsCommunicationState(DTMState state);

// These functions return a name such as "Online" or "IDtm::Config".
Text StateToText(DTMState state);
Text ConditionToText(DTMCondition incomingCall);
Text OutgoingConditionToText(DTMOutgoingCondition outgoingCall);
