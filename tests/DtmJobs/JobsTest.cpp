// What children get from the multiplexer DTM, beyond the usual road of DTMCoreTest.cpp.
#include "tests/core/InstalledDtm.h"

#include "fdt/ITavrelAccess.h"
#include "platform/Event.h"

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

class Jobs : public InstalledDtm
{
protected:
    void PlugSecondInstrument()
    {
        plant.Plug({.loop = 5, .identity = {.maker = 0xDE, .type = 0x11, .id = {1, 2, 4}}, .tag = "OTHER"});
    }

    // By one with the same number, but of another type. The list is refreshed before whatever is asked next.
    void Replace(std::uint8_t loop, std::uint8_t type)
    {
        plant.Unplug(loop);
        plant.Plug({.loop = loop, .identity = {.maker = 0xDE, .type = type, .id = {1, 2, 3}}, .tag = "NEW"});
        VARIANT_BOOL isTaken = VARIANT_FALSE;
        frame->Dtm(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isTaken);
        EXPECT_EQ(isTaken, VARIANT_TRUE);
    }

    // The response code, or the communication error.
    Text Read(ChildDtm& child, std::u16string_view invokeId)
    {
        EXPECT_TRUE(child.Exchange(invokeId, 3));
        const Text answer = frame->WaitFor(u"child.OnTransactionResponse(" + Text(invokeId)).arguments[1];
        const Text error = ValueOf(answer, u"//@communicationError");
        return error != u"(none)" ? error : ValueOf(answer, u"//CommandResponse/@value");
    }

    // As the frame hears it.
    static Text Transition(std::u16string_view from, std::u16string_view to)
    {
        return u"OnStateTransition(T1, <FDT xmlns=\"x-schema:DTMStateSchema.xml\" "
               u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmStateTransition><PreviousState "
               u"fdt:dtmStateMachine=\"" +
               Text(from) + u"\"/><CurrentState fdt:dtmStateMachine=\"" + Text(to) + u"\"/>";
    }
};

} // namespace

TEST_F(Jobs, AskAnInstrumentAgainOnlyWhileItIsBusy)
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
        {34, 49, 50, u"0"},   {32, 50, 51, u"abort"}, {33, Multiplexer::c_always, 51, u"abort"},
        {35, 1, 1, u"abort"}, {64, 1, 1, u"64"},      {0x88, 1, 1, u"(none)"}, // No command response.
    };
    int number = 0;
    for (const auto& each : cases) {
        plant.AnswerAsUsual();
        plant.AnswerWith(4, ReadMeasurements, Multiplexer::Reply{each.status}, each.times);
        plant.TakeExchanges();
        EXPECT_EQ(Read(*child, u"t" + Text(1, static_cast<char16_t>(u'a' + number++))), each.answer)
            << int{each.status};
        EXPECT_EQ(Commands(4).size(), each.exchanges) << int{each.status};
        EXPECT_FALSE(child->Reference().empty()); // It stays connected.
    }
    frame->TakeDown(u"T1");
}

TEST_F(Jobs, EndTheConnectionOfAChildWhoseInstrumentIsSilent)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    plant.AnswerWith(4, ReadMeasurements, Multiplexer::c_silence);
    ASSERT_TRUE(child->Exchange(u"t1", ReadMeasurements));
    frame->WaitFor(u"child.OnAbort");
    EXPECT_FALSE(child->Exchange(u"t2", ReadMeasurements));
    plant.AnswerAsUsual();
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitFor(u"child.OnConnectResponse2(c2");
    EXPECT_EQ(Read(*child, u"t3"), u"0");
    frame->TakeDown(u"T1");
}

// The instrument keeps a child waiting that has given up.
TEST_F(Jobs, SendNothingForAChildThatHasAborted)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    const auto communication = Channel(u"Channel_005").As<IFdtCommunication>();
    plant.AnswerWith(4, ReadMeasurements, Multiplexer::Reply{33});
    plant.TakeExchanges();
    Event hasAborted(Event::Reset::Manual);
    plant.OnExchange([&](const Multiplexer::Exchanged& each) {
        if (each.command != ReadMeasurements) return;
        communication->Abort(Bstr(u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml'><Abort "
                                  u"communicationReference='" +
                                  child->Reference() + u"'/></FDT>")
                                 .Get());
        hasAborted.Set();
    });
    ASSERT_TRUE(child->Exchange(u"t1", ReadMeasurements));
    ASSERT_TRUE(child->Exchange(u"t2", ReadMeasurements)); // Purged.
    WaitForObjectPumpingMessages(hasAborted);
    frame->TakeDown(u"T1"); // Returns when the workers have ended.
    EXPECT_EQ(Commands(4), Bytes{ReadMeasurements});
    EXPECT_EQ(Count(frame->TakeCalls(), u"child.OnAbort"), 0);
}

TEST_F(Jobs, RefuseAChannelWithoutAnInstrument)
{
    GoOnline();
    const ComPtr<ChildDtm> child = AddChild(u"child", u"Channel_009");
    ASSERT_TRUE(child->Connect(u"c1"));
    const Text answer = frame->WaitFor(u"child.OnConnectResponse2(c1").arguments[2];
    EXPECT_EQ(ValueOf(answer, u"//@communicationError"), u"noConnection");
    EXPECT_FALSE(child->Exchange(u"t1", ReadMeasurements));

    // One that the parent cannot reach.
    const ComPtr<ChildDtm> other = AddChild(u"other", u"Channel_005");
    ASSERT_TRUE(other->Connect(u"c1"));
    frame->WaitFor(u"other.OnConnectResponse2(c1");
    ASSERT_TRUE(other->Disconnect(u"d1"));
    frame->WaitFor(u"other.OnDisconnectResponse(d1");
    parent->SetAnswer(u"ConnectRequest", Variant(false));
    ASSERT_TRUE(other->Connect(u"c2"));
    EXPECT_EQ(ValueOf(frame->WaitFor(u"other.OnConnectResponse2(c2").arguments[2], u"//@communicationError"),
              u"noConnection");
    frame->TakeDown(u"T1");
}

// Two children of one instrument, such as a DTM and a tool beside it.
TEST_F(Jobs, KeepAnInstrumentConnectedForItsLastChild)
{
    GoOnline();
    const ComPtr<ChildDtm> first = ConnectChild(u"first", u"Channel_005");
    const ComPtr<ChildDtm> second = MakeObject<ChildDtm>(frame->Log(), u"second");
    second->Join(Channel(u"Channel_005").As<IFdtCommunication>());
    ASSERT_TRUE(second->Connect(u"c1"));
    frame->WaitFor(u"second.OnConnectResponse2(c1");

    frame->TakeCalls();
    ASSERT_TRUE(first->Disconnect(u"d1"));
    frame->WaitFor(u"first.OnDisconnectResponse(d1");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 0);
    ASSERT_TRUE(first->Connect(u"c2"));
    frame->WaitFor(u"first.OnConnectResponse2(c2");

    frame->TakeCalls();
    ASSERT_TRUE(first->Disconnect(u"d2")); // Neither waits for the other.
    ASSERT_TRUE(second->Disconnect(u"d2"));
    frame->WaitFor(u"first.OnDisconnectResponse(d2");
    frame->WaitFor(u"second.OnDisconnectResponse(d2");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 1);
    frame->TakeDown(u"T1");
}

// Its DTM was connected meanwhile.
TEST_F(Jobs, EndTheConnectionToAnInstrumentThatHasBeenReplaced)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    const ComPtr<ChildDtm> other = MakeObject<ChildDtm>(frame->Log(), u"other");
    other->Join(Channel(u"Channel_005").As<IFdtCommunication>());

    Replace(4, 0x12);
    ASSERT_TRUE(child->Exchange(u"t1", ReadMeasurements));
    frame->WaitFor(u"child.OnAbort");
    EXPECT_FALSE(child->Exchange(u"t2", ReadMeasurements));
    EXPECT_EQ(Commands(4).back(), ReadTagDescriptorDate); // Of the refresh.

    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitFor(u"child.OnConnectResponse2(c2");
    EXPECT_EQ(Read(*child, u"t3"), u"0");

    // One that is left of the former instrument does not hold the new one.
    Replace(4, 0x13);
    ASSERT_TRUE(other->Connect(u"c1"));
    frame->WaitFor(u"other.OnConnectResponse2(c1");
    frame->TakeCalls();
    ASSERT_TRUE(other->Disconnect(u"d1"));
    frame->WaitFor(u"other.OnDisconnectResponse(d1");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 1);
    ExpectedCall ended(*frame->Log(), u"child.On"); // OnAbort, or the answer with that error.
    ASSERT_TRUE(child->Disconnect(u"d1"));
    ended.Wait();
    frame->TakeDown(u"T1");
}

// While loop 4 keeps its job waiting, those of loop 5 are done. None is sent twice.
TEST_F(Jobs, OfOtherGroupsNeedNotWaitOnAKX24)
{
    plant.SetModel(Multiplexer::Model::KX24);
    plant.SetPollingAddress(1);
    PlugSecondInstrument();
    frame->Dtm(u"T1").deviceType = u"Zorvik KX24 Multiplexer";
    GoOnline();
    const ComPtr<ChildDtm> slow = ConnectChild(u"slow", u"Channel_005");
    const ComPtr<ChildDtm> quick = ConnectChild(u"quick", u"Channel_006");

    plant.AnswerWith(4, ReadMeasurements, Multiplexer::Reply{33}, 3);
    plant.TakeExchanges();
    std::vector<int> targets;
    plant.OnExchange([&](const Multiplexer::Exchanged& each) {
        if (each.command != ReadMeasurements) return;
        targets.push_back(each.target);
        if (targets.size() > 1) return;
        EXPECT_TRUE(quick->Exchange(u"t1", ReadMeasurements)); // Behind the first job of the other loop.
        EXPECT_TRUE(quick->Exchange(u"t2", ReadMeasurements));
    });
    const auto slept = clock->Slept();
    ASSERT_TRUE(slow->Exchange(u"t1", ReadMeasurements));
    frame->WaitFor(u"slow.OnTransactionResponse(t1");
    frame->WaitFor(u"quick.OnTransactionResponse(t1");
    frame->WaitFor(u"quick.OnTransactionResponse(t2");
    EXPECT_EQ(targets, (std::vector<int>{4, 5, 4, 5, 4, 4}));
    EXPECT_EQ(clock->Slept() - slept, 1000ms); // Once, when nobody else had anything to do.

    // Nor does an instrument get the jobs of the one that it has replaced.
    Replace(5, 0x12);
    targets.clear();
    plant.AnswerWith(4, ReadMeasurements, Multiplexer::Reply{33}, 3);
    ASSERT_TRUE(slow->Exchange(u"t2", ReadMeasurements));
    frame->WaitFor(u"slow.OnTransactionResponse(t2");
    frame->WaitFor(u"quick.OnAbort");
    EXPECT_EQ(targets, std::vector<int>(4, 4));
    frame->TakeDown(u"T1");
}

// The user closes the project while something is under way.
TEST_F(Jobs, EndWithADtmThatIsDroppedInsideTheirCalls)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    child->SetAnswer(u"OnTransactionResponse", [&] {
        frame->LetGo(u"T1");
        return Variant();
    });
    ASSERT_TRUE(child->Exchange(u"t1", ReadMeasurements));
    frame->WaitFor(u"child.OnTransactionResponse(t1");
    EXPECT_FALSE(child->Exchange(u"t2", ReadMeasurements));

    frame->Dtm(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
    frame->TakeCalls();
    GoOnline();
    frame->SetAnswer(u"OnProgress", [&] {
        if (frame->Dtm(u"T1").dtm) frame->LetGo(u"T1");
        return Variant();
    });
    VARIANT_BOOL isTaken = VARIANT_FALSE;
    Channel(u"Channel_005").As<IFdtChannelSubTopology>()->ScanRequest(Bstr(u"s1").Get(), &isTaken);
    EXPECT_EQ(isTaken, VARIANT_TRUE);
    frame->WaitFor(u"OnProgress");
    EXPECT_FALSE(frame->Dtm(u"T1").dtm);
}

// The multiplexer's connection ends while the answer to a child is still on its way.
TEST_F(Jobs, EndAConnectionOnlyAfterTheyHaveToldOfIt)
{
    PlugSecondInstrument();
    GoOnline();
    const ComPtr<ChildDtm> first = ConnectChild(u"first", u"Channel_005");
    const ComPtr<ChildDtm> second = AddChild(u"second", u"Channel_006");
    Event hasConnected(Event::Reset::Manual);
    first->SetAnswer(u"OnTransactionResponse", [&] { // The job worker waits for this.
        first->SetAnswer(u"OnTransactionResponse", Variant());
        EXPECT_TRUE(second->Connect(u"c1"));
        EXPECT_TRUE(first->Exchange(u"t2", ReadMeasurements)); // Behind it.
        plant.OnExchange([&](const Multiplexer::Exchanged& each) {
            if (each.target == 4 && each.command == ReadMeasurements) hasConnected.Set();
        });
        WaitForObjectPumpingMessages(hasConnected);
        parent->AbortConnection(u"AB-1");
        return Variant();
    });
    ASSERT_TRUE(first->Exchange(u"t1", ReadMeasurements));
    frame->WaitFor(u"second.OnAbort");
    EXPECT_TRUE(second->Reference().empty());
    const Text calls = frame->TakeCalls();
    EXPECT_LT(calls.find(u"second.OnConnectResponse2"), calls.find(u"second.OnAbort"));
    frame->TakeDown(u"T1");
}

// The multiplexer's own connection goes while that of the instrument is opening.
TEST_F(Jobs, LeaveNoChildConnectedBelowAMultiplexerThatIsNot)
{
    GoOnline();
    frame->WaitFor(Transition(u"goingOnline", u"online"));
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    ASSERT_TRUE(child->Disconnect(u"d1"));
    frame->WaitFor(u"child.OnDisconnectResponse(d1");
    frame->TakeCalls();

    parent->AnswerWhen(When::Told);
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitFor(u"parent.TransactionRequest"); // The mode in which instruments are reached.
    ASSERT_TRUE(parent->Answer());
    frame->WaitFor(u"parent.ConnectRequest");
    ExpectedCall closed(*frame->Log(), Transition(u"online", u"communicationSet"));
    parent->AbortConnection(u"AB-1");
    closed.Wait();
    ExpectedCall isBack(*frame->Log(), Transition(u"goingOnline", u"online"));
    parent->AnswerWhen(When::Afterwards); // First: the next request may come while the parent answers.
    ASSERT_TRUE(parent->Answer());
    frame->WaitFor(u"child.OnConnectResponse2(c2");
    isBack.Wait();
    frame->TakeDown(u"T1");
}

TEST_F(Jobs, LeaveNoConnectionThatOpensTooLate)
{
    parent->AnswerWhen(When::Told);
    frame->TakeUp(u"T1", DtmStage::CommunicationSet);
    frame->WaitFor(u"parent.ConnectRequest");
    VARIANT_BOOL answer = VARIANT_FALSE;
    frame->Dtm(u"T1").dtm.As<IDtm>()->PrepareToReleaseCommunication(&answer);
    frame->WaitFor(u"OnPreparedToReleaseCommunication");
    EXPECT_TRUE(parent->Answer());
    EXPECT_EQ(ValueOf(frame->WaitFor(u"parent.Abort").arguments[0], u"//@communicationReference"), u"AB-1");
    frame->LetGo(u"T1");
}
