// Tests errors and special cases in requests from the instruments' DTMs. DTMCoreTest.cpp tests the normal cases.
#include "tests/core/InstalledDtm.h"

#include "fdt/ITavrelAccess.h"
#include "platform/Event.h"

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

class Jobs : public InstalledDtm
{
protected:
    void AddSecondInstrument()
    {
        plant.AddInstrument(
            {.loop = 5, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 4}}, .tag = "OTHER"});
    }

    // Replaces the instrument on `loop`. The DTM refreshes its instrument list before handling the next request.
    void ReplaceInstrument(std::uint8_t loop, std::uint8_t type)
    {
        plant.RemoveInstrument(loop);
        // The original instrument on loop 4 has the same id, so the DTM must notice that the type is different.
        plant.AddInstrument(
            {.loop = loop, .identity = {.manufacturer = 0xDE, .type = type, .id = {1, 2, 3}}, .tag = "NEW"});
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isAccepted);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
    }

    // Makes `child` read the measurements. Returns the communication error, if any, or the response code.
    Text ReadAndReturnStatus(ChildDtm& child, std::u16string_view invokeId)
    {
        EXPECT_TRUE(child.SendCommand(invokeId, 3));
        const Text answer = frame->WaitForCall(u"child.OnTransactionResponse(" + Text(invokeId)).arguments[1];
        const Text error = ValueOf(answer, u"//@communicationError");
        return error != u"(none)" ? error : ValueOf(answer, u"//CommandResponse/@value");
    }

    // Returns the beginning of the line that the frame application logs when the DTM changes its state.
    static Text LoggedTransition(std::u16string_view from, std::u16string_view to)
    {
        return u"OnStateTransition(T1, <FDT xmlns=\"x-schema:DTMStateSchema.xml\" "
               u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmStateTransition><PreviousState "
               u"fdt:dtmStateMachine=\"" +
               Text(from) + u"\"/><CurrentState fdt:dtmStateMachine=\"" + Text(to) + u"\"/>";
    }
};

} // namespace

TEST_F(Jobs, RepeatACommandOnlyWhileTheInstrumentIsBusy)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    const struct
    {
        std::uint8_t status;
        int times;
        std::size_t exchanges;
        const char16_t* answer;
    } cases[] = {
        {34, 49, 50, u"0"},
        {32, 50, 51, u"abort"},
        {33, Multiplexer::c_always, 51, u"abort"},
        {35, 1, 1, u"abort"},
        {64, 1, 1, u"64"},
        // Bit 7 marks a communication error, so the child receives no response code.
        {0x88, 1, 1, u"(none)"},
    };
    int number = 0;
    for (const auto& each : cases) {
        plant.ClearResponses();
        plant.SetResponse(4, ReadMeasurements, Multiplexer::Response{each.status}, each.times);
        plant.TakeExchanges();
        EXPECT_EQ(ReadAndReturnStatus(*child, u"t" + Text(1, static_cast<char16_t>(u'a' + number++))), each.answer)
            << int{each.status};
        EXPECT_EQ(TakeCommandNumbers(4).size(), each.exchanges) << int{each.status};
        EXPECT_FALSE(child->ConnectionReference().empty()); // The child must stay connected.
    }
    frame->ShutDownDtm(u"T1");
}

TEST_F(Jobs, AbortTheConnectionWhenTheInstrumentDoesNotRespond)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    plant.SetResponse(4, ReadMeasurements, Multiplexer::c_silence);
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnAbort");
    EXPECT_FALSE(child->SendCommand(u"t2", ReadMeasurements));
    plant.ClearResponses();
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    EXPECT_EQ(ReadAndReturnStatus(*child, u"t3"), u"0");
    frame->ShutDownDtm(u"T1");
}

// A child aborts its connection while the instrument is busy. After that, the DTM must send no more of the child's
// commands.
TEST_F(Jobs, SendNoCommandsForAChildThatHasAborted)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    const auto communication = GetChannel(u"Channel_005").As<IFdtCommunication>();
    plant.SetResponse(4, ReadMeasurements, Multiplexer::Response{33});
    plant.TakeExchanges();
    Event hasAborted(Event::Reset::Manual);
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ReadMeasurements) return;
        communication->Abort(Bstr(u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml'><Abort "
                                  u"communicationReference='" +
                                  child->ConnectionReference() + u"'/></FDT>")
                                 .Get());
        hasAborted.Set();
    });
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    ASSERT_TRUE(child->SendCommand(u"t2", ReadMeasurements));
    WaitForObjectPumpingMessages(hasAborted);
    frame->ShutDownDtm(u"T1"); // Ends the DTM's workers, so that no more commands can follow.
    EXPECT_EQ(TakeCommandNumbers(4), Bytes{ReadMeasurements});
    EXPECT_EQ(Count(frame->TakeCalls(), u"child.OnAbort"), 0);
}

TEST_F(Jobs, RejectAChannelWithoutAReachableInstrument)
{
    GoOnline();
    const ComPtr<ChildDtm> child = AddChild(u"child", u"Channel_009");
    ASSERT_TRUE(child->Connect(u"c1"));
    const Text answer = frame->WaitForCall(u"child.OnConnectResponse2(c1").arguments[2];
    EXPECT_EQ(ValueOf(answer, u"//@communicationError"), u"noConnection");
    EXPECT_FALSE(child->SendCommand(u"t1", ReadMeasurements));

    // Channel_005 has an instrument. The first connection to it succeeds, but the parent DTM rejects the next one.
    const ComPtr<ChildDtm> other = AddChild(u"other", u"Channel_005");
    ASSERT_TRUE(other->Connect(u"c1"));
    frame->WaitForCall(u"other.OnConnectResponse2(c1");
    ASSERT_TRUE(other->Disconnect(u"d1"));
    frame->WaitForCall(u"other.OnDisconnectResponse(d1");
    parent->SetResult(u"ConnectRequest", Variant(false));
    ASSERT_TRUE(other->Connect(u"c2"));
    EXPECT_EQ(ValueOf(frame->WaitForCall(u"other.OnConnectResponse2(c2").arguments[2], u"//@communicationError"),
              u"noConnection");
    frame->ShutDownDtm(u"T1");
}

// Several clients can share an instrument, e.g. the instrument's DTM and a separate tool.
TEST_F(Jobs, KeepAnInstrumentConnectedUntilItsLastChildDisconnects)
{
    GoOnline();
    const ComPtr<ChildDtm> first = ConnectChild(u"first", u"Channel_005");
    const ComPtr<ChildDtm> second = MakeObject<ChildDtm>(frame->Log(), u"second");
    second->SetChannel(GetChannel(u"Channel_005").As<IFdtCommunication>());
    ASSERT_TRUE(second->Connect(u"c1"));
    frame->WaitForCall(u"second.OnConnectResponse2(c1");

    frame->TakeCalls();
    ASSERT_TRUE(first->Disconnect(u"d1"));
    frame->WaitForCall(u"first.OnDisconnectResponse(d1");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 0);
    ASSERT_TRUE(first->Connect(u"c2"));
    frame->WaitForCall(u"first.OnConnectResponse2(c2");

    frame->TakeCalls();
    ASSERT_TRUE(first->Disconnect(u"d2")); // Don't wait for the response: both requests must be pending.
    ASSERT_TRUE(second->Disconnect(u"d2"));
    frame->WaitForCall(u"first.OnDisconnectResponse(d2");
    frame->WaitForCall(u"second.OnDisconnectResponse(d2");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 1);
    frame->ShutDownDtm(u"T1");
}

// An instrument is replaced while its DTM is connected. The multiplexer DTM must not use this connection for the new
// instrument.
TEST_F(Jobs, AbortTheConnectionToAReplacedInstrument)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    const ComPtr<ChildDtm> other = MakeObject<ChildDtm>(frame->Log(), u"other");
    other->SetChannel(GetChannel(u"Channel_005").As<IFdtCommunication>());

    ReplaceInstrument(4, 0x12);
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnAbort");
    EXPECT_FALSE(child->SendCommand(u"t2", ReadMeasurements));
    // The child's command was meant for the old instrument, so the new instrument must not receive it. The last command
    // must come from the refresh of the instrument list.
    EXPECT_EQ(TakeCommandNumbers(4).back(), ReadTagDescriptorDate);

    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    EXPECT_EQ(ReadAndReturnStatus(*child, u"t3"), u"0");

    // `child` keeps its connection to the old instrument, so only `other` uses the new instrument. When `other`
    // disconnects, the DTM must disconnect the new instrument.
    ReplaceInstrument(4, 0x13);
    ASSERT_TRUE(other->Connect(u"c1"));
    frame->WaitForCall(u"other.OnConnectResponse2(c1");
    frame->TakeCalls();
    ASSERT_TRUE(other->Disconnect(u"d1"));
    frame->WaitForCall(u"other.OnDisconnectResponse(d1");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 1);
    // The DTM may call either OnDisconnectResponse() or OnAbort(), because the child's instrument no longer exists.
    ExpectedCall ended(*frame->Log(), u"child.On");
    ASSERT_TRUE(child->Disconnect(u"d1"));
    ended.Wait();
    frame->ShutDownDtm(u"T1");
}

// On a KX24, loops 4 and 5 are in different groups. The DTM must use loop 5 while loop 4 is busy.
TEST_F(Jobs, DoNotWaitForOtherLoopGroupsOnAKX24)
{
    plant.SetModel(Multiplexer::Model::KX24);
    plant.SetPollingAddress(1);
    AddSecondInstrument();
    frame->GetEntry(u"T1").deviceType = u"Zorvik KX24 Multiplexer";
    GoOnline();
    const ComPtr<ChildDtm> slow = ConnectChild(u"slow", u"Channel_005");
    const ComPtr<ChildDtm> quick = ConnectChild(u"quick", u"Channel_006");

    plant.SetResponse(4, ReadMeasurements, Multiplexer::Response{33}, 3);
    plant.TakeExchanges();
    std::vector<int> targets;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ReadMeasurements) return;
        targets.push_back(each.target);
        if (targets.size() > 1) return;
        EXPECT_TRUE(quick->SendCommand(u"t1", ReadMeasurements)); // Queued while the command for loop 4 is running.
        EXPECT_TRUE(quick->SendCommand(u"t2", ReadMeasurements));
    });
    const auto slept = clock->GetSleptTime();
    ASSERT_TRUE(slow->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"slow.OnTransactionResponse(t1");
    frame->WaitForCall(u"quick.OnTransactionResponse(t1");
    frame->WaitForCall(u"quick.OnTransactionResponse(t2");
    EXPECT_EQ(targets, (std::vector<int>{4, 5, 4, 5, 4, 4})); // Each command for loop 5 is sent once.
    // Loop 4 was busy three times. The DTM served loop 5 during the first two waits, so it slept only during the third.
    EXPECT_EQ(clock->GetSleptTime() - slept, 1000ms);

    // Commands for the old instrument on loop 5 must not be sent to the new one.
    ReplaceInstrument(5, 0x12);
    targets.clear();
    plant.SetResponse(4, ReadMeasurements, Multiplexer::Response{33}, 3);
    ASSERT_TRUE(slow->SendCommand(u"t2", ReadMeasurements));
    frame->WaitForCall(u"slow.OnTransactionResponse(t2");
    frame->WaitForCall(u"quick.OnAbort");
    EXPECT_EQ(targets, std::vector<int>(4, 4));
    frame->ShutDownDtm(u"T1");
}

// The frame releases the DTM during a command, and later during a scan. Neither release may cause a deadlock.
TEST_F(Jobs, EndWhenTheFrameReleasesTheDtm)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    child->SetResult(u"OnTransactionResponse", [&] {
        frame->DiscardDtm(u"T1");
        return Variant();
    });
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnTransactionResponse(t1");
    EXPECT_FALSE(child->SendCommand(u"t2", ReadMeasurements));

    frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
    frame->TakeCalls();
    GoOnline();
    frame->SetResult(u"OnProgress", [&] {
        if (frame->GetEntry(u"T1").dtm) frame->DiscardDtm(u"T1");
        return Variant();
    });
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    GetChannel(u"Channel_005").As<IFdtChannelSubTopology>()->ScanRequest(Bstr(u"s1").Get(), &isAccepted);
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    frame->WaitForCall(u"OnProgress");
    EXPECT_FALSE(frame->GetEntry(u"T1").dtm);
}

// The connection to the multiplexer is lost before the child DTM `second` has received its connect response. This child
// must still receive the response first, and then OnAbort().
TEST_F(Jobs, ReportANewConnectionBeforeTheyReportItsLoss)
{
    AddSecondInstrument();
    GoOnline();
    const ComPtr<ChildDtm> first = ConnectChild(u"first", u"Channel_005");
    const ComPtr<ChildDtm> second = AddChild(u"second", u"Channel_006");
    Event hasConnected(Event::Reset::Manual);
    // The DTM sends no other responses until this callback of `first` returns, so `second` must wait for its connect
    // response.
    first->SetResult(u"OnTransactionResponse", [&] {
        first->SetResult(u"OnTransactionResponse", Variant());
        EXPECT_TRUE(second->Connect(u"c1"));
        // The DTM handles requests in order, so it connects `second` before it sends command t2 to the instrument.
        EXPECT_TRUE(first->SendCommand(u"t2", ReadMeasurements));
        plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
            if (each.target == 4 && each.command == ReadMeasurements) hasConnected.Set();
        });
        WaitForObjectPumpingMessages(hasConnected);
        parent->AbortConnection(u"AB-1");
        return Variant();
    });
    ASSERT_TRUE(first->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"second.OnAbort");
    EXPECT_TRUE(second->ConnectionReference().empty());
    const Text calls = frame->TakeCalls();
    EXPECT_LT(calls.find(u"second.OnConnectResponse2"), calls.find(u"second.OnAbort"));
    frame->ShutDownDtm(u"T1");
}

// The child DTM must still receive a response to its connect request.
TEST_F(Jobs, ReconnectTheMultiplexerIfItsConnectionIsLostWhileAChildConnects)
{
    GoOnline();
    frame->WaitForCall(LoggedTransition(u"goingOnline", u"online"));
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    ASSERT_TRUE(child->Disconnect(u"d1"));
    frame->WaitForCall(u"child.OnDisconnectResponse(d1");
    frame->TakeCalls();

    parent->SetResponseTiming(ResponseTiming::OnDemand);
    ASSERT_TRUE(child->Connect(u"c2"));
    // This request switches the multiplexer to AMS mode, so that it forwards commands to the instruments.
    frame->WaitForCall(u"parent.TransactionRequest");
    ASSERT_TRUE(parent->RespondToOldestRequest());
    frame->WaitForCall(u"parent.ConnectRequest");
    ExpectedCall closed(*frame->Log(), LoggedTransition(u"online", u"communicationSet"));
    parent->AbortConnection(u"AB-1");
    closed.Wait();
    ExpectedCall isOnlineAgain(*frame->Log(), LoggedTransition(u"goingOnline", u"online"));
    // Respond automatically from now on, because the next request may arrive during RespondToOldestRequest().
    parent->SetResponseTiming(ResponseTiming::AfterReturn);
    ASSERT_TRUE(parent->RespondToOldestRequest());
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    isOnlineAgain.Wait();
    frame->ShutDownDtm(u"T1");
}

// The frame tells the DTM to disconnect before the parent DTM opens the connection. If the connection opens later, the
// DTM must abort it.
TEST_F(Jobs, AbortAConnectionThatOpensTooLate)
{
    parent->SetResponseTiming(ResponseTiming::OnDemand);
    frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
    frame->WaitForCall(u"parent.ConnectRequest");
    VARIANT_BOOL answer = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<IDtm>()->PrepareToReleaseCommunication(&answer);
    frame->WaitForCall(u"OnPreparedToReleaseCommunication");
    EXPECT_TRUE(parent->RespondToOldestRequest());
    EXPECT_EQ(ValueOf(frame->WaitForCall(u"parent.Abort").arguments[0], u"//@communicationReference"), u"AB-1");
    frame->DiscardDtm(u"T1");
}
