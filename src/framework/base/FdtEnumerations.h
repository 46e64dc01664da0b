// The enumerations used in FDT documents, and their conversion to and from text. Unknown text becomes the value 0.
#pragma once

#include "fdt/MessageBox.h"
#include "platform/Text.h"

#include <cstdint>

enum class FdtVersion : std::int32_t
{
    V1_2, // The fallback for unknown versions.
    V1_2_1
};
Text FdtVersionToText(FdtVersion version);

enum class FdtUserLevel : std::int32_t
{
    Observer, // The fallback for unknown user levels.
    Operator,
    Maintenance,
    PlanningEngineer
};
Text UserLevelToText(FdtUserLevel level);
FdtUserLevel TextToUserLevel(std::u16string_view text);

enum class FdtOperationPhase : std::int32_t
{
    NotSupported, // The fallback for unknown phases.
    Engineering,
    Commissioning,
    Runtime,
    Service
};
Text OperationPhaseToText(FdtOperationPhase phase);
FdtOperationPhase TextToOperationPhase(std::u16string_view text);

enum class FdtDataSetState : std::int32_t
{
    Default,
    ValidModified,
    InvalidModified,
    AllDataLoaded
};
Text DataSetStateToText(FdtDataSetState state);
FdtDataSetState TextToDataSetState(std::u16string_view text);

// These functions convert the enumerations in fdt/MessageBox.h.
Text MessageTypeToText(FdtMessageType type);
Text MessageButtonsToText(FdtMessageButtons buttons);
Text MessageButtonToText(FdtMessageButton button);
FdtPressedButton TextToMessageButton(std::u16string_view text);

enum class FdtCommunicationError : std::int32_t
{
    Abort = 1,
    NoConnection,
    InvalidCommunicationReference,
    NotSupportedFeature,
    Busy,
    NoParallelServices,
    Timeout,
    NoPendingRequest,
    DtmSpecific,
    UnknownError,
    SequenceTimeExpired
};
Text CommunicationErrorToText(FdtCommunicationError error);

enum class FdtApplicationId : std::int32_t
{
    AdjustSetValue = 1,
    AssetManagement,
    AuditTrail,
    Configuration,
    Diagnosis,
    Force,
    Management,
    Observe,
    OfflineCompare,
    OfflineParameterize,
    OnlineCompare,
    OnlineParameterize,
    Identify,
    Calibration,
    MainOperation,
    NetworkManagement
};
Text ApplicationIdToText(FdtApplicationId id);

enum class FdtDataType : std::int32_t
{
    Byte = 1,
    Float,
    Double,
    Int,
    Unsigned,
    Enumerator,
    BitEnumerator,
    Index,
    Ascii,
    PackedAscii,
    Password,
    BitString,
    HexString,
    Date,
    Time,
    DateAndTime,
    Duration,
    Binary,
    Structured,
    DtmSpecific
};
Text DataTypeToText(FdtDataType type);

enum class FdtStatusFlag : std::int32_t
{
    None,
    Ok,
    Warning,
    Error,
    Invalid
};
Text StatusFlagToText(FdtStatusFlag flag);

enum class DeviceGraphicState : std::int32_t
{
    Device,
    Diagnosis,
    Oem,
    None // The picture of the device is not for a particular state.
};
Text DeviceGraphicStateToText(DeviceGraphicState state);

enum class DocumentClassification : std::int32_t
{
    Help,
    TechnicalDocumentation,
    OrderingInformation,
    Miscellaneous
};
Text DocumentClassificationToText(DocumentClassification classification);

enum class BusCategoryCommunication : std::int32_t
{
    Supported,
    Required,
    Both // Written to documents as two entries, one "supported" and one "required".
};
Text CommunicationTypeToText(BusCategoryCommunication type);

// How completely a device type supports a data set format.
enum class LevelOfSupport : std::int32_t
{
    Full,
    Partial
};
Text LevelOfSupportToText(LevelOfSupport level);

enum class ScanMode : std::int32_t
{
    Unspecified,
    AllAddresses,
    OpenGui
};
ScanMode TextToScanMode(std::u16string_view text);
