/*
 * Drives a DTM's communication channel through its COM interfaces, with a simulated frame above it
 * and a child DTM below it. A child's request passes from the channel to a job handler, whose
 * callbacks supply the answer, and the response comes back as a call that the frame's log records.
 * The tests therefore wait for a recorded call, and take the recorded calls away before they check
 * the next step. Connections need the state Online, which the fixture sets up. The last test adds
 * a parent channel, so that commands travel from the children through the DTM to a device and
 * back.
 */
#include "framework/channels/Channel.h"
#include "common/HartProtocol.h"
#include "common/StringUtilities.h"
#include "framework/DTMStateMachine.h"
#include "framework/channels/ChannelCallbackBase.h"
#include "framework/communication/CommunicationProvider.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/data/DtmDeviceList.h"
#include "peers/communication/ParentChannel.h"
#include "peers/instrument/ChildDtm.h"
#include "platform/Deadline.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/TestDtm.h"
#include "tests/framework/TestJobHandler.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

constexpr std::u16string_view c_hart = u"036D1498-387B-11D4-86E1-00E0987270B9";

// The id and the tag are inserted without escaping, so they must not contain characters that are
// special in XML.
Text ChannelParameters(std::u16string_view id, std::u16string_view tag)
{
    return u"<FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
           u"<FDTChannelType><fdt:VersionInformation name=''/></FDTChannelType><FDTBasicChannel fdt:tag='" +
           Text(tag) + u"' fdt:id='" + Text(id) + u"'/></FDT>";
}

// Accepts every child and sets all slave addresses to 0, so that a test can tell from the result
// that the callback was used. `onValidate` lets a test run code in the middle of a validation.
struct ChannelCallback final : CChannelCallbackBase
{
    void Callback_SetChildrenAddresses(const Text&, CDtmDeviceList& devices) override
    {
        for (const XmlNode& device : devices.GetDevices())
            device.SetAttribute(u"slaveAddress", u"0");
    }
    bool Callback_ValidateChild(const Text&, CDTMProxy&, bool) override
    {
        if (onValidate) onValidate();
        return true;
    }
    std::function<void()> onValidate;
};

// A DTM with the channel Channel_001, and a child DTM below the channel. `handler` executes the child's requests.
class Channel : public DtmTest
{
protected:
    // The channel gets plain pointers to the handler, the callback and the channel number, so the
    // handler must exist before CreateChannel is called. The child is registered under the
    // channel's path because the channel is later asked to validate it by its tag C1. The final
    // TakeCalls drops the calls made during this setup, so that a test sees only its own.
    Channel()
    {
        handler = std::make_unique<TestJobHandler>(dtm->GetDtm().GetStatus(), dtm->GetDtm().GetNotification());
        const ComPtr<IFdtChannel> created = dtm->GetDtm().CreateChannel(CChannel::ScanAndCommunication, &dtm->GetDtm(),
                                                                        handler.get(), &callback, &channelNumber);
        created.As<IChannelConfiguration>()->SetChannelId(Bstr(u"Channel_001").Get());
        created.As<IChannelConfiguration>()->AddSupportedProtocol(Bstr(c_hart).Get(), Bstr(u"HART").Get());
        dtm->GetDtm().AddChannel(created, u"Channel_001");
        channel = created;
        child->SetChannel(created.As<IFdtCommunication>());
        frame->AddDtm({.systemTag = u"C1", .dtm = child->Identity(), .channelPath = u"T1/Channel_001"});
        SetState(DTMState::Online);
        frame->TakeCalls();
    }
    // The handler stops first, so that no job runs while the members are destroyed. `dtm` is null
    // if a test has released it.
    ~Channel() override
    {
        handler->Stop();
        if (dtm) SetState(DTMState::Configured);
    }

    void SetState(DTMState state) { dtm->GetDtm().GetStateMachine().SetState(state, true); }

    // Members are destroyed in reverse order, so `child` and `channel` give up their references
    // before the handler and the callback go, and the frame goes last.
    const FrameScope frame{FrameVersion::Fdt121};
    ComPtr<TestDtm> dtm = AddDtm(frame, DtmStage::Configured);
    ChannelCallback callback;
    // Passed to CreateChannel by address; an accepted connection request reports it to the handler
    // as `lastChannel`.
    std::uint32_t channelNumber = 7;
    std::unique_ptr<TestJobHandler> handler;
    ComPtr<IFdtChannel> channel;
    const ComPtr<ChildDtm> child = MakeObject<ChildDtm>(frame->Log(), u"child");
};

// The document that a child receives when the handler sets the version to {1, 2, 1, 0}.
constexpr std::u16string_view c_versionDocument =
    u"<FDT xmlns='x-schema:FDTConnectResponseSchema.xml'><ParentVersion><v:FDTVersion "
    u"xmlns:v='x-schema:DTMInformationSchema.xml' major='1' minor='2' release='1' build='0'/></ParentVersion></FDT>";

} // namespace

TEST_F(Channel, ReturnsAndAcceptsParameters)
{
    // The channel was given the protocol in upper case and is called here in lower case, so the
    // comparison must ignore case.
    const Bstr hart(ToLower(c_hart));
    const auto set = [&](const Text& parameters) {
        return CallForBool(*channel, &IFdtChannel::SetChannelParameters, BSTR(), hart.Get(), Bstr(parameters).Get());
    };
    // The path consists of the DTM's tag in the frame, a slash and the channel id.
    EXPECT_EQ(CallForText(*channel, &IFdtChannel::GetChannelPath), u"T1/Channel_001");
    const auto configuration = channel.As<IChannelConfiguration>();
    EXPECT_EQ(CallForText(*configuration, &IChannelConfiguration::GetChannelTag), u"CHANNEL_TAG");

    EXPECT_EQ(set(ChannelParameters(u"Channel_001", u"LT-1")), VARIANT_TRUE);
    // The data set must be locked before the change is announced and unlocked after it, so the
    // order of these calls matters.
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nSaveRequest(T1)\nOnParameterChanged(T1, )\nUnlockDataSet(T1)\n");
    EXPECT_SAME_XML(CallForText(*channel, &IFdtChannel::GetChannelParameters, BSTR(), hart.Get()),
                    ChannelParameters(u"Channel_001", u"LT-1"));
    EXPECT_TRUE(CStringUtilities::Contains(CallForText(*dtm.As<IDtmParameter>(), &IDtmParameter::GetParameters, BSTR()),
                                           u"idref=\"Channel_001\""));

    frame->TakeCalls();
    // The first document has an id that differs from the channel's only in case, the second a tag
    // with a slash. Each is rejected with a message to the user through the frame.
    for (const Text& rejected : {ChannelParameters(u"channel_001", u"T"), ChannelParameters(u"Channel_001", u"a/b")}) {
        EXPECT_EQ(set(rejected), VARIANT_FALSE);
        EXPECT_TRUE(
            CStringUtilities::EndsWith(frame->TakeCalls(), u"OnErrorMessage(T1, SetChannelParameters failed!)\n"));
    }
    // If the frame refuses the lock, the parameters stay as they were, and a lock that was never
    // obtained must not be released.
    frame->SetResult(u"LockDataSet", false);
    EXPECT_EQ(set(ChannelParameters(u"Channel_001", u"T")), VARIANT_FALSE);
    EXPECT_FALSE(CStringUtilities::Contains(frame->TakeCalls(), u"UnlockDataSet"));
    EXPECT_EQ(CallForText(*configuration, &IChannelConfiguration::GetChannelTag), u"LT-1");
}

// The attribute protectedByChannelAssignment makes a channel's parameters read-only, but only if the channel has the
// feature Protectable.
TEST_F(Channel, KeepsItsParametersIfItIsProtected)
{
    // Creates a channel with the given features and loads parameters that carry the protection
    // attribute. This first SetParameterXML succeeds even for a protectable channel, because the
    // protection arrives only with these parameters.
    const auto assignChannel = [&](std::uint32_t features, std::u16string_view id) {
        const auto created = dtm->GetDtm().CreateChannel(features, &dtm->GetDtm(), nullptr, nullptr, nullptr);
        const auto configuration = created.As<IChannelConfiguration>();
        configuration->SetChannelId(Bstr(id).Get());
        const Bstr parameters(
            CStringUtilities::Replace(ChannelParameters(id, u"LT-1"), u"<FDTBasicChannel",
                                      u"<FDTBasicChannel protectedByChannelAssignment='1' frameApplicationTag='F'"));
        EXPECT_EQ(configuration->SetParameterXML(parameters.Get()), S_OK);
        return configuration;
    };
    // The id "x" belongs to neither channel. SetParameterXML on the unprotected channel accepts it
    // all the same, whereas SetChannelParameters rejects a wrong id.
    const Bstr newParameters(ChannelParameters(u"x", u"LT-2"));
    const auto protectedChannel = assignChannel(CChannel::ScanAndCommunication | CChannel::Protectable, u"Channel_005");
    EXPECT_EQ(CallForBool(*protectedChannel, &IChannelConfiguration::IsChannelProtected), VARIANT_TRUE);
    // The result is built from 0x80040000 plus the error code, so a COM caller can tell protection
    // from other failures.
    EXPECT_EQ(protectedChannel->SetParameterXML(newParameters.Get()),
              MakeResult(0x80040000u + static_cast<std::uint32_t>(BaseErrorCode::ChannelProtected)));
    EXPECT_EQ(CallForText(*protectedChannel, &IChannelConfiguration::GetChannelTag), u"LT-1");
    const Text parameters = CallForText(*protectedChannel, &IChannelConfiguration::GetParameterXML);
    EXPECT_TRUE(CStringUtilities::Contains(parameters, u"frameApplicationTag=\"F\"")) << ToUtf8(parameters);

    const auto unprotectedChannel = assignChannel(CChannel::ScanAndCommunication, u"Channel_006");
    EXPECT_EQ(CallForBool(*unprotectedChannel, &IChannelConfiguration::IsChannelProtected), VARIANT_FALSE);
    EXPECT_EQ(unprotectedChannel->SetParameterXML(newParameters.Get()), S_OK);
}

TEST_F(Channel, OffersAnInterfaceOnlyIfItHasTheFeature)
{
    // As returns an empty pointer if the channel does not offer the interface, which becomes false
    // here.
    const auto offered = [&](std::uint32_t features) {
        const auto created = dtm->GetDtm().CreateChannel(features, &dtm->GetDtm(), nullptr, nullptr, nullptr);
        return std::array{static_cast<bool>(created.As<IFdtCommunication>()),
                          static_cast<bool>(created.As<IFdtChannelScan>())};
    };
    EXPECT_EQ(offered(CChannel::ScanAndCommunication), (std::array{true, true}));
    EXPECT_EQ(offered(CChannel::CommunicationOnly), (std::array{true, false}));
    EXPECT_EQ(offered(0), (std::array{false, false}));
}

TEST_F(Channel, RejectsConnectionsWithAWrongProtocolOrInAWrongState)
{
    const auto communication = channel.As<IFdtCommunication>();
    // Starts as true, so a false result must have been written by the channel.
    VARIANT_BOOL isAccepted = VARIANT_TRUE;
    const auto connect = [&](std::u16string_view protocol) {
        communication->ConnectRequest(child.Get(), Bstr(u"i").Get(), Bstr(protocol).Get(), nullptr, &isAccepted);
        return isAccepted;
    };
    // This protocol differs from c_hart in a single digit.
    EXPECT_EQ(connect(u"036D1499-387B-11D4-86E1-00E0987270B9"), VARIANT_FALSE);
    EXPECT_NE(log.Messages().find("Protocol is not supported\n036D1499"), std::string::npos);
    // Now the protocol is right and only the state is wrong; the log message names the state.
    SetState(DTMState::Configured);
    EXPECT_EQ(connect(c_hart), VARIANT_FALSE);
    EXPECT_NE(log.Messages().find("IFdtCommunication::ConnectRequest [State:Configured]"), std::string::npos);
    // An accepted request would have set this to 7, so neither of the two reached the handler.
    EXPECT_EQ(handler->lastChannel, 999u);
}

TEST_F(Channel, AcceptsOnlyChildrenThatRequireItsProtocol)
{
    const auto topology = channel.As<IFdtChannelSubTopology>();
    // The channel receives only the tag C1 and has to get the child from the frame.
    const auto validate = [&] {
        return CallForBool(*topology, &IFdtChannelSubTopology::ValidateAddChild, Bstr(u"C1").Get());
    };
    const auto category = [](std::u16string_view entries) {
        return u"<fdt:BusCategory busCategory='" + Text(c_hart) + u"'>" + Text(entries) + u"</fdt:BusCategory>";
    };
    const Text supported = u"<fdt:CommunicationTypeEntry communicationType='supported'/>";
    EXPECT_EQ(validate(), VARIANT_TRUE); // A protocol without a communication type counts as required.
    // A protocol that is merely supported is not enough, but an additional entry "required" makes
    // the child acceptable again.
    child->busCategories = category(supported);
    EXPECT_EQ(validate(), VARIANT_FALSE);
    child->busCategories = category(supported + u"<fdt:CommunicationTypeEntry communicationType='required'/>");
    EXPECT_EQ(validate(), VARIANT_TRUE);
    // Whatever the channel borrowed from the frame for the three validations must be returned,
    // also after the rejection.
    EXPECT_EQ(frame->CountUnreleasedReferences(), 0);

    const auto addresses = channel.As<IFdtChannelSubTopology2>();
    const auto list = [](std::u16string_view address) {
        return u"<FDT xmlns='x-schema:DTMDeviceListSchema.xml'><DeviceList><Device slaveAddress='" + Text(address) +
               u"'/></DeviceList></FDT>";
    };
    // Address 3 goes in and 0 comes out, so the changes that the callback makes to the device
    // nodes reach the caller.
    EXPECT_SAME_XML(CallForText(*addresses, &IFdtChannelSubTopology2::SetChildrenAddresses, Bstr(list(u"3")).Get()),
                    list(u"0"));
}

TEST_F(Channel, OutlivesItsDtm)
{
    // The destructor skips the state change once `dtm` is null, so the handler and the DTM are
    // brought to rest here.
    handler->Stop();
    SetState(DTMState::Configured);
    callback.onValidate = [&] { // The frame releases the DTM while the channel is executing a call.
        frame->DiscardDtm(u"T1");
        dtm = nullptr;
    };
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    // The DTM is released inside this call, yet the channel must still finish it and report the
    // callback's answer.
    channel.As<IFdtChannelSubTopology>()->ValidateAddChild(Bstr(u"C1").Get(), &isAccepted);
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    // From here on the channel has no DTM. Requests are turned down and the path is empty, but no
    // call fails with an error or touches the released DTM. `isAccepted` is still true from the
    // validation, so the last check proves that the channel wrote false.
    EXPECT_FALSE(child->Connect(u"i1"));
    EXPECT_EQ(CallForText(*channel, &IFdtChannel::GetChannelPath), u"");
    EXPECT_EQ(channel->SetChannelParameters(nullptr, nullptr, nullptr, &isAccepted), S_OK);
    EXPECT_EQ(isAccepted, VARIANT_FALSE);
}

TEST_F(Channel, ExecutesTheRequestsOfAChild)
{
    Text reference;
    // The handler chooses the version and the response text; the reference is kept to check that
    // the child and the handler's list see the same connection.
    handler->onConnect = [&](SchemaVersion& version, IConnection& connection) {
        version = {1, 2, 1, 0};
        reference = connection.GetCommunicationReference();
        return u"<R communicationReference='" + reference + u"'/>";
    };
    EXPECT_TRUE(child->Connect(u"i1"));
    const PeerCall connected = frame->WaitForCall(u"child.OnConnectResponse2(i1");
    EXPECT_SAME_XML(connected.arguments[1], c_versionDocument);
    EXPECT_EQ(connected.arguments[2], u"<R communicationReference='" + reference + u"'/>");
    // The response must arrive on the thread that made the request.
    EXPECT_EQ(connected.threadId, Thread::CurrentId());
    EXPECT_EQ(handler->GetReferences(), std::vector{reference});
    EXPECT_EQ(handler->lastChannel, 7u);

    // A standard exception is logged, and the child gets a general communication error in its
    // place, so it is never left without a response.
    handler->onTransaction = [](auto&, auto&) -> Text { throw std::runtime_error("boom"); };
    EXPECT_TRUE(child->SendCommand(u"i2", HartCommand::ReadIdentity));
    EXPECT_SAME_XML(frame->WaitForCall(u"child.OnTransactionResponse(i2").arguments[1],
                    u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                    u"<fdt:CommunicationError communicationError='unknownError' tag='KX20 [0]'/></FDT>");
    EXPECT_NE(log.Messages().find("Catched standard C++ exception\nboom"), std::string::npos);

    // An error with the code CommunicationError already carries the response document as its
    // detail. It is passed to the child unchanged and, unlike the exception above, adds nothing to
    // the log.
    const std::string before = log.Messages();
    handler->onTransaction = [](auto&, auto&) -> Text {
        throw CBaseException(u"test", BaseErrorCode::CommunicationError, u"<X/>");
    };
    EXPECT_TRUE(child->SendCommand(u"i3", HartCommand::ReadIdentity));
    EXPECT_EQ(frame->WaitForCall(u"child.OnTransactionResponse(i3").arguments[1], u"<X/>");
    EXPECT_EQ(log.Messages(), before);

    EXPECT_TRUE(child->Disconnect(u"i4"));
    frame->WaitForCall(u"child.OnDisconnectResponse(i4, D)");
    EXPECT_EQ(handler->GetCount(), 0u);
    // The connection is already gone, so a second disconnect is refused.
    EXPECT_FALSE(child->Disconnect(u"i5"));
}

TEST_F(Channel, RespondsToAnOlderChildWithoutAVersion)
{
    handler->onConnect = [](SchemaVersion& version, IConnection&) {
        version = {1, 2, 1, 0};
        return u"R";
    };
    // Without this interface the child can only be answered through OnConnectResponse, which has
    // no version argument, so the version set by the handler is dropped.
    child->RemoveInterface<IFdtCommunicationEvents2>();
    EXPECT_TRUE(child->Connect(u"i1"));
    frame->WaitForCall(u"child.OnConnectResponse(i1, R)");
    // Even an exception of an unknown type has to produce a response for i2, or the child would
    // wait forever.
    handler->onConnect = [](SchemaVersion&, IConnection&) -> Text { throw 1; };
    EXPECT_TRUE(child->Connect(u"i2"));
    frame->WaitForCall(u"child.OnConnectResponse(i2");
    EXPECT_EQ(handler->GetCount(), 1u); // The second connection failed, so it is not counted.
}

TEST_F(Channel, ScansForDevicesAndCancelsAScan)
{
    const auto scan = channel.As<IFdtChannelScan>();
    const Bstr reference(u"c1");
    const Bstr request(u"<FDT xmlns='x-schema:DTMScanRequestSchema.xml' scanMode='allAddresses'>"
                       u"<BusAddressRange busAddressBegin='0' busAddressEnd='15'/></FDT>");
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    scan->ScanRequest(reference.Get(), request.Get(), &isAccepted);
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    frame->WaitForCall(u"OnScanResponse(c1, <TopologyScan");
    frame->TakeCalls();

    Event isRunning(Event::Reset::Automatic);
    // This scan ends only when it is cancelled. The event makes sure that it is running before
    // CancelAction is called, so a job in progress is cancelled and not one still waiting.
    handler->onScan = [&](const std::function<bool()>& isCanceled) -> std::optional<Text> {
        isRunning.Set();
        while (!isCanceled())
            std::this_thread::yield();
        return u"S";
    };
    scan->ScanRequest(reference.Get(), request.Get(), &isAccepted);
    isRunning.Wait();
    // References are case-sensitive: "C1" does not match the running scan "c1".
    EXPECT_EQ(CallForBool(*scan, &IFdtChannelScan::CancelAction, Bstr(u"C1").Get()), VARIANT_FALSE);
    EXPECT_EQ(CallForBool(*scan, &IFdtChannelScan::CancelAction, reference.Get()), VARIANT_TRUE);
    // The scan returns "S" even though it was cancelled, and this result must be discarded. The
    // handler is stopped before the check, since a response from a scan still running could
    // otherwise come too late to be noticed.
    handler->Stop();
    EXPECT_FALSE(CStringUtilities::Contains(frame->TakeCalls(), u"OnScanResponse"));
    // No scan with this reference is left, so there is nothing to cancel.
    EXPECT_EQ(CallForBool(*scan, &IFdtChannelScan::CancelAction, reference.Get()), VARIANT_FALSE);
}

// A frame may use the same reference for scans of two multiplexers. Cancelling one scan must not cancel the other.
TEST_F(Channel, CancelsOnlyTheScanOfItsOwnDtm)
{
    // Both handlers share the DTM's status and notification and get the same reference, so only
    // the handler itself tells the two scans apart.
    TestJobHandler other(dtm->GetDtm().GetStatus(), dtm->GetDtm().GetNotification());
    const Bstr reference(u"c1");
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    for (TestJobHandler* each : {handler.get(), &other}) {
        Event isRunning(Event::Reset::Automatic);
        // The scan keeps running after this loop iteration, when `isRunning` no longer exists, so
        // the lambda must not use the event after setting it.
        each->onScan = [&isRunning](const std::function<bool()>& isCanceled) -> std::optional<Text> {
            isRunning.Set();
            // If the cancellation goes to the wrong scan, this one ends after ten seconds and
            // delivers "S", so the test fails and does not hang.
            const Deadline deadline(10s);
            while (!isCanceled() && deadline.RemainingTime() > 0ms)
                std::this_thread::yield();
            return u"S";
        };
        static_cast<IJobHandlerBase*>(each)->ScanRequest(reference.Get(), &isAccepted, nullptr);
        isRunning.Wait();
    }
    for (TestJobHandler* each : {handler.get(), &other}) {
        static_cast<IJobHandlerBase*>(each)->CancelAction(reference.Get(), &isAccepted, nullptr);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
        each->Stop();
        EXPECT_FALSE(CStringUtilities::Contains(frame->TakeCalls(), u"OnScanResponse"));
    }
}

// The DTM forwards the commands of all its children over one connection to its parent. If the parent aborts this
// connection, the DTM must notify the children.
TEST_F(Channel, ForwardsCommandsFromChildrenToTheDevice)
{
    // Answers every command with the same response. Its values return in the child's document
    // below: 32 as the command response, 64 as the device status and the three bytes as FE2603.
    const auto parent = MakeObject<ParentChannel>(frame->Log(), [](auto&&...) {
        return Multiplexer::Response{32, 64, {0xFE, 0x26, 0x03}};
    });
    parent->SetResponseTiming(ParentChannel::ResponseTiming::AfterReturn);
    // The fixture has left the DTM online, so it goes back to Configured and receives the parent
    // before it advances to CommunicationSet.
    SetState(DTMState::Configured);
    frame->GetEntry(u"T1").communication = parent;
    frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);

    CCommunicationProvider provider;
    provider.Initialize(dtm->GetDtm().GetStatus(), dtm->GetDtm().GetInterfaceAccess());
    // As observer, the handler learns that the parent has aborted the connection and can pass this
    // on to the children.
    provider.SetConnectionObserver(*handler);
    CHartAccessSynchron access;
    access.SetCommProvider(provider);
    access.SetConnectData(u"KX20 [0]", 0, u"");

    // Only the first child opens the connection to the parent, and the others share it. After an
    // abort IsConnected is false, so the next round opens a new one.
    handler->onConnect = [&](SchemaVersion&, IConnection& connection) {
        if (!access.IsConnected()) access.ConnectWithStoredData();
        return CHartXMLBuilder().BuildConnectResponse(u"", 5, true, connection.GetCommunicationReference(), 0);
    };
    // Unpacks the child's request, sends the command over the shared connection and packs the
    // answer under the reference of the child that asked. DataExchange fills in `status`, so it
    // must run before the response is built.
    handler->onTransaction = [&](IConnection& connection, const Text& request) {
        CHartXMLExtractor reader;
        reader.LoadXML(request);
        HARTStatus status;
        const Text bytes = access.DataExchange(reader.GetCommandNumber(), status, reader.GetByteArray());
        return CHartXMLBuilder().BuildDataExchangeResponse(
            reader.GetCommandNumber(), connection.GetCommunicationReference(), status, bytes, false);
    };

    std::vector<ComPtr<ChildDtm>> children;
    for (const std::u16string_view name : {u"a", u"b", u"c"}) {
        children.push_back(MakeObject<ChildDtm>(frame->Log(), name));
        children.back()->SetChannel(channel.As<IFdtCommunication>());
    }
    // The rounds after the first show that the children can connect again after an abort.
    for (int round = 0; round < 5; ++round) {
        for (const auto& each : children)
            EXPECT_TRUE(each->Connect(u"connect"));
        // The prefix "OnC" covers both forms of the connect response.
        for (const std::u16string_view name : {u"a.OnC", u"b.OnC", u"c.OnC"})
            frame->WaitForCall(name);
        for (const auto& each : children)
            EXPECT_TRUE(each->SendCommand(u"exchange", HartCommand::ReadIdentity));
        EXPECT_SAME_XML(frame->WaitForCall(u"a.OnTransactionResponse(exchange").arguments[1],
                        u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' "
                        u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DataExchangeResponse commandNumber='0' "
                        u"communicationReference='" +
                            children[0]->ConnectionReference() +
                            u"'><fdt:CommunicationData byteArray='FE2603'/><Status deviceStatus='64'>"
                            u"<CommandResponse value='32'/></Status></DataExchangeResponse></FDT>");
        // One child leaves by itself first, so the abort meets a handler with both closed and open
        // connections.
        EXPECT_TRUE(children[0]->Disconnect(u"disconnect"));
        parent->AbortConnection();
        frame->WaitForCall(u"c.OnAbort");
        // Child c may be notified before the handler has dropped its last connection, so the next
        // round waits until none is left. Messages are processed meanwhile, because this thread
        // must not block calls that are sent to it.
        while (handler->GetCount())
            PumpMessagesExceptInput();
        // Removes this round's calls; otherwise WaitForCall could find them in the next round and
        // return too early.
        frame->TakeCalls();
    }
    EXPECT_EQ(dtm->GetDtm().GetStatus().GetState(), DTMState::CommunicationSet);
    // The handler outlives this test, but its callbacks refer to local objects such as `access`.
    // It must therefore stop before the provider shuts down and these objects are destroyed.
    handler->Stop();
    provider.Shutdown();
    parent->ReleaseDtmReferences();
}
