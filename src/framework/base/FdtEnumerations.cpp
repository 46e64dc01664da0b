/*
 * Converts enumeration values to the words used in FDT documents and back, by position in constant
 * tables. A value minus the number at which its enumeration starts is the index of its word, so
 * each table must keep the order of the enumerators. Two templates do the work in both directions.
 * The functions at the end only choose the table, its starting number and, for some, a fallback
 * text. An unknown value or word is not reported as an error, so callers must be able to live with
 * the fallback.
 */
#include "framework/base/FdtEnumerations.h"

#include <algorithm>
#include <span>

namespace {
// The texts of an enumeration, in the order of its values.
struct EnumerationTexts
{
    // Refers to one of the constant arrays below, so passing this struct around copies no text.
    std::span<const std::u16string_view> texts;
    // If this is 1, the value 0 has no word, and the result 0 for an unknown text differs from
    // that of every known text. If it is 0, an unknown text and texts[0] give the same value.
    std::int32_t first = 0; // The enumerator value that texts[0] stands for.
};

// Values outside the table give `otherwise`. Functions that pass no fallback return an empty text
// for them.
template <typename Enumeration>
Text ValueToText(const EnumerationTexts& texts, Enumeration value, std::u16string_view otherwise = {})
{
    // The 64-bit subtraction cannot overflow. A value below `first` gives a negative difference,
    // which the cast turns into a huge index, so the single comparison below rejects values at
    // both ends. For communication errors, `first` is 1: Timeout is 7 and gives index 6,
    // "timeout", while 0 gives -1 and so no word.
    const auto index = static_cast<std::size_t>(static_cast<std::int64_t>(value) - texts.first);
    return Text(index < texts.texts.size() ? texts.texts[index] : otherwise);
}

// The comparison is exact and case-sensitive: "Operator" does not match "operator" and counts as
// unknown.
template <typename Enumeration>
Enumeration TextToValue(const EnumerationTexts& texts, std::u16string_view text)
{
    const auto found = std::ranges::find(texts.texts, text);
    if (found == texts.texts.end()) return Enumeration{0};
    // Reverses the index calculation of ValueToText(). For scan modes, "openGUI" is at position 1
    // and `first` is 1, which gives 2, ScanMode::OpenGui.
    return static_cast<Enumeration>(found - texts.texts.begin() + texts.first);
}

// Nothing checks the tables against the enumerators. When you add an enumerator, insert its word
// at the same position, or the words after it shift to the wrong values.
constexpr std::u16string_view c_versions[] = {u"Fdt 1.2", u"Fdt 1.2.1"};
constexpr std::u16string_view c_userLevels[] = {u"observer", u"operator", u"maintenance", u"planningEngineer"};
constexpr std::u16string_view c_operationPhases[] = {u"notSupported", u"engineering", u"commissioning", u"runtime",
                                                     u"service"};
constexpr std::u16string_view c_dataSetStates[] = {u"default", u"validModified", u"invalidModified", u"allDataLoaded"};
constexpr std::u16string_view c_messageTypes[] = {u"messageExclamation", u"messageInformation", u"messageQuestion",
                                                  u"messageStop"};
constexpr std::u16string_view c_messageButtons[] = {u"buttonsAbortRetryIgnore", u"buttonsOk",    u"buttonsOkCancel",
                                                    u"buttonsRetryCancel",      u"buttonsYesNo", u"buttonsYesNoCancel"};
// Used with two starting numbers: 0 when a button is written, 1 when a pressed button is read.
// "buttonOk" therefore stands for 3 in the first case and for 4 in the second.
constexpr std::u16string_view c_buttons[] = {u"buttonAbort",  u"buttonRetry", u"buttonIgnore", u"buttonOk",
                                             u"buttonCancel", u"buttonYes",   u"buttonNo"};
constexpr std::u16string_view c_communicationErrors[] = {u"abort",
                                                         u"noConnection",
                                                         u"invalidCommunicationReference",
                                                         u"notSupportedFeature",
                                                         u"busy",
                                                         u"noParallelServices",
                                                         u"timeout",
                                                         u"noPendingRequest",
                                                         u"dtmSpecific",
                                                         u"unknownError",
                                                         u"sequenceTimeExpired"};
constexpr std::u16string_view c_applicationIds[] = {u"fdtAdjustSetValue", u"fdtAssetManagement",
                                                    u"fdtAuditTrail",     u"fdtConfiguration",
                                                    u"fdtDiagnosis",      u"fdtForce",
                                                    u"fdtManagement",     u"fdtObserve",
                                                    u"fdtOfflineCompare", u"fdtOfflineParameterize",
                                                    u"fdtOnlineCompare",  u"fdtOnlineParameterize",
                                                    u"fdtIdentify",       u"fdtCalibration",
                                                    u"fdtMainOperation",  u"fdtNetworkManagement"};
constexpr std::u16string_view c_dataTypes[] = {
    u"byte",  u"float",       u"double",      u"int",      u"unsigned",   u"enumerator", u"bitEnumerator",
    u"index", u"ascii",       u"packedAscii", u"password", u"bitString",  u"hexString",  u"date",
    u"time",  u"dateAndTime", u"duration",    u"binary",   u"structured", u"dtmSpecific"};
constexpr std::u16string_view c_statusFlags[] = {u"ok", u"warning", u"error", u"invalid"};
// DeviceGraphicState::None is 3, one past the end, so it becomes an empty text.
constexpr std::u16string_view c_graphicStates[] = {u"device", u"diagnosis", u"oem"};
constexpr std::u16string_view c_classifications[] = {u"help", u"technicalDocumentation", u"orderingInformation",
                                                     u"miscellaneous"};
// BusCategoryCommunication::Both is 2 and has no word here. Code that writes it must convert
// Supported and Required separately.
constexpr std::u16string_view c_communicationTypes[] = {u"supported", u"required"};
constexpr std::u16string_view c_levelsOfSupport[] = {u"full", u"partial"};
constexpr std::u16string_view c_scanModes[] = {u"allAddresses", u"openGUI"};
} // namespace

Text FdtVersionToText(FdtVersion version) { return ValueToText({c_versions}, version, u"Fdt 1.2"); }

Text UserLevelToText(FdtUserLevel level) { return ValueToText({c_userLevels}, level, u"observer"); }
FdtUserLevel TextToUserLevel(std::u16string_view text) { return TextToValue<FdtUserLevel>({c_userLevels}, text); }

Text OperationPhaseToText(FdtOperationPhase phase) { return ValueToText({c_operationPhases}, phase, u"notSupported"); }
FdtOperationPhase TextToOperationPhase(std::u16string_view text)
{
    return TextToValue<FdtOperationPhase>({c_operationPhases}, text);
}

Text DataSetStateToText(FdtDataSetState state) { return ValueToText({c_dataSetStates}, state, u"default"); }
FdtDataSetState TextToDataSetState(std::u16string_view text)
{
    return TextToValue<FdtDataSetState>({c_dataSetStates}, text);
}

// The fallback is the second word of the table, not the first, so an unknown type is presented as
// information and not as an exclamation.
Text MessageTypeToText(FdtMessageType type) { return ValueToText({c_messageTypes}, type, u"messageInformation"); }
Text MessageButtonsToText(FdtMessageButtons buttons) { return ValueToText({c_messageButtons}, buttons, u"buttonsOk"); }
Text MessageButtonToText(FdtMessageButton button) { return ValueToText({c_buttons}, button); }
FdtPressedButton TextToMessageButton(std::u16string_view text)
{
    // Starting at 1 keeps 0 free for a text that names no button; "buttonAbort" gives 1.
    return TextToValue<FdtPressedButton>({c_buttons, 1}, text);
}

// Values outside 1 to 11 give an empty text, not "unknownError", which is a value of its own.
Text CommunicationErrorToText(FdtCommunicationError error) { return ValueToText({c_communicationErrors, 1}, error); }
Text ApplicationIdToText(FdtApplicationId id) { return ValueToText({c_applicationIds, 1}, id); }
Text DataTypeToText(FdtDataType type) { return ValueToText({c_dataTypes, 1}, type); }
// FdtStatusFlag::None is 0, below the start of the table, and gives an empty text.
Text StatusFlagToText(FdtStatusFlag flag) { return ValueToText({c_statusFlags, 1}, flag); }
Text DeviceGraphicStateToText(DeviceGraphicState state) { return ValueToText({c_graphicStates}, state); }
Text DocumentClassificationToText(DocumentClassification value) { return ValueToText({c_classifications}, value); }
Text CommunicationTypeToText(BusCategoryCommunication type) { return ValueToText({c_communicationTypes}, type); }
Text LevelOfSupportToText(LevelOfSupport level) { return ValueToText({c_levelsOfSupport}, level); }
ScanMode TextToScanMode(std::u16string_view text) { return TextToValue<ScanMode>({c_scanModes, 1}, text); }
