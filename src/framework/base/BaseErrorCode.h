// What can go wrong. Peers and log readers know the numbers.
#pragma once

#include <cstdint>
#include <string_view>

enum class BaseErrorCode : std::uint16_t
{
    None = 512, // The exception brings a text of its own instead.
    InvalidIndex,
    InvalidConversion,
    OutOfMemory,
    Unknown,
    Internal,
    InvalidStateTransition,
    MissingResource,
    LanguageNotSupported,
    MissingRegistryEntry,
    StreamError, // 522
    InvalidKey,
    ItemNotFound,
    RejectedByStateMachine,
    InvalidXml,
    NoSchemaPath,
    NotInitialized,
    DataSetLocked,
    FunctionNotFound,
    NotSupported,
    FunctionWithoutActiveX, // 532
    FunctionWithoutDocumentation,
    ComObjectNotCreated,
    InvalidProgId,
    NoProtocols,
    ViewsOpen,
    Busy,
    NotInTopology,
    InterfaceNotSupported,
    ParametersNotAccepted,
    InvalidCommunicationPointer, // 542
    ObjectNotCreated,
    ThreadNotCreated,
    MissingAttribute,
    InvalidCommunicationReference,
    InvokeIdModified,
    InterfaceNotRegistered,
    ComFailure,
    StandardException,
    InvalidArgument,
    MissingElement, // 552
    TypeMismatch,
    UnknownType,
    InvalidCommunicationData,
    InformationNotAvailable,
    ProtocolNotSupported,
    InvalidXPath,
    InvalidCharacterInTag,
    UnknownParameter,
    DataSetNotLockable,
    DataSetNotUnlockable, // 562
    CommunicationError,
    Dpv1Error,
    Timeout,
    ConnectionAborted,
    RequestDenied,
    NoResponse,
    ChannelParametersNotAccepted,
    NoJobForRequest,
    UnsupportedFdtVersion,
    MissingFile, // 572
    SchemaVersion,
    ProtocolSchemaNotFound,
    DeviceTypeNotSupported,
    ScanFailed,
    ChannelProtected,
    NotConnected,
    UnexpectedResponse,
    InsufficientMarshaling,
    UnexpectedFileContent,
    ChannelNotFound, // 582
    FrameCallFailed,
};

// The English text, for codes that the language file does not translate; "_not_found_" for a code not listed above.
std::u16string_view DefaultErrorText(BaseErrorCode code);
