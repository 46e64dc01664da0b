// Tests that the DTM can shut down its communication while it is busy with the frame application, the parent DTM or a
// child DTM.
#include "tests/core/InstalledDtm.h"

#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "tests/framework/SameXml.h"

#include <algorithm>
#include <atomic>

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

class CommunicationShutdown : public InstalledDtm
{
protected:
    // Calls `method` on the DTM and returns its last argument, an output flag.
    template <typename Interface, typename... Parameters>
    bool Call(HRESULT (Interface::*method)(Parameters...), auto... arguments)
    {
        VARIANT_BOOL answer = VARIANT_FALSE;
        (frame->GetEntry(u"T1").dtm.As<Interface>().Get()->*method)(arguments..., &answer);
        return answer == VARIANT_TRUE;
    }

    // Runs `work` once, on the parent DTM's thread, while the multiplexer DTM waits for the response to `command`.
    void RunDuringCommand(std::uint8_t command, std::function<void()> work)
    {
        plant.SetExchangeListener([=, isDone = std::make_shared<bool>(false)](const Multiplexer::ExchangeRecord& each) {
            if (each.command == command && !std::exchange(*isDone, true)) work();
        });
    }
};

} // namespace

TEST_F(CommunicationShutdown, NotifiesTheSenderOfEachPendingRequest)
{
    GoOnline();
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    frame->OpenControl(u"T1", c_onlineControlProgId, u"log");
    const ComPtr<ChildDtm> first = ConnectChild(u"first", u"Channel_005");
    const ComPtr<ChildDtm> second = AddChild(u"second", u"Channel_006");
    const Text reference = first->ConnectionReference();
    frame->TakeCalls();
    RunDuringCommand(ReadMeasurements, [&] {
        EXPECT_TRUE(first->SendCommand(u"t2", ReadMeasurements));
        EXPECT_TRUE(second->Connect(u"c1"));
        EXPECT_TRUE(Call(&ITavrelAccess::RefreshInstrumentList));
        EXPECT_TRUE(Call(&ITavrelAccess::ReadEventLog, std::uint8_t{0}));
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        GetChannel(u"Channel_005").As<IFdtChannelSubTopology>()->ScanRequest(Bstr(u"s1").Get(), &isAccepted);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
        EXPECT_TRUE(Call(&IDtm::PrepareToReleaseCommunication));
    });
    ASSERT_TRUE(first->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    EXPECT_EQ(frame->WaitForCall(u"first.OnAbort").arguments[0], reference);
    EXPECT_EQ(ValueOf(frame->WaitForCall(u"second.OnConnectResponse(c1").arguments[1], u"//@communicationError"),
              u"abort");
    EXPECT_SAME_XML(frame->WaitForCall(u"OnScanResponse(s1").arguments[1],
                    u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'/>");
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::InstrumentListCancelled));
    frame->WaitForCall(NotificationLinePrefix(u"log", DtmNotification::EventLogRead));
    frame->TakeCalls();

    // The progress dialog waits for InstrumentListCancelled after each cancel request, even if the refresh is already
    // over.
    EXPECT_TRUE(Call(&ITavrelAccess::CancelRefreshInstrumentList));
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::InstrumentListCancelled));
}

// The frame application may release the DTM after OnPreparedToReleaseCommunication, so all other notifications must
// arrive first.
TEST_F(CommunicationShutdown, IsReportedAfterAllOtherNotifications)
{
    for (const std::u16string_view slowCall : {u"goingOffline\"/></Dtm", u"OnProgress("}) {
        GoOnline();
        frame->TakeCalls();
        frame->SetCallListener([slowCall, hasWaited = false](const PeerCall& call) mutable {
            if (hasWaited || call.ToLogLine().find(slowCall) == Text::npos) return;
            hasWaited = true;
            Event never(Event::Reset::Manual);
            WaitForObjectPumpingMessages(never, 300ms);
        });
        frame->ReleaseCommunication(u"T1");
        frame->SetCallListener(nullptr);
        const Text calls = frame->TakeCalls();
        const Text earlierCalls = calls.substr(0, calls.find(u"OnPreparedToReleaseCommunication"));
        EXPECT_EQ(Count(earlierCalls, u"CurrentState fdt:dtmStateMachine=\"communicationSet"), 1) << ToUtf8(calls);
        // There must be one final progress report: 100 percent, and 0 to hide the frame application's progress display.
        EXPECT_EQ(Count(earlierCalls, u", 100, 0)"), 1) << ToUtf8(calls);
    }
}

// When the first child DTM connects, the multiplexer DTM starts a scan, and the scan restarts the multiplexer. The
// shutdown must not wait for this restart.
TEST_F(CommunicationShutdown, DoesNotWaitForTheEndOfAScan)
{
    GoOnline();
    const ComPtr<ChildDtm> child = AddChild(u"child", u"Channel_005");
    plant.SetTaskDuration(ResetDevice, 1000);
    RunDuringCommand(ReadAdditionalStatus, [&] { EXPECT_TRUE(Call(&IDtm::PrepareToReleaseCommunication)); });
    plant.TakeExchanges();
    ASSERT_TRUE(child->Connect(u"c1"));
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    EXPECT_EQ(std::ranges::count(TakeCommandNumbers(Multiplexer::c_self), ReadAdditionalStatus), 1);
    frame->WaitForCall(u"child.OnConnectResponse");
}

// The multiplexer rejects a command, so the DTM shows two messages. A child DTM must be able to connect while either
// message is open.
TEST_F(InstalledDtm, ConnectsAChildWhileAMessageIsOpen)
{
    const ComPtr<ChildDtm> child = MakeObject<ChildDtm>(frame->Log(), u"child");
    plant.SetResponse(Multiplexer::c_self, WriteMuxMode, Multiplexer::Response{64}, 1);
    int connections = 0;
    for (const char16_t* message : {u"UserDialog", u"OnErrorMessage"})
        frame->SetResult(message, [&, message] {
            frame->SetResult(message, Variant());
            child->SetChannel(GetChannel(u"Channel_005").As<IFdtCommunication>());
            EXPECT_TRUE(child->Connect(message));
            frame->WaitForCall(u"child.OnConnectResponse2(" + Text(message));
            if (!child->ConnectionReference().empty()) ++connections;
            return Variant();
        });
    GoOnline();
    frame->WaitForCall(u"child.OnConnectResponse2(UserDialog");
    frame->WaitForCall(u"child.OnConnectResponse2(OnErrorMessage");
    EXPECT_EQ(connections, 2);
    frame->ShutDownDtm(u"T1");
}

TEST_F(CommunicationShutdown, FinishesBeforeTheDtmGoesOnlineAgain)
{
    const auto setCommunication = [&] { return Call(&IDtm::SetCommunication, parent.Get()); };
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");

    // The frame application calls ReleaseCommunication during a command, without calling PrepareToReleaseCommunication
    // first. The child DTM must still be able to reconnect.
    parent->SetResponseTiming(ResponseTiming::Never);
    frame->TakeCalls();
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"parent.TransactionRequest");
    parent->AbortConnection(u"AB-1");
    frame->WaitForCall(u"child.OnAbort");
    EXPECT_TRUE(Call(&IDtm::ReleaseCommunication));
    parent->SetResponseTiming(ResponseTiming::AfterReturn);
    EXPECT_TRUE(setCommunication());
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    EXPECT_FALSE(child->ConnectionReference().empty());

    // During a call to the parent DTM, the user closes and reopens the project. The DTM must not go online again until
    // the call to the parent DTM has returned.
    bool isAccepted = true;
    parent->SetResult(u"TransactionRequest", [&] {
        ExpectedCall prepared(*frame->Log(), u"OnPreparedToReleaseCommunication(T1)");
        EXPECT_TRUE(Call(&IDtm::PrepareToReleaseCommunication));
        prepared.Wait();
        EXPECT_TRUE(Call(&IDtm::ReleaseCommunication));
        isAccepted = setCommunication();
        parent->SetResult(u"TransactionRequest", Variant(false));
        return Variant(false);
    });
    ASSERT_TRUE(child->SendCommand(u"t2", ReadMeasurements));
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    EXPECT_FALSE(isAccepted);
    EXPECT_TRUE(setCommunication());
    frame->ShutDownDtm(u"T1");
}

// A full scan starts by closing the connections to all instruments. If the user closes the project during this step,
// the DTM must still close every connection.
TEST_F(CommunicationShutdown, ClosesAllConnectionsWhenItInterruptsAScan)
{
    plant.AddInstrument({.loop = 5, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 4}}, .tag = "OTHER"});
    Event isUnused(Event::Reset::Manual);
    parent->SetUsageListener([&](bool isUsed) { isUsed ? isUnused.Clear() : isUnused.Set(); });
    GoOnline();
    ConnectChild(u"first", u"Channel_005");
    ConnectChild(u"second", u"Channel_006");
    parent->SetCallListener([&, isAsked = false](const PeerCall& call) mutable {
        if (call.method == u"DisconnectRequest" && !std::exchange(isAsked, true)) frame->ShutDownDtm(u"T1");
    });
    EXPECT_TRUE(Call(&ITavrelAccess::RefreshInstrumentList));
    EXPECT_TRUE(WaitForObjectPumpingMessages(isUnused, 30s));
}
