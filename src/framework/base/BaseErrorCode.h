// The error codes of CBaseException. Do not change the numeric values, because frame applications rely on them.
#pragma once

#include <cstdint>
#include <string_view>

enum class BaseErrorCode : std::uint16_t
{
    NoSpecificCode = 512, // The exception contains its own error text.
    InvalidIndex,
    InvalidConversion,
    OutOfMemory,
    Unknown,
    Internal,
    InvalidStateTransition,
    MissingResource,
    LanguageNotSupported,
    MissingRegistryEntry,
    StreamError, // = 522
    InvalidKey,
    ItemNotFound,
    RejectedByStateMachine,
    InvalidXml,
    NoSchemaPath,
    NotInitialized,
    DataSetLocked,
    FunctionNotFound,
    NotSupported,
    FunctionWithoutActiveX, // = 532
    FunctionWithoutDocumentation,
    ComObjectNotCreated,
    InvalidProgId,
    NoProtocols,
    ControlsStillOpen,
    Busy,
    NotInTopology,
    InterfaceNotSupported,
    ParametersNotAccepted,
    InvalidCommunicationPointer, // = 542
    ObjectNotCreated,
    ThreadNotCreated,
    MissingAttribute,
    InvalidCommunicationReference,
    InvokeIdModified,
    InterfaceNotRegistered,
    ComFailure,
    StandardException,
    InvalidArgument,
    MissingElement, // = 552
    TypeMismatch,
    UnknownType,
    InvalidCommunicationData,
    InformationNotAvailable,
    ProtocolNotSupported,
    InvalidXPath,
    InvalidCharacterInTag,
    UnknownParameter,
    DataSetNotLockable,
    DataSetNotUnlockable, // = 562
    CommunicationError,
    Dpv1Error,
    Timeout,
    ConnectionAborted,
    RequestDenied,
    NoResponse,
    ChannelParametersNotAccepted,
    JobNotFound,
    UnsupportedFdtVersion,
    MissingFile, // = 572
    InvalidSchemaVersion,
    ProtocolSchemaNotFound,
    DeviceTypeNotSupported,
    ScanFailed,
    ChannelProtected,
    NotConnected,
    UnexpectedResponse,
    InsufficientMarshaling,
    UnexpectedFileContent,
    ChannelNotFound, // = 582
    FrameCallFailed,
};

// Returns the built-in English text for an error code, or "_not_found_" for an invalid code.
std::u16string_view GetDefaultErrorText(BaseErrorCode code);
