/*
 * Drives the multiplexer DTM through its COM interfaces and checks the calls it makes in return.
 * The tests use a simulated frame application, parent, child DTMs and multiplexer, all supplied by
 * the base fixture. A command from a child goes through the DTM to the parent and on to the
 * simulated plant, and the answer comes back as a logged call. Much of this happens after the
 * triggering call has returned, so the tests wait for log entries before they check results.
 * Taking the logged calls or plant exchanges between steps limits a later count to what happened
 * since then.
 */
#include "tests/core/InstalledDtm.h"

#include "fdt/DtmNotification.h"
#include "fdt/IDtm.h"
#include "fdt/IDtmInformation.h"
#include "fdt/IDtmInformation2.h"
#include "fdt/IDtmParameter.h"
#include "fdt/IFdtChannelScan.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "platform/Event.h"
#include "platform/Xml.h"
#include "tests/framework/SameXml.h"

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

// Adds access to the parameter document of the DTM registered as T1. The setters report whether
// the DTM accepted the document, so a test can check a refusal as easily as a success.
class DTMCore : public InstalledDtm
{
protected:
    // Changes only the short address within the complete parameter document. The DTM decides
    // whether the value is valid, so 7 returns true and 64 returns false.
    bool SetAddress(const char16_t* address) { return SetParameter(u"//@slaveAddress", address); }
    bool SetParameter(const char16_t* path, const char16_t* value)
    {
        // The document is const only as a handle. The selected node belongs to the same document,
        // so SetText changes what is sent back to the DTM.
        const XmlDocument document = LoadXml(GetParameters()).document;
        document.SelectOne(path).SetText(value);
        return SetParameters(document);
    }
    bool SetParameters(const XmlDocument& document)
    {
        // Starts as false, so a call that fails without writing an answer counts as a refusal.
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        frame->GetEntry(u"T1").dtm.As<IDtmParameter>()->SetParameters(nullptr, Bstr(document.ToXml()).Get(),
                                                                      &isAccepted);
        return isAccepted == VARIANT_TRUE;
    }
    // Reads the document from the DTM each time. Tests therefore see what the DTM holds now, not
    // what they last sent.
    Text GetParameters() { return GetText(&IDtmParameter::GetParameters, nullptr); }
};

} // namespace

// Takes one DTM from configuration through going online and offline to its final release. The
// order of the steps matters: the address is changed only after communication has been released,
// and the unload check needs every reference to be gone.
TEST_F(DTMCore, RunsThroughItsWholeLifeCycle)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    EXPECT_EQ(ValueOf(GetParameters(), u"//@fdt:tag"), u"Zorvik KX20 Multiplexer [0]");
    const auto channels = LoadXml(GetParameters()).document.Select(u"//fdt:ChannelReference/@idref");
    // An assertion, because front and back must not be called on an empty list.
    ASSERT_EQ(channels.size(), 32u);
    EXPECT_EQ(channels.front().InnerText(), u"Channel_001");
    EXPECT_EQ(channels.back().InnerText(), u"Channel_032");

    const Bstr phase(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml' operationPhase='runtime'/>");
    Text functions;
    // Joins the ids in document order with a space after each, so one comparison covers the set of
    // functions and their order. The expected text therefore ends with a space.
    for (const XmlNode& id : LoadXml(GetText(&IDtm::GetFunctions, phase.Get())).document.Select(u"//@functionId"))
        functions += id.InnerText() + u" ";
    EXPECT_EQ(functions, u"3 50 10 51 ");

    // Makes the parent answer after the request has returned, as opposed to during the call. It
    // must be set before the DTM gets its communication, because the connection request follows at
    // once.
    parent->SetResponseTiming(ResponseTiming::AfterReturn);
    frame->TakeCalls();
    frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
    frame->WaitForCall(u"OnFunctionChanged(T1)"); // Some functions are available only online.
    EXPECT_SAME_XML(frame->WaitForCall(u"parent.ConnectRequest").arguments[2],
                    Text(c_hartDocumentStart) + u"<ConnectRequest fdt:tag='Zorvik KX20 Multiplexer [0]'>"
                                                u"<ShortAddress shortAddress='0'/></ConnectRequest></FDT>");
    // The first command after connecting is checked by its raw number and data, independently of
    // the constants that other tests use.
    const Text first = frame->WaitForCall(u"parent.TransactionRequest").arguments[1];
    EXPECT_EQ(ValueOf(first, u"//@commandNumber"), u"247");
    EXPECT_EQ(ValueOf(first, u"//@byteArray"), u"01");

    frame->TakeCalls();
    ComPtr<IDtm> dtm = frame->GetEntry(u"T1").dtm.As<IDtm>();
    VARIANT_BOOL answer = VARIANT_FALSE;
    // Created before the request, so that the notification is noticed even though the calls are
    // taken from the log in between.
    ExpectedCall prepared(*frame->Log(), u"OnPreparedToReleaseCommunication(T1)");
    dtm->PrepareToReleaseCommunication(&answer);
    EXPECT_EQ(answer, VARIANT_TRUE);
    // The DTM must first return its answer and only then announce that it is ready. The
    // notification therefore must not be in the log yet.
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnPrepared"), 0);
    prepared.Wait();
    const Text ending = frame->TakeCalls();
    EXPECT_EQ(Count(ending, u"OnPreparedToReleaseCommunication"), 1);
    EXPECT_EQ(Count(ending, u"parent.DisconnectRequest"), 1);
    // The state change must come before the notification. If it were missing, find would return
    // npos, which is not less than the position of OnPrepared, so the check would also fail.
    EXPECT_LT(ending.find(u"<CurrentState fdt:dtmStateMachine=\"communicationSet\"/>"), ending.find(u"OnPrepared"));
    dtm->ReleaseCommunication(&answer);
    EXPECT_EQ(answer, VARIANT_TRUE);
    // Gives up the test's own reference. While it existed, the DTM could not be destroyed and the
    // unload check at the end would fail.
    dtm = nullptr;
    // The test called the DTM directly instead of going through the frame, so it must update the
    // frame's record of the stage itself.
    frame->GetEntry(u"T1").stage = DtmStage::Configured;

    EXPECT_TRUE(SetAddress(u"7"));
    // The default name contains the address, so changing the address from 0 to 7 also changes the
    // name from [0] to [7].
    EXPECT_EQ(ValueOf(GetParameters(), u"//@fdt:tag"), u"Zorvik KX20 Multiplexer [7]");
    EXPECT_GE(Count(frame->TakeCalls(), u"OnParameterChanged(T1"), 1);
    const Text before = GetParameters();
    // HART short addresses end at 63, so 64 is the first invalid one. The DTM must refuse it with
    // one message and keep the whole document as it was.
    EXPECT_FALSE(SetAddress(u"64"));
    EXPECT_EQ(Count(frame->TakeCalls(), u"The multiplexer cannot have this short address."), 1);
    EXPECT_EQ(GetParameters(), before);

    frame->ShutDownDtm(u"T1");
    // The parent also holds references to the DTM. They must go before the module can be unloaded.
    parent->ReleaseDtmReferences();
    EXPECT_TRUE(WaitUntilUnloadable());
}

// Closes and reopens the DTM to show that parameters survive in the data set. A name chosen by the
// user must not be replaced by the default name when the address changes.
TEST_F(DTMCore, StoresItsNameAndAddressInTheDataSet)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    // Replaces the DTM object but keeps the frame's entry with its data set. Whatever the new
    // object reports must therefore have come from storage.
    const auto reopen = [&] {
        frame->ShutDownDtm(u"T1");
        frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
        frame->AdvanceDtm(u"T1", DtmStage::Configured);
    };
    EXPECT_TRUE(SetParameter(u"//@fdt:tag", u"Boiler house"));
    // The second pass changes the address on a DTM that was loaded from the data set. The chosen
    // name must survive this as well as a change in the session in which it was entered.
    for (const auto* address : {u"7", u"9"}) {
        EXPECT_TRUE(SetAddress(address));
        reopen();
        EXPECT_EQ(ValueOf(GetParameters(), u"//@fdt:tag"), u"Boiler house");
        EXPECT_EQ(ValueOf(GetParameters(), u"//@slaveAddress"), address);
    }

    // The frame application makes the address read-only, but does not change anything else.
    const XmlDocument document = LoadXml(GetParameters()).document;
    // Only an attribute differs here, while name and address stay the same. The DTM must still
    // treat the document as changed and store it.
    document.SelectOne(u"//SlaveAddress").SetAttribute(u"fdt:writeAccess", u"0");
    EXPECT_TRUE(SetParameters(document));
    reopen();
    EXPECT_EQ(ValueOf(GetParameters(), u"//SlaveAddress/@fdt:writeAccess"), u"0");
}

// The instrument first responds with code 33 (delayed response), so the DTM repeats the command once.
TEST_F(DTMCore, ForwardsTheCommandsOfAChildToItsInstrument)
{
    // The DTM must be online first, since a child's connection runs through the DTM's own
    // connection to the multiplexer.
    GoOnline();
    const ComPtr<ChildDtm> child = AddChild(u"child", u"Channel_005");
    ASSERT_TRUE(child->Connect(u"c1"));
    const PeerCall connected = frame->WaitForCall(u"child.OnConnectResponse2(c1");
    EXPECT_EQ(ValueOf(connected.arguments[1], u"//@release"), u"1");
    // The DTM creates this reference, so its value is not known in advance. The test inserts it
    // into the expected documents to check that every answer names the same connection.
    const Text reference = child->ConnectionReference();
    EXPECT_SAME_XML(connected.arguments[2],
                    Text(c_hartDocumentStart) +
                        u"<ConnectResponse fdt:tag='' preambleCount='5' primaryMaster='1' communicationReference='" +
                        reference + u"'><ShortAddress shortAddress='0'/></ConnectResponse></FDT>");

    plant.TakeExchanges();
    // Loops count from 0 and channels from 1, so Channel_005 is loop 4. The values appear in the
    // answer as a big-endian float, a unit byte and another float: 12 is 41400000, the unit is 20
    // and 21.5 is 41AC0000.
    plant.SetMeasurement(4, {.current = 12, .unit = 0x20, .value = 21.5});
    // The final 1 limits this answer to a single exchange, so the repeated command gets the real
    // measurements.
    plant.SetResponse(4, ReadMeasurements, Multiplexer::Response{33}, 1);
    // The test measures the time that the DTM spends sleeping, not elapsed time, so it can require
    // exactly one pause of 1000 ms between the two attempts.
    const auto slept = clock->GetSleptTime();
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    EXPECT_SAME_XML(frame->WaitForCall(u"child.OnTransactionResponse(t1").arguments[1],
                    Text(c_hartDocumentStart) + u"<DataExchangeResponse commandNumber='3' communicationReference='" +
                        reference +
                        u"'><fdt:CommunicationData byteArray='414000002041AC0000'/><Status deviceStatus='0'>"
                        u"<CommandResponse value='0'/></Status></DataExchangeResponse></FDT>");
    EXPECT_EQ(clock->GetSleptTime() - slept, 1000ms);
    // Both attempts must reach the instrument, while the child sees only the one successful
    // response.
    EXPECT_EQ(TakeCommandNumbers(4), (Bytes{ReadMeasurements, ReadMeasurements}));
    const std::string log = ReadLog();
    EXPECT_NE(log.find("loop number:4, Cmd 3 error. response code: 33"), std::string::npos) << log;
    EXPECT_NE(log.find("loop number:4, Retry cmd 3. Retry counter: 1"), std::string::npos);

    frame->TakeCalls();
    ASSERT_TRUE(child->Disconnect(u"d1"));
    const Text ended = frame->WaitForCall(u"child.OnDisconnectResponse(d1").arguments[1];
    EXPECT_EQ(ValueOf(ended, u"//DisconnectResponse/@communicationReference"), reference);
    // Ending the child's connection must close exactly one connection at the parent.
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 1);
    // The connection no longer exists, so the DTM must refuse the command at once instead of
    // accepting it and failing later.
    EXPECT_FALSE(child->SendCommand(u"t2", ReadMeasurements));
    frame->ShutDownDtm(u"T1");
}

// When the DTM sends a notification, the frame application may show a message to the user. The DTM must keep serving
// its child DTMs while this message is open.
TEST_F(DTMCore, ServesItsChildrenWhileTheFrameShowsAMessage)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const ComPtr<ChildDtm> child = AddChild(u"child", u"Channel_005");
    // Waits for the complete answer inside the frame's callback. If the DTM blocked its children
    // until the notification returned, this wait could not end successfully.
    const auto exchange = [&](std::u16string_view id) {
        EXPECT_TRUE(child->SendCommand(id, ReadMeasurements));
        frame->WaitForCall(u"child.OnTransactionResponse(" + Text(id));
    };
    int notificationCount = 0;
    frame->SetResult(u"OnStateTransition", [&] {
        // The counter goes up before the nested calls, because the waits below may deliver further
        // state changes. Only the first one runs the exchange; the others return at once.
        if (++notificationCount > 1) return Variant();
        EXPECT_TRUE(child->Connect(u"c1"));
        frame->WaitForCall(u"child.OnConnectResponse2(c1");
        exchange(u"online");
        return Variant();
    });
    GoOnline();
    // Makes sure that the callback really ran. Without this check the test would pass even if no
    // notification had arrived.
    ASSERT_GE(notificationCount, 1);

    // Repeats the check for the scan response, which is another call that the frame may hold open.
    frame->SetResult(u"OnScanResponse", [&] {
        exchange(u"scanned");
        return Variant();
    });
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    GetChannel(u"Channel_005").As<IFdtChannelScan>()->ScanRequest(Bstr(u"s1").Get(), nullptr, &isAccepted);
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    frame->WaitForCall(u"OnScanResponse(s1");

    // Waits for the notification as a whole, whereas the callback below checks what happens while
    // it is still open.
    ExpectedCall lost(*frame->Log(), u"OnStateTransition");
    // The child must learn of the lost connection while the frame is still inside this
    // notification. After that, its commands must be refused.
    frame->SetResult(u"OnStateTransition", [&] {
        frame->WaitForCall(u"child.OnAbort");
        EXPECT_FALSE(child->SendCommand(u"lost", ReadMeasurements));
        return Variant();
    });
    parent->AbortConnection(u"AB-1"); // AB-1 is the connection to the multiplexer.
    lost.Wait();
    // Removes the callback before the shutdown. Another state change would otherwise wait for a
    // second OnAbort and send another command to the child.
    frame->SetResult(u"OnStateTransition", Variant());
    frame->ShutDownDtm(u"T1");
}

// When the multiplexer connection is lost, each connected child must be told about its own
// connection. One child that connects again must then be enough to bring the DTM back online.
TEST_F(DTMCore, NotifiesItsChildrenWhenTheParentAbortsTheConnection)
{
    // Loop 5 belongs to Channel_006. The last byte of the id differs from that of the instrument
    // on loop 4, so the DTM can tell the two apart.
    plant.AddInstrument({.loop = 5, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 4}}, .tag = "OTHER"});
    GoOnline();
    const ComPtr<ChildDtm> first = ConnectChild(u"first", u"Channel_005");
    const ComPtr<ChildDtm> second = ConnectChild(u"second", u"Channel_006");
    // Saved while the connections exist, to compare them with the references in the abort
    // notifications.
    const Text references[] = {first->ConnectionReference(), second->ConnectionReference()};

    parent->AbortConnection(u"AB-1"); // AB-1 is the connection to the multiplexer.
    EXPECT_EQ(frame->WaitForCall(u"first.OnAbort").arguments[0], references[0]);
    EXPECT_EQ(frame->WaitForCall(u"second.OnAbort").arguments[0], references[1]);
    frame->WaitForCall(u"OnStateTransition(T1, <FDT xmlns=\"x-schema:DTMStateSchema.xml\" "
                       u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmStateTransition><PreviousState "
                       u"fdt:dtmStateMachine=\"online\"/><CurrentState fdt:dtmStateMachine=\"communicationSet\"/>");
    // Drops the two abort notifications, so that the later count of zero covers only the new
    // connection.
    frame->TakeCalls();

    // The multiplexer may have been replaced or lost power. The DTM must identify it again and enable AMS mode, so
    // that the multiplexer forwards commands to its instruments.
    plant.TakeExchanges();
    // The frame does not take part here: the child's request alone makes the DTM reconnect to the
    // multiplexer and report the online state once.
    ASSERT_TRUE(first->Connect(u"c2"));
    frame->WaitForCall(u"first.OnConnectResponse2(c2");
    EXPECT_EQ(TakeMultiplexerCommands(), (SentCommandList{{ReadIdentity}, {WriteMuxMode, "01"}}));
    const Text calls = frame->TakeCalls();
    EXPECT_EQ(Count(calls, u"OnAbort"), 0);
    EXPECT_EQ(Count(calls, u"<CurrentState fdt:dtmStateMachine=\"online\"/>"), 1);
    frame->ShutDownDtm(u"T1");
}

// The DTM is connected to the wrong multiplexer. Once the user corrects the address, the child DTM must reach the
// instrument that is connected to the correct multiplexer.
TEST_F(DTMCore, DiscardsTheInstrumentListWhenAnotherMultiplexerResponds)
{
    // Uses one id for both the connection and the command. Waiting for each answer ensures that
    // the plant has recorded the exchange before the test looks at it.
    const auto connect = [&](ChildDtm& child, const char16_t* invokeId) {
        EXPECT_TRUE(child.Connect(invokeId));
        frame->WaitForCall(u"child.OnConnectResponse2(" + Text(invokeId));
        EXPECT_TRUE(child.SendCommand(invokeId, ReadMeasurements));
        frame->WaitForCall(u"child.OnTransactionResponse(" + Text(invokeId));
    };
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    frame->ReleaseCommunication(u"T1");
    plant.TakeExchanges();
    GoOnline();
    connect(*child, u"c2");
    // The same multiplexer answers again, so the DTM may keep its instrument list. It identifies
    // the multiplexer and turns on forwarding, but sends no commands to build the list again.
    EXPECT_EQ(TakeSentCommands(plant),
              (SentCommandList{{ReadIdentity}, {WriteMuxMode, "01"}, {WriteMuxMode, "01"}, {ReadMeasurements, "", 4}}));
    frame->ReleaseCommunication(u"T1");

    // The known instrument moves to loop 9 and a different one takes its place on loop 4. If the
    // DTM still addressed the old instrument, the command would be recorded for loop 9.
    plant.RemoveInstrument(4);
    plant.AddInstrument(
        {.loop = 9, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 3}}, .tag = "TEST1234"});
    plant.AddInstrument({.loop = 4, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 4}}, .tag = "OTHER"});
    // The new id makes this a different multiplexer. Its polling address must match the address
    // set in the DTM below, or it would not answer.
    plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, 8}});
    plant.SetPollingAddress(1);
    SetAddress(u"1");
    GoOnline();
    // The open list window must be told to empty itself. This shows that the DTM discarded the old
    // list when it saw the new identity, before any refresh.
    EXPECT_SAME_XML(
        frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList)).arguments[1],
        u"<InstrumentList/>");
    connect(*child, u"c3");
    // Compares only the last command, because the number of identification commands before it does
    // not matter here.
    EXPECT_TRUE(EndsWith(TakeSentCommands(plant), {{ReadMeasurements, "", 4}}));
    frame->ShutDownDtm(u"T1");
}

// The DTM must not use the old multiplexer's instrument list, even if the first response of the new multiplexer is
// corrupted.
TEST_F(DTMCore, DoesNotUseTheInstrumentListOfAReplacedMultiplexer)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    plant.RemoveInstrument(4);
    plant.AddInstrument(
        {.loop = 9, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 3}}, .tag = "TEST1234"});
    plant.AddInstrument({.loop = 4, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 4}}, .tag = "OTHER"});
    plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, 8}});
    // In HART, a set top bit in the first status byte reports a communication error, so this
    // answer carries no usable identity. It is sent once, and a repeated request then receives the
    // new identity.
    plant.SetResponse(Multiplexer::c_self, ReadIdentity, Multiplexer::Response{0x88}, 1);
    parent->AbortConnection(u"AB-1"); // AB-1 is the connection to the multiplexer.
    frame->WaitForCall(u"child.OnAbort");
    // The child may connect without help from the frame. The DTM must restore its own connection
    // and identify the multiplexer on the way.
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnTransactionResponse(t1");
    EXPECT_TRUE(EndsWith(TakeSentCommands(plant), {{ReadMeasurements, "", 4}}));
    frame->ShutDownDtm(u"T1");
}

// A restarted multiplexer no longer forwards commands, but the DTM still believes that it does. A
// new connection from the child must be enough to reach the instrument again.
TEST_F(DTMCore, ReconnectsToAnInstrumentAfterAPowerFailure)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    // Goes straight to the plant, past the parent and the DTM, so neither of them sees the reset.
    plant.Exchange({}, ResetDevice, {}); // Simulate a power failure that the DTM does not notice.
    ASSERT_TRUE(child->Disconnect(u"d1"));
    frame->WaitForCall(u"child.OnDisconnectResponse(d1");
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnTransactionResponse(t1");
    EXPECT_TRUE(EndsWith(TakeSentCommands(plant), {{ReadMeasurements, "", 4}}));
    frame->ShutDownDtm(u"T1");
}

// A scan restarts the multiplexer, which then no longer forwards commands to instruments. The DTM must turn forwarding
// on again, even if the user cancels the scan during the restart.
TEST_F(DTMCore, KeepsOtherInstrumentsReachableWhenAScanIsCancelled)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    // Reconnect the DTM, so that the next scan restarts the multiplexer.
    frame->ReleaseCommunication(u"T1");
    GoOnline();
    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");

    // Scans a different channel from the child's. The child on Channel_005 did not ask for the
    // scan and must not suffer from it.
    const auto channel = GetChannel(u"Channel_007").As<IFdtChannelScan>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    VARIANT_BOOL isCancelled = VARIANT_FALSE;
    // Makes the restart outlast the reset command, so that the cancellation arrives while the
    // multiplexer is still restarting.
    plant.SetTaskDuration(ResetDevice, 3);
    // Runs during the reset exchange itself, which is the one reliable moment to cancel in the
    // middle of the restart.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == ResetDevice) channel->CancelAction(Bstr(u"s1").Get(), &isCancelled);
    });
    channel->ScanRequest(Bstr(u"s1").Get(), nullptr, &isAccepted);
    frame->WaitForCall(u"OnProgress(T1, The scan was cancelled.");
    // Advances the test's clock far beyond the restart. The child then sends its command without
    // reconnecting, so the DTM has to restore forwarding by itself.
    Clock::Sleep(1h);
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnTransactionResponse(t1");
    EXPECT_EQ(isCancelled, VARIANT_TRUE);
    // The order shows the recovery: the DTM first asks for the status, then turns forwarding on,
    // and only then does the child's command reach loop 4.
    EXPECT_TRUE(
        EndsWith(TakeSentCommands(plant), {{ReadAdditionalStatus}, {WriteMuxMode, "01"}, {ReadMeasurements, "", 4}}));
    frame->ShutDownDtm(u"T1");
}

// During the multiplexer's restart, the user reconnects the DTM and starts another scan. This scan must wait until the
// restart is complete, and the DTM must not show an error message.
TEST_F(DTMCore, WaitsForARestartThatBeganBeforeTheDtmWentOffline)
{
    GoOnline();
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    const auto dtm = frame->GetEntry(u"T1").dtm.As<IDtm>();
    const auto access = dtm.As<ITavrelAccess>();
    VARIANT_BOOL ignored = VARIANT_FALSE;
    // Acts on the first reset only. It removes itself first, so a reset during the second refresh
    // does not take the DTM offline again.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ResetDevice) return;
        plant.SetExchangeListener(nullptr);
        // The next 9 exchanges get no answer, whatever the command. The restart therefore
        // continues beyond the release of communication and into the new connection.
        plant.SetResponse(Multiplexer::c_self, Multiplexer::c_anyCommand, Multiplexer::c_silence, 9);
        // Called from inside the exchange, so the DTM must prepare its release while it is still
        // working on the refresh.
        dtm->PrepareToReleaseCommunication(&ignored);
    });
    access->RefreshInstrumentList(&ignored);
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    dtm->ReleaseCommunication(&ignored);
    frame->GetEntry(u"T1").stage = DtmStage::Configured;
    // Removes the messages from the first session, so the check for errors at the end covers only
    // the second one.
    frame->TakeCalls();

    GoOnline();
    access->RefreshInstrumentList(&ignored);
    // Waiting for the finished list first means that the error count below includes the whole time
    // in which the multiplexer was silent.
    const Text list =
        frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList)).arguments[1];
    EXPECT_EQ(ValueOf(list, u"//Instrument/@TAG"), u"TEST1234");
    const Text calls = frame->TakeCalls();
    EXPECT_EQ(Count(calls, u"OnErrorMessage") + Count(calls, u"UserDialog"), 0) << ToUtf8(calls);
    frame->ShutDownDtm(u"T1");
}

// The DTM goes offline during a scan, and the multiplexer is replaced. Once online again, the DTM must not show the old
// instruments.
TEST_F(DTMCore, ShowsNoInstrumentsOfAReplacedMultiplexer)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    // Reconnect the DTM, so that the next scan restarts the multiplexer.
    frame->ReleaseCommunication(u"T1");
    GoOnline();
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    frame->TakeCalls();
    const auto dtm = frame->GetEntry(u"T1").dtm.As<IDtm>();
    VARIANT_BOOL ignored = VARIANT_FALSE;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        // Takes the DTM offline at the moment of the restart, before the scan can finish.
        if (each.command == ResetDevice) dtm->PrepareToReleaseCommunication(&ignored);
    });
    GetChannel(u"Channel_007").As<IFdtChannelScan>()->ScanRequest(Bstr(u"s1").Get(), nullptr, &ignored);
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    dtm->ReleaseCommunication(&ignored);
    frame->GetEntry(u"T1").stage = DtmStage::Configured;
    frame->TakeCalls();

    // Only the identity changes, and the instruments stay in the plant. An empty list can
    // therefore only mean that the DTM noticed the other multiplexer, not that it found no
    // instruments.
    plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, 8}});
    GoOnline();
    EXPECT_SAME_XML(
        frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList)).arguments[1],
        u"<InstrumentList/>");
    frame->ShutDownDtm(u"T1");
}

// The multiplexer restarts and never responds again. The DTM may wait a minute the first time a child DTM connects,
// but not the second time.
TEST_F(DTMCore, StopsWaitingForAMultiplexerThatDoesNotRestart)
{
    GoOnline();
    const ComPtr<ChildDtm> child = AddChild(u"child", u"Channel_005");
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    const auto access = frame->GetEntry(u"T1").dtm.As<ITavrelAccess>();
    VARIANT_BOOL ignored = VARIANT_FALSE;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ResetDevice) return;
        // No count is given here, so the silence is permanent, unlike in the tests where the
        // multiplexer recovers.
        plant.SetResponse(Multiplexer::c_self, Multiplexer::c_anyCommand, Multiplexer::c_silence);
        access->CancelRefreshInstrumentList(&ignored);
    });
    access->RefreshInstrumentList(&ignored);
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::InstrumentListCancelled));
    // Taken after the refresh has been cancelled, so only the time spent on the two connections
    // counts.
    const auto slept = clock->GetSleptTime();
    for (const char16_t* id : {u"c1", u"c2"}) {
        // The child gets a connection response even though the multiplexer is silent. Waiting for
        // it makes sure that the first attempt is over before the second begins.
        ASSERT_TRUE(child->Connect(id));
        frame->WaitForCall(u"child.OnConnectResponse2(" + Text(id));
    }
    // Allows one wait of 60 seconds and 10 seconds for everything else. Two full waits would take
    // 120 seconds and fail.
    EXPECT_LT(clock->GetSleptTime() - slept, 70s);
    frame->ShutDownDtm(u"T1");
}

// Scans one channel through both scan interfaces and checks three outcomes: an instrument, an
// empty channel and a silent multiplexer.
TEST_F(DTMCore, ReportsTheInstrumentFoundByAChannelScan)
{
    plant.RemoveInstrument(4);
    // Each field has a distinct value, so a mix-up shows in the result. The type 0x11 becomes 17
    // and the id bytes 1, 2, 3 become 0x010203 = 66051. The byte 0x21 holds the hardware revision
    // in its upper five bits and the signaling code in its lower three, which gives 4.1.
    plant.AddInstrument({.loop = 4,
                         .identity = {.manufacturer = 0xDE,
                                      .type = 0x11,
                                      .id = {1, 2, 3},
                                      .universalRevision = 7,
                                      .deviceRevision = 2,
                                      .softwareRevision = 3,
                                      .hardwareAndSignaling = 0x21,
                                      .flags = 8},
                         .tag = "TEST1234"});
    GoOnline();
    const ComPtr<IFdtChannel> channel = GetChannel(u"Channel_005");
    // Without a request, it uses the older topology interface. With one, it uses IFdtChannelScan,
    // which leads to a different response call and a different document.
    const auto scan = [&](const char16_t* request) {
        // Created before the scan starts, so that even a very early response is not missed. The
        // two interfaces are told apart by the beginning of the logged call.
        ExpectedCall response(*frame->Log(),
                              request ? u"IScanIdentificationEvents::OnScanResponse(s1" : u"OnScanResponse(s1");
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        const auto topology = channel.As<IFdtChannelSubTopology>();
        if (request)
            channel.As<IFdtChannelScan>()->ScanRequest(Bstr(u"s1").Get(), Bstr(request).Get(), &isAccepted);
        else
            topology->ScanRequest(Bstr(u"s1").Get(), &isAccepted);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
        return response.Wait().arguments[1];
    };
    const auto topology = [](const Text& content) {
        return u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' "
               u"xmlns:hart='x-schema:FDTHARTCommunicationSchema.xml' xmlns:device='x-schema:DTMHARTDeviceSchema.xml' "
               u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
               content + u"</TopologyScan>";
    };
    const Text found = scan(nullptr);
    // The older format carries only the manufacturer, the type, the address and the tag. Here 0xDE
    // appears as 222 and 0x11 as 17.
    EXPECT_SAME_XML(found, topology(u"<device:HARTDevice hart:manufacturerId='222' hart:deviceTypeId='17' "
                                    u"hart:shortAddress='0' fdt:subDeviceType='' fdt:tag='TEST1234'/>"));

    EXPECT_SAME_XML(scan(u"<FDT xmlns='x-schema:DTMScanRequestSchema.xml' scanMode='allAddresses'/>"), uR"(
<FDT xmlns:DevScanId="x-schema:FDTHARTScanIdentSchema.xml" xmlns:hartident="x-schema:FDTHARTIdentSchema.xml"
    xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
  <DevScanId:ScanIdentifications fdt:busCategory="036D1498-387B-11D4-86E1-00E0987270B9" resultState="final">
    <DevScanId:ScanIdentification configuredState="configuredAndPhysicallyAvailable">
      <DevScanId:IdAddress hartident:shortAddress="0"/>
      <DevScanId:IdBusProtocol hartident:busProtocol="HART"/>
      <DevScanId:IdBusProtocolVersion hartident:universalCommandRevisionLevel="7"/>
      <DevScanId:IdManufacturer hartident:manufacturerIdentificationCode="222"/>
      <DevScanId:IdTypeID hartident:deviceTypeID="17"/>
      <DevScanId:IdSoftwareRevision hartident:softwareRevision="3"/>
      <DevScanId:IdHardwareRevision hartident:hardwareRevision="4.1"/>
      <DevScanId:IdTag hartident:tag="TEST1234"/>
      <DevScanId:IdSerialNumber hartident:deviceID="66051"/>
      <DevScanId:DeviceCommandRevisionLevel hartident:deviceCommandRevisionLevel="2"/>
      <DevScanId:DeviceFlag hartident:deviceFlag="8"/>
    </DevScanId:ScanIdentification>
  </DevScanId:ScanIdentifications>
</FDT>)");

    plant.RemoveInstrument(4);
    // An empty channel is a valid result: the scan must still respond, with a document that lists
    // no devices.
    EXPECT_SAME_XML(scan(nullptr), topology({}));

    frame->TakeCalls();
    plant.SetResponse(Multiplexer::c_self, Multiplexer::c_anyCommand, Multiplexer::c_silence);
    // A failed scan gives the same empty document as an empty channel. Only the progress text
    // tells them apart, which is why the test checks it below.
    EXPECT_SAME_XML(scan(nullptr), topology({}));
    frame->ShutDownDtm(u"T1"); // Delivers all progress reports.
    const Text calls = frame->TakeCalls();
    const std::size_t failure = calls.find(u"The scan failed., 100, 0)");
    // Must stop the test here. A search that starts at npos finds nothing, so the next check would
    // pass without proving anything.
    ASSERT_NE(failure, Text::npos);
    EXPECT_EQ(calls.find(u"The scan is complete.", failure), Text::npos);
}

// A KX21/22 has a separate module for every 16 channels. In this test, the second module (17 to 32) is missing.
TEST_F(DTMCore, ReportsChannelsOfMissingModules)
{
    const auto waitForError = [&](const char16_t* channel) {
        frame->WaitForCall(u"OnErrorMessage(T1, " + Text(channel) + u" does not exist on the connected multiplexer.");
    };
    plant.SetModel(Multiplexer::Model::KX21_22);
    plant.SetPollingAddress(1);
    // One bit for each module, starting with the lowest. Bit 1 is clear, so channels 17 to 32 are
    // missing, while 1 to 16 and 33 to 64 are present.
    plant.SetInstalledModules(0b1101);
    // Must be set before the DTM is advanced.
    frame->GetEntry(u"T1").deviceType = u"Zorvik KX21/22 Multiplexer";
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    // The DTM is offline, so it does not know which modules are missing.
    EXPECT_TRUE(AddChild(u"first", u"Channel_017"));
    // The DTM now learns which modules exist. It must also check the children that were added
    // earlier, so it reports Channel_017 without a new request.
    GoOnline();
    waitForError(u"Channel_017");
    // Channel_032 is the last channel of the missing module and Channel_033 the first of the next
    // one. Together they check the upper limit of the range.
    EXPECT_FALSE(AddChild(u"second", u"Channel_032"));
    waitForError(u"Channel_032");
    EXPECT_TRUE(AddChild(u"third", u"Channel_033"));

    frame->ReleaseCommunication(u"T1");
    // Once offline, the DTM must accept the channel that it has just refused, because what it knew
    // about the modules no longer applies.
    EXPECT_TRUE(AddChild(u"second", u"Channel_032"));
    frame->ShutDownDtm(u"T1");
}

// A reopened DTM must still know which channels are occupied, although no child has been added to
// the new object.
TEST_F(DTMCore, StoresItsChildrenInTheDataSet)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    ASSERT_TRUE(AddChild(u"child", u"Channel_005"));
    frame->ShutDownDtm(u"T1"); // During the shutdown, the DTM asks the frame application to save the data set.
    ASSERT_FALSE(frame->GetEntry(u"T1").dataSet.empty());

    frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    frame->TakeCalls();
    // The stored child occupies the channel, so the DTM must refuse a second device and say why.
    // The next channel shows that the refusal is limited to this one.
    EXPECT_FALSE(AddChild(u"other", u"Channel_005"));
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnErrorMessage(T1, There is already a device on this channel.)"), 1);
    EXPECT_TRUE(AddChild(u"other", u"Channel_006"));
    // Removes a child that this DTM object knows only from the data set. The channel must then be
    // free for another device.
    GetChannel(u"Channel_005").As<IFdtChannelSubTopology>()->OnRemoveChild(Bstr(u"child").Get());
    EXPECT_TRUE(AddChild(u"other", u"Channel_005"));
    frame->ShutDownDtm(u"T1");
}

// Closing the project must not hang on an answer that never comes, either for a child's command or
// for a connection made by a scan.
TEST_F(DTMCore, CanBeReleasedWhenTheParentDoesNotRespond)
{
    const auto shutDown = [&] {
        // Uses real time, not the test's clock, because the question is whether the shutdown
        // actually blocks.
        const auto start = std::chrono::steady_clock::now();
        frame->ShutDownDtm(u"T1");
        EXPECT_LT(std::chrono::steady_clock::now() - start, 30s);
    };
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    frame->TakeCalls();
    parent->SetResponseTiming(ResponseTiming::Never);
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    // The shutdown must begin only once the request is on its way, so that the DTM really has an
    // unanswered request at that moment.
    frame->WaitForCall(u"parent.TransactionRequest");
    shutDown();

    // During a scan, the parent does not respond when the DTM connects to the instrument that it has found.
    frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
    GoOnline();
    // Removes the connection request made while going online. The wait below can then match only
    // the connection that the scan opens to the instrument.
    frame->TakeCalls();
    // The parent falls silent when the scan reads the instrument's data, so the connection request
    // that follows is never answered.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == ReadInstrumentStaticData) parent->SetResponseTiming(ResponseTiming::Never);
    });
    VARIANT_BOOL ignored = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&ignored);
    frame->WaitForCall(u"parent.ConnectRequest");
    shutDown();
}

// The frame application may close the project during a call from the DTM. The DTM must not crash when it is released
// before its call returns.
TEST_F(DTMCore, CanBeReleasedDuringItsOwnNotifications)
{
    Event hasShutDown(Event::Reset::Manual);
    const auto shutDownDuring = [&](Peer& peer, const char16_t* beginning) {
        hasShutDown.Clear();
        // The listener outlives this lambda call, so it keeps its own copy of the pointer. It sets
        // isDone before the shutdown, because the shutdown can cause further calls with the same
        // beginning, which would otherwise start it again.
        peer.SetCallListener([&, beginning, isDone = false](const PeerCall& call) mutable {
            if (isDone || !call.ToLogLine().starts_with(beginning)) return;
            isDone = true;
            frame->ShutDownDtm(u"T1");
            hasShutDown.Set();
        });
    };
    GoOnline();
    shutDownDuring(*frame.Get(), u"OnProgress(T1");
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<IDtm>()->PrepareToReleaseCommunication(&isAccepted);
    // The calls from the DTM arrive through this thread's message queue. A wait that did not
    // process messages would keep out the very call that sets the event.
    EXPECT_TRUE(WaitForObjectPumpingMessages(hasShutDown, 30s));

    frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    shutDownDuring(*child, u"child.OnDisconnectResponse");
    EXPECT_TRUE(child->Disconnect(u"d1"));
    EXPECT_TRUE(WaitForObjectPumpingMessages(hasShutDown, 30s));
    // Drops the child's channel, which belongs to the DTM that has just been shut down.
    child->SetChannel(nullptr);
}

// The user closes the project while the DTM is connecting. The DTM must not report the multiplexer as unreachable.
TEST_F(DTMCore, ReportsNoErrorIfReleasedWhileConnecting)
{
    // Without an answer the DTM stays in the middle of connecting, which is the state this test
    // needs.
    parent->SetResponseTiming(ResponseTiming::Never);
    frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
    frame->WaitForCall(u"parent.ConnectRequest");
    // Clears the log just before the DTM is discarded, so any error found afterwards was caused by
    // the release.
    frame->TakeCalls();
    frame->DiscardDtm(u"T1");
    const Text calls = frame->TakeCalls();
    EXPECT_EQ(Count(calls, u"UserDialog"), 0);
    EXPECT_EQ(Count(calls, u"OnErrorMessage"), 0);
}

// Covers a refresh while offline, one that finds an instrument and one on an unsupported
// multiplexer. The return value says only that the refresh was accepted; its result arrives later
// as a notification.
TEST_F(DTMCore, RefreshesTheInstrumentListOnRequest)
{
    const auto refresh = [&] {
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        // A refusal is not a COM error. The call must return S_OK in either case and report the
        // decision through the flag.
        EXPECT_EQ(frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isAccepted), S_OK);
        return isAccepted == VARIANT_TRUE;
    };
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    EXPECT_FALSE(refresh());
    // Before the first refresh, the cached list must already be a valid document without entries,
    // not an empty text.
    EXPECT_SAME_XML(GetText(&ITavrelAccess::GetCachedInstrumentList), u"<InstrumentList/>");

    plant.RemoveInstrument(4);
    // The tag uses all 8 characters that HART allows and includes characters with a special
    // meaning in XML. The list must escape them.
    plant.AddInstrument(
        {.loop = 4, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 3}}, .tag = "A<B&C\"12"});
    GoOnline();
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    EXPECT_TRUE(refresh());
    const Text list =
        frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList)).arguments[1];
    EXPECT_SAME_XML(list,
                    u"<InstrumentList><Instrument Channel='5' TAG='A&lt;B&amp;C&quot;12' DeviceType='PT-11 Pressure' "
                    u"Manufacturer='Brelm'/></InstrumentList>");
    // Compares the texts exactly, not only as XML: the cached list must be the same document that
    // the windows received.
    EXPECT_EQ(GetText(&ITavrelAccess::GetCachedInstrumentList), list);
    EXPECT_GE(
        Count(frame->TakeCalls(), NotificationLinePrefix(u"list", DtmNotification::InstrumentListProgress, u"100)")),
        1);

    // Replace the multiplexer with a model that this DTM does not support.
    frame->ShutDownDtm(u"T1");
    plant.SetModel(Multiplexer::Model::KX24);
    frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
    // Clears the stored data as well, so the new DTM starts without anything saved while the
    // supported multiplexer was connected.
    frame->GetEntry(u"T1").dataSet = {};
    GoOnline();
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    // The refresh is accepted because the DTM is online. That the model is unsupported shows only
    // afterwards, as an empty list and an error message.
    EXPECT_TRUE(refresh());
    EXPECT_SAME_XML(
        frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList)).arguments[1],
        u"<InstrumentList/>");
    frame->WaitForCall(u"OnErrorMessage(T1, The multiplexer does not answer, or this DTM does not support it.)");
    frame->ShutDownDtm(u"T1");
}

// Checks the values that the user interfaces read by name. Types, letter case and the treatment of
// unknown names are part of what they can rely on.
TEST_F(DTMCore, ProvidesItsPropertiesToItsUserInterfaces)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const auto services = frame->GetEntry(u"T1").dtm.As<IDTMBaseServices>();
    const auto item = [&](const char16_t* name) {
        VARIANT value{};
        EXPECT_EQ(services->GetItem(Bstr(name).Get(), &value), S_OK);
        // Hands the raw VARIANT over to a wrapper, which then owns its contents. Clearing the
        // value here as well would free it twice.
        return Variant::Adopt(value);
    };
    EXPECT_EQ(VariantToText(item(u"DTMVersion")), u"1.11.0.832");
    EXPECT_EQ(VariantToText(item(u"NameOfDTMInTopology")), u"Zorvik KX20 Multiplexer [0]");
    EXPECT_EQ(VariantToText(item(u"DeviceCategory")), u"HART Multiplexer");
    EXPECT_EQ(item(u"CyclicTimeInterval").Type(), VT_UINT);
    EXPECT_EQ(VariantToInt(item(u"CyclicTimeInterval")), 10000);
    // Names are case-sensitive. An unknown name is not an error: the call returns S_OK and leaves
    // the value empty.
    EXPECT_EQ(item(u"cyclictimeinterval").Type(), VT_EMPTY);
    // Starts as true, so the expected false must have been written by the DTM.
    VARIANT_BOOL isSet = VARIANT_TRUE;
    services->SetItem(Bstr(u"Colour").Get(), Variant(u"red").Get(), &isSet);
    EXPECT_EQ(isSet, VARIANT_FALSE);

    // Language 0 is not in the language file. Selecting it succeeds, but changes nothing.
    frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
    VARIANT_BOOL answer = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<IDtm>()->SetLanguage(0, &answer);
    EXPECT_EQ(answer, VARIANT_TRUE);
    EXPECT_EQ(VariantToText(item(u"DeviceCategory")), u"HART Multiplexer");
    // Notifications arrive in order, so a notification about the language would arrive before this one.
    frame->GetEntry(u"T1").dtm.As<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &answer);
    frame->WaitForCall(
        NotificationLinePrefix(u"u1", DtmNotification::DtmInfoChanged, u"<DTMInfo isPrivateDialogEnabled"));
    EXPECT_EQ(Count(frame->TakeCalls(), u"languageChanged"), 0);

    // 7 is neither VARIANT_TRUE (-1) nor VARIANT_FALSE (0). If it is unchanged afterwards, the DTM
    // did not write to the output.
    VARIANT_BOOL untouched = 7;
    EXPECT_EQ(frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->IsMuxKX10(&untouched), E_NOTIMPL);
    EXPECT_EQ(untouched, 7);
    frame->ShutDownDtm(u"T1");
}

// Adds a language with a single translated text. Texts without a translation must still be
// returned in the default language.
TEST_F(DTMCore, SupportsPartlyTranslatedLanguages)
{
    const std::filesystem::path file = Settings::HomeFolder() / "installed/NLS/Language.xml";
    std::string texts = ReadFile(file);
    // The place must occur in the file, since the result of find is used without a check. The
    // addition goes directly behind its first occurrence.
    const auto insertAfter = [&](const std::string& place, const std::string& addition) {
        texts.insert(texts.find(place) + place.size(), addition);
    };
    insertAfter("<languages>", "<language lcid='1' code='part'/>");
    insertAfter("key=\"ID_CATEGORY_OF_DEVICE\">", "<locale code='part'>HART-Multiplexer</locale>");
    // The temporary stream is closed at the end of this statement, so the whole file is on disk
    // before the DTMs are advanced.
    std::ofstream(file) << texts;

    // The DTMs T1 and T2 share the translated texts, so T1 switches the language for both. When T2 is switched as well,
    // T2 must still notify its own window.
    frame->AddDtm({.systemTag = u"T2", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore")});
    for (const std::u16string_view tag : {u"T1", u"T2"}) {
        frame->AdvanceDtm(tag, DtmStage::Configured);
        frame->OpenControl(tag, c_onlineControlProgId, tag);
        const ComPtr<IUnknown> dtm = frame->GetEntry(tag).dtm;
        VARIANT_BOOL isSet = VARIANT_FALSE;
        dtm.As<IDtm>()->SetLanguage(1, &isSet);
        EXPECT_EQ(isSet, VARIANT_TRUE);
        // Also required for T2, for which the shared texts are already in the new language. Its
        // window must not depend on whether the switch changed anything.
        frame->WaitForCall(
            NotificationLinePrefix(tag, DtmNotification::DtmInfoChanged, u"<DTMInfo languageChanged='1'/>"));

        const auto text = [services = dtm.As<IDTMBaseServices>()](const char16_t* key) {
            Bstr translated;
            services->GetTranslatedText(Bstr(key).Get(), translated.Out());
            return Text(translated);
        };
        EXPECT_EQ(text(u"ID_CATEGORY_OF_DEVICE"), u"HART-Multiplexer");
        // The new language has no entry for this key, so the text comes from the default language.
        EXPECT_EQ(text(u"ID_MANUFACTURER"), u"Zorvik");
    }
    frame->ShutDownDtm(u"T2");
    frame->ShutDownDtm(u"T1");
}

// Checks the list of supported device types and the identification data of the first one.
TEST_F(DTMCore, DescribesItsDeviceTypes)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const Text information = GetText(&IDtmInformation::GetInformation);
    const auto types = LoadXml(information).document.Select(u"//fdt:DtmDeviceType");
    ASSERT_EQ(types.size(), 5u);
    // The icon path must lead to an installed file, or the frame application could not show the
    // icon.
    EXPECT_TRUE(Files::Exists(Files::Resolve(ValueOf(information, u"//fdt:DeviceIcon/@path"), {})));

    frame->TakeCalls();
    // Passes a device type exactly as the DTM described it. The bus category is the one used in
    // the scan results, but in lower case, so the DTM must not depend on the letter case.
    const Text identification =
        GetText(&IDtmInformation2::GetDeviceIdentificationInformation, Bstr(types[0].ToXml()).Get(),
                Bstr(u"036d1498-387b-11d4-86e1-00e0987270b9").Get());
    EXPECT_EQ(ValueOf(identification, u"//@hartident:deviceTypeID"), u"239");
    // If the identification document did not match the frame application's schemas, the DTM would report an error.
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnErrorMessage"), 0);
    frame->ShutDownDtm(u"T1");
}

// While the DTM is busy with a command, the user starts a refresh, cancels it, and starts another. The second refresh
// must still run.
TEST_F(DTMCore, RefreshesTheInstrumentListAfterACancelledRefresh)
{
    GoOnline();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    const auto access = frame->GetEntry(u"T1").dtm.As<ITavrelAccess>();
    bool isDone = false;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        // The order of the two conditions matters: std::exchange runs only for the child's
        // command, so other commands do not use up the single run. Later measurements return
        // without starting another refresh.
        if (each.command != ReadMeasurements || std::exchange(isDone, true)) return;
        VARIANT_BOOL ignored = VARIANT_FALSE;
        access->RefreshInstrumentList(&ignored);
        access->CancelRefreshInstrumentList(&ignored);
        access->RefreshInstrumentList(&ignored);
    });
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    // Both notifications must arrive: the cancellation for the first refresh and a new list for
    // the second. The DTM must not apply the cancellation to both.
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList));
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::InstrumentListCancelled));
    // Shows that the second refresh really searched the loops and found the one instrument in the
    // plant.
    EXPECT_EQ(LoadXml(GetText(&ITavrelAccess::GetCachedInstrumentList)).document.Select(u"//Instrument").size(), 1u);
    frame->ShutDownDtm(u"T1");
}

// While the multiplexer restarts, the parent closes the connection and the user repeats the refresh. The new refresh
// must keep trying until the multiplexer responds.
TEST_F(DTMCore, RefreshesTheInstrumentListWhileTheMultiplexerIsRestarting)
{
    GoOnline();
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    const auto access = frame->GetEntry(u"T1").dtm.As<ITavrelAccess>();
    VARIANT_BOOL ignored = VARIANT_FALSE;
    // Counts the status requests, which the DTM uses to find out whether the restart is over. The
    // first one loses the connection, and the second one repeats the refresh.
    int statusRequests = 0;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ReadAdditionalStatus) return;
        ++statusRequests;
        if (statusRequests == 1) parent->AbortConnection();
        if (statusRequests != 2) return;
        // Three more unanswered exchanges keep the multiplexer silent when the new refresh begins,
        // so a single attempt would not be enough.
        plant.SetResponse(Multiplexer::c_self, Multiplexer::c_anyCommand, Multiplexer::c_silence, 3);
        access->CancelRefreshInstrumentList(&ignored);
        access->RefreshInstrumentList(&ignored);
    });
    plant.SetTaskDuration(ResetDevice, 3);
    access->RefreshInstrumentList(&ignored);
    // The first refresh must be reported as cancelled, although its connection was also lost in
    // the meantime.
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::InstrumentListCancelled));
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList));
    // The single instrument proves that the repeated refresh waited for the multiplexer and did
    // not finish early with an empty list.
    EXPECT_EQ(LoadXml(GetText(&ITavrelAccess::GetCachedInstrumentList)).document.Select(u"//Instrument").size(), 1u);
    frame->ShutDownDtm(u"T1");
}
