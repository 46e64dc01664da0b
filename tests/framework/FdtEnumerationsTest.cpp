#include "framework/base/FdtEnumerations.h"

#include "framework/base/Paths.h"

#include <gtest/gtest.h>

// Checking both ends of each table is enough: a missing or duplicate entry in the middle would shift the last entry.
TEST(FdtEnumerations, AreConvertedToTexts)
{
    const struct
    {
        Text (*toText)(std::int32_t);
        std::int32_t first, last;
        std::u16string_view firstText, lastText, other;
    } tables[] = {
        {[](std::int32_t v) { return FdtVersionToText(FdtVersion{v}); }, 0, 1, u"Fdt 1.2", u"Fdt 1.2.1", u"Fdt 1.2"},
        {[](std::int32_t v) { return UserLevelToText(FdtUserLevel{v}); }, 0, 3, u"observer", u"planningEngineer",
         u"observer"},
        {[](std::int32_t v) { return OperationPhaseToText(FdtOperationPhase{v}); }, 0, 4, u"notSupported", u"service",
         u"notSupported"},
        {[](std::int32_t v) { return DataSetStateToText(FdtDataSetState{v}); }, 0, 3, u"default", u"allDataLoaded",
         u"default"},
        {[](std::int32_t v) { return MessageTypeToText(FdtMessageType{v}); }, 0, 3, u"messageExclamation",
         u"messageStop", u"messageInformation"},
        {[](std::int32_t v) { return MessageButtonsToText(FdtMessageButtons{v}); }, 0, 5, u"buttonsAbortRetryIgnore",
         u"buttonsYesNoCancel", u"buttonsOk"},
        {[](std::int32_t v) { return MessageButtonToText(FdtMessageButton{v}); }, 0, 6, u"buttonAbort", u"buttonNo",
         u""},
        {[](std::int32_t v) { return CommunicationErrorToText(FdtCommunicationError{v}); }, 1, 11, u"abort",
         u"sequenceTimeExpired", u""},
        {[](std::int32_t v) { return ApplicationIdToText(FdtApplicationId{v}); }, 1, 16, u"fdtAdjustSetValue",
         u"fdtNetworkManagement", u""},
        {[](std::int32_t v) { return DataTypeToText(FdtDataType{v}); }, 1, 20, u"byte", u"dtmSpecific", u""},
        {[](std::int32_t v) { return StatusFlagToText(FdtStatusFlag{v}); }, 1, 4, u"ok", u"invalid", u""},
        {[](std::int32_t v) { return DeviceGraphicStateToText(DeviceGraphicState{v}); }, 0, 2, u"device", u"oem", u""},
        {[](std::int32_t v) { return DocumentClassificationToText(DocumentClassification{v}); }, 0, 3, u"help",
         u"miscellaneous", u""},
        {[](std::int32_t v) { return CommunicationTypeToText(BusCategoryCommunication{v}); }, 0, 1, u"supported",
         u"required", u""},
        {[](std::int32_t v) { return LevelOfSupportToText(LevelOfSupport{v}); }, 0, 1, u"full", u"partial", u""},
    };
    for (const auto& table : tables) {
        EXPECT_EQ(table.toText(table.first), table.firstText);
        EXPECT_EQ(table.toText(table.last), table.lastText);
        EXPECT_EQ(table.toText(table.first - 1), table.other);
        EXPECT_EQ(table.toText(table.last + 1), table.other);
    }
}

TEST(FdtEnumerations, AreParsedFromTexts)
{
    EXPECT_EQ(TextToUserLevel(u"maintenance"), FdtUserLevel::Maintenance);
    EXPECT_EQ(TextToUserLevel(u"Maintenance"), FdtUserLevel::Observer);
    EXPECT_EQ(TextToOperationPhase(u"service"), FdtOperationPhase::Service);
    EXPECT_EQ(TextToDataSetState(u"invalidModified"), FdtDataSetState::InvalidModified);
    EXPECT_EQ(TextToScanMode(u"openGUI"), ScanMode::OpenGui);
    EXPECT_EQ(TextToScanMode(u""), ScanMode::Unspecified);

    // The value 4 means "OK" in FdtPressedButton, but "Cancel" in FdtMessageButton.
    EXPECT_EQ(static_cast<int>(TextToMessageButton(u"buttonOk")), 4);
    EXPECT_EQ(MessageButtonToText(FdtMessageButton{4}), u"buttonCancel");
    EXPECT_EQ(TextToMessageButton(u"nobutton"), FdtPressedButton::None);
}

TEST(Paths, AreJoinedByOneSeparator)
{
    EXPECT_EQ(CombinePath(u"", u"a"), u"./a");
    EXPECT_EQ(CombinePath(u"f", u"a"), u"f/a");
    EXPECT_EQ(CombinePath(u"f/", u"a"), u"f/a");
    EXPECT_EQ(CombinePath(u"f\\", u"a"), u"f\\a");
    EXPECT_EQ(CombineUrlPath(u"dtm", u"1"), u"dtm/1");
    EXPECT_EQ(CombineUrlPath(u"dtm/", u"1"), u"dtm/1");
}
