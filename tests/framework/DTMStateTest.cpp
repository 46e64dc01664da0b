/*
 * These tests protect the rules for a DTM's states: which calls are allowed in each state, which
 * transitions are possible and how observers learn of them. The call tables are reduced to
 * checksums, while the state machine is driven step by step with recorders that write to a shared
 * log. The last test compares how the extenders for two FDT versions apply the rules to outgoing
 * calls.
 */
#include "framework/DTMStateMachine.h"
#include "framework/base/BaseException.h"
#include "framework/frame/FdtVersionExtender.h"
#include "tests/framework/StandIns.h"

#include <gtest/gtest.h>

#include <array>
#include <stdexcept>

namespace {

// The weighted total finds changes that the counts miss. If state 2 allowed call 4 instead of call
// 3, the counts would stay equal, but the weight would rise from 4 * 3 = 12 to 5 * 3 = 15.
struct TableChecksum
{
    std::array<int, 12> allowedCallCounts{}; // One count for each state.
    int total = 0;
    int weightedTotal = 0;

    friend bool operator==(const TableChecksum&, const TableChecksum&) = default;
};

template <typename Condition>
TableChecksum CalculateChecksum(int callCount)
{
    TableChecksum checksum;
    for (int call = 0; call < callCount; ++call) {
        for (int state = 0; state < 12; ++state) {
            if (!IsAllowed(Condition(call), DTMState(state))) continue;
            ++checksum.allowedCallCounts[static_cast<std::size_t>(state)];
            ++checksum.total;
            // Adding 1 to both numbers keeps call 0 and state 0 from vanishing in the product.
            checksum.weightedTotal += (call + 1) * (state + 1);
        }
    }
    return checksum;
}

// Several recorders append to the same text, so it shows the order of notifications across all of
// them.
struct Recorder final : IStateObserver
{
    void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) override
    {
        seen += name + StateToText(oldState) + u">" + StateToText(newState) + reason + u" ";
        // The entry is written before the exception, so the log also shows the observer that
        // fails.
        if (fail) throw std::runtime_error("observer");
        // The callback is cleared before it runs because it changes the state again, which could
        // notify this recorder a second time and repeat without end.
        if (onNextNotification) std::exchange(onNextNotification, nullptr)();
    }

    Recorder(Text& log, Text who) : seen(log), name(std::move(who)) {}
    Text& seen;
    Text name;
    bool fail = false;
    std::function<void()> onNextNotification;
};

} // namespace

// Detects accidental changes to the tables that define which calls are allowed in each state.
TEST(DTMState, AllowedCallTablesMatchTheirChecksums)
{
    EXPECT_EQ(CalculateChecksum<DTMCondition>(58),
              (TableChecksum{{2, 2, 6, 2, 16, 32, 39, 46, 46, 1, 48, 2}, 242, 61878}));
    EXPECT_EQ(CalculateChecksum<DTMOutgoingCondition>(30),
              (TableChecksum{{0, 0, 3, 2, 15, 22, 24, 29, 26, 0, 26, 1}, 148, 17302}));
    // Valid calls are 0 to 57 and valid states 0 to 11. The first value past either end must be
    // refused and not read beyond the table.
    EXPECT_FALSE(IsAllowed(DTMCondition(58), DTMState::Online));
    EXPECT_FALSE(IsAllowed(DTMCondition(0), DTMState(12)));
    EXPECT_EQ(StateToText(DTMState(12)), u"?Unknown State?");
    EXPECT_EQ(ConditionToText(DTMCondition::PrepareToDelete), u"IDtm::PreparedToDelete");
    EXPECT_EQ(OutgoingConditionToText(DTMOutgoingCondition(30)), u"? Unknown Condition ?");
}

TEST(DTMStateMachine, AllowsOnlyTheTransitionsInTheTable)
{
    CDTMStateMachine machine;
    for (const DTMState state : {DTMState::NewCreated, DTMState::NewEnabled, DTMState::Running})
        machine.SetState(state);
    try {
        machine.SetState(DTMState::Online);
        FAIL();
    } catch (const CBaseException& error) {
        EXPECT_EQ(static_cast<int>(error.GetErrorCode()), 518);
        EXPECT_EQ(error.GetDetailText(), u"Running -> Online");
    }
    EXPECT_EQ(machine.GetState(), DTMState::Running);
    // Staying in the same state is not in the table either, so it is refused like any other
    // missing transition.
    EXPECT_THROW(machine.SetState(DTMState::Running), CBaseException);
    // Forcing skips the table, which has just refused this very transition.
    machine.SetState(DTMState::Online, true);
    EXPECT_TRUE(machine.IsCommunicationState());
}

TEST(DTMStateMachine, NotifiesObserversInOrder)
{
    Text seen;
    CDTMStateMachine machine;
    machine.SetState(DTMState::Running, true);
    CStateTracker& tracker = machine.GetStateTracker();
    Recorder failing(seen, u"A:"), transition(seen, u"B:"), state(seen, u"C:"), unregistered(seen, u"D:");
    failing.fail = true;

    // The returned objects keep the registrations alive and must be held for as long as
    // notifications are wanted.
    const auto a = tracker.RegisterStateObserver(DTMState::Configured, failing);
    const auto b = tracker.RegisterTransitionObserver(DTMState::CommunicationSet, DTMState::Configured, transition);
    const auto c = tracker.RegisterStateObserver(DTMState::Configured, state);
    {
        // This registration ends with the block, so D never appears in the log.
        const auto d = tracker.RegisterStateObserver(DTMState::Configured, unregistered);
    }
    // A throws, yet C is still notified and the exception does not leave SetState(). B is silent
    // because it waits for a change from CommunicationSet, not from Running.
    machine.SetState(DTMState::Configured, false, u"!");
    EXPECT_EQ(seen, u"A:Running>Configured! C:Running>Configured! ");

    // If an observer changes the state again, the last change wins. Observers must see both changes in order.
    seen.clear();
    machine.SetState(DTMState::CommunicationSet);
    // B is now registered twice, for the transition and for Online, so it sees both the outer and
    // the nested change.
    const auto online = tracker.RegisterStateObserver(DTMState::Online, transition);
    // C is the last observer of Configured and triggers the nested change from within its own
    // notification.
    state.onNextNotification = [&] { machine.SetState(DTMState::Online, true); };
    machine.SetState(DTMState::Configured);
    EXPECT_EQ(machine.GetState(), DTMState::Online);
    EXPECT_EQ(seen, u"A:CommunicationSet>Configured B:CommunicationSet>Configured C:CommunicationSet>Configured "
                    u"B:Configured>Online ");
}

TEST(FdtVersionExtender, RestrictsCallsByStateOnlyForNewerFrames)
{
    const StatusStandIn status;
    EXPECT_TRUE(CFdtVersionExtender_1_2(status).VerifyOutgoingCondition(DTMOutgoingCondition::OnPreparedToRelease));
    EXPECT_FALSE(CFdtVersionExtender_1_2_1(status).VerifyOutgoingCondition(DTMOutgoingCondition::OnPreparedToRelease));
    EXPECT_TRUE(CFdtVersionExtender_1_2_1(status).VerifyOutgoingCondition(DTMOutgoingCondition::LockDataSet));
}
