/*
 * These tests check how the DTM status passes changes on and applies the state rules. Changes of
 * the data set state and of similar flags reach the user interfaces as a small XML text, but only
 * if the value really changes. State changes and outgoing calls are checked against the rules,
 * which depend on the frame's FDT version in the case of outgoing calls.
 */
#include "framework/DTMStatus.h"

#include "fdt/DtmNotification.h"
#include "framework/IDTMBaseCallback.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IUIManager.h"
#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/StandIns.h"

namespace {

struct Hooks final : IDTMBaseCallback
{
};

struct UserInterfaces final : IUIManager
{
    void NotifyControl(std::u16string_view, std::int32_t, std::u16string_view) override {}
    // Keeps only the latest text. The test empties it after each step, so an empty text means that
    // no notification arrived.
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override
    {
        EXPECT_EQ(code, DtmNotification::DtmInfoChanged);
        receivedInfo = text;
    }
    std::uint32_t FindControl(std::u16string_view) const override { return 1; }

    Text receivedInfo;
};

class DtmStatus : public testing::Test
{
protected:
    Hooks hooks;
    CPersistenceManager persistence;
    UserInterfaces userInterfaces;
    NotificationStandIn notification;
    // Must stay the last member: it is built from the four objects above, and is destroyed before
    // them.
    DTMStatus status{hooks, persistence, userInterfaces, notification};
};

} // namespace

TEST_F(DtmStatus, NotifiesUserInterfacesOfChanges)
{
    // The cases run in order on one status object and build on each other. An empty text is
    // expected where a case sets the value that is already in place.
    const struct
    {
        std::function<void(IDTMStatus&)> change;
        std::u16string_view expectedInfo;
    } cases[] = {
        {[](auto& dtm) { dtm.SetDataSetState(FdtDataSetState::InvalidModified); },
         u"<DTMInfo dataSetState='invalidModified' />"},
        {[](auto& dtm) { dtm.SetDataSetState(FdtDataSetState::InvalidModified); }, u""},
        {[](auto& dtm) { dtm.SetDataSetState(FdtDataSetState{7}); }, u"<DTMInfo dataSetState='default' />"},
        {[](auto& dtm) { dtm.SetIsCommunicating(true); }, u"<DTMInfo isCommunicating='1' />"},
        {[](auto& dtm) { dtm.SetIsCommunicating(true); }, u""},
        {[](auto& dtm) { dtm.SetIsCommunicating(false); }, u"<DTMInfo isCommunicating='0' />"},
        {[](auto& dtm) { dtm.CanOpenPrivateDialog(true); }, u"<DTMInfo isPrivateDialogEnabled='1' />"},
        {[](auto& dtm) { dtm.SetIsModifiedInDevice(true); }, u"<DTMInfo modifiedInDevice='1' />"},
        {[](auto& dtm) { dtm.SetIsModifiedInDevice(true); }, u""},
    };
    for (const auto& [change, expectedInfo] : cases) {
        change(status);
        EXPECT_EQ(std::exchange(userInterfaces.receivedInfo, {}), expectedInfo);
    }
    // The unknown value 7 was announced as 'default' but is stored unchanged.
    EXPECT_EQ(status.GetDataSetState(), FdtDataSetState{7});
}

TEST_F(DtmStatus, RejectsInvalidStateChangesUnlessForced)
{
    status.SetState(DTMState::Up, false, {}); // No error, because the DTM is already in this state.
    // Only the error code is compared, not the detail text. The refused change must leave the
    // state at Up.
    EXPECT_EQ(Failure([&] { status.SetState(DTMState::Online, false, {}); }).substr(0, 3), "518");
    EXPECT_EQ(status.GetState(), DTMState::Up);
    status.SetState(DTMState::Online, true, {});
    EXPECT_EQ(status.GetState(), DTMState::Online);
}

TEST_F(DtmStatus, DoesNotRestrictCallsToOlderFrames)
{
    const LogFile log;
    const auto verify = [&] {
        return Failure([&] { status.VerifyOutgoingCondition(DTMOutgoingCondition::LockDataSet); });
    };
    // Before a version is set, the status behaves as for an older frame and lets the call through,
    // although the DTM is still in state Up.
    EXPECT_EQ(verify(), "none");
    status.SetFdtVersion(FdtVersion::V1_2_1);
    EXPECT_EQ(verify(), "525 IFdtContainer::LockDataSet [State:Up]");
    // An unknown version is treated as 1.2, which lifts the restriction again and leaves a message
    // in the log.
    status.SetFdtVersion(FdtVersion{7});
    EXPECT_EQ(verify(), "none");
    EXPECT_EQ(log.Messages(), "Level: 2, _tag_not_available\nUnknown Fdt Version, fall back to 1.2\n\n");
}
