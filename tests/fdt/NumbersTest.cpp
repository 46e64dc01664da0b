// Tests the numeric codes that DTMs and user interfaces exchange. Changing a code would break the user interfaces of
// other vendors.
#include "fdt/DtmNotification.h"
#include "fdt/IParameterAccess.h"

#include <gtest/gtest.h>

#include <vector>

// The expected codes are literals, so renumbering a constant in the header fails here even if all
// code that uses its name still compiles. A new notification is covered only after it gets a row
// in the table.
TEST(NumericCodes, NotificationsKeepTheirCodes)
{
    using namespace DtmNotification;
    // The gaps are part of the contract: IdentityCheckStarts is 150 although the code before it is
    // 142. Closing a gap would change the codes after it.
    const std::pair<std::int32_t, std::int32_t> c_cases[] = {
        {DtmInfoChanged, 1},
        {ExplorerEvent, 3},
        {ValueReceived, 100},
        {ValueChanged, 110},
        {ObservedValueChanged, 120},
        {LayoutChanged, 130},
        {ConsistencyUploadProgress, 140},
        {ConsistencyUploadStarts, 141},
        {ConsistencyUploadHasEnded, 142},
        {IdentityCheckStarts, 150},
        {IdentityCheckHasEnded, 151},
        {DownloadHasEnded, 502},
        {UploadHasEnded, 503},
        {CommunicationError, 550},
        {ResponseCodeReceived, 551},
        {InstrumentListProgress, 600},
        {NewInstrumentList, 601},
        {InstrumentListCancelled, 602},
        {EventLogRead, 700},
        {ResetHasEnded, 701},
        {EditActionPage, 1600},
        {EditActionHasEnded, 1601},
        {MethodPage, 5000},
        {MethodHasEnded, 5001},
    };
    // A mismatch doesn't stop the loop, so one run reports all codes that changed.
    for (const auto& [notification, code] : c_cases)
        EXPECT_EQ(notification, code);
}

TEST(NumericCodes, EditRequestKindsAndStoreIdsKeepTheirValues)
{
    using enum EditRequestKind;
    // No kind has the value 10. LogAuditTrailEvent must stay at 11, and the kinds after it must
    // not move down.
    const std::pair<EditRequestKind, std::int32_t> c_cases[] = {
        {BeginEditSession, 0},   {CancelConsistencyUpload, 1}, {AcceptChanges, 2},       {DiscardChanges, 3},
        {ReadParameter, 4},      {WriteParameter, 5},          {DropQueuedReads, 6},     {DropQueuedWrites, 7},
        {PrintDtmFunction, 8},   {AddUserDocumentation, 9},    {LogAuditTrailEvent, 11}, {RunPreEditActions, 12},
        {RunPostEditAction, 13}, {ExecuteCommand, 14},
    };
    // The cast makes both sides the same integer type.
    for (const auto& [kind, code] : c_cases)
        EXPECT_EQ(static_cast<std::int32_t>(kind), code);
    EXPECT_EQ(c_offlineStoreId, 1u);
    EXPECT_EQ(c_onlineStoreId, 2u);
}
