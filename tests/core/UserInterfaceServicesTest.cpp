// Tests what the installed DTM does for its user interfaces: editing parameters, reading the event log, resetting the
// multiplexer and printing.
#include "tests/core/InstalledDtm.h"

#include "DeviceModel/dataset/AuditTrailEvent.h"
#include "fdt/DtmNotification.h"
#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IParameterAccess.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/UserInterfaces.h"
#include "platform/Numbers.h"
#include "tests/framework/SameXml.h"

#include <algorithm>
#include <map>

using namespace HartCommand;

namespace {

// Most tests use the multiplexer's two retry counts, parameters 19 and 20. WriteRetryCounts always writes both.
class UserInterfaceServices : public InstalledDtm
{
protected:
    UserInterfaceServices()
    {
        const std::uint8_t retryCounts[] = {1, 2};
        plant.Exchange({.isLong = false, .bytes = {0}}, WriteRetryCounts, retryCounts);
    }

    void GoOnlineWithControl()
    {
        GoOnline();
        frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
        WaitForCommandWorker();
    }

    // Waits until the command worker has executed all queued requests. Adds one entry to the audit trail.
    void WaitForCommandWorker()
    {
        CAuditTrailEvent event;
        event.InitFunctionEvent(u"settled");
        ExpectedCall settled(*frame->Log(), u"OnAuditTrailEvent");
        EXPECT_TRUE(SubmitRequest(c_offlineStoreId, EditRequestKind::LogAuditTrailEvent, event.GetXML()));
        settled.Wait();
    }

    template <typename Interface>
    ComPtr<Interface> GetDtm()
    {
        return frame->GetEntry(u"T1").dtm.As<Interface>();
    }

    std::string GetItemText(std::u16string_view name)
    {
        Variant value;
        EXPECT_EQ(GetDtm<IDTMBaseServices>()->GetItem(Bstr(name).Get(), value.Out()), S_OK);
        return ToUtf8(VariantToText(value.Get()));
    }

    bool SubmitRequest(std::int32_t store, EditRequestKind kind, std::u16string_view text)
    {
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(GetDtm<IParameterAccess>()->ManageEditSession(store, static_cast<std::int32_t>(kind),
                                                                Bstr(text).Get(), &result),
                  S_OK);
        return result != VARIANT_FALSE;
    }

    void BeginSession()
    {
        ExpectedCall hasReadValues(
            *frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::ConsistencyUploadHasEnded, u"success"));
        EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::BeginEditSession, u""));
        hasReadValues.Wait();
    }

    std::string GetAttribute(std::int32_t store, std::int32_t id, std::u16string_view name)
    {
        std::int32_t kind = 0;
        Bstr description;
        EXPECT_EQ(GetDtm<IParameterAccess>()->GetParameterDescription(store, id, &kind, description.Out()), S_OK);
        return ToUtf8(ValueOf(Text(description), u"/ControlData/@" + Text(name)));
    }

    std::string EnterValue(std::int32_t store, std::int32_t id, std::u16string_view value)
    {
        Bstr error;
        EXPECT_EQ(GetDtm<IParameterAccess>()->SetEngineeringValue(store, id, Bstr(value).Get(), error.Out()), S_OK);
        return ToUtf8(Text(error));
    }

    void EnterAndWrite(std::int32_t id, std::u16string_view value)
    {
        EXPECT_EQ(EnterValue(c_onlineStoreId, id, value), "");
        EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, NumberToText(id)));
    }

    // Blocks the command worker until UnblockWorker() is called. `work` must make the DTM send a command, which then
    // gets no response.
    void BlockWorker(const std::function<void()>& work)
    {
        parent->SetResponseTiming(ResponseTiming::OnDemand);
        ExpectedCall request(*frame->Log(), u"parent.TransactionRequest");
        work();
        request.Wait();
    }
    void BlockWorkerByReading(std::u16string_view parameter)
    {
        BlockWorker([&] { EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, parameter)); });
    }
    void UnblockWorker()
    {
        parent->SetResponseTiming(ResponseTiming::AfterReturn);
        EXPECT_TRUE(parent->RespondToOldestRequest());
    }

    std::vector<Multiplexer::ExchangeRecord> TakeExchangesOf(std::uint8_t command)
    {
        std::vector<Multiplexer::ExchangeRecord> found;
        for (Multiplexer::ExchangeRecord& each : plant.TakeExchanges())
            if (each.command == command) found.push_back(std::move(each));
        return found;
    }
};

using Bytes = std::vector<std::uint8_t>;

constexpr std::u16string_view c_onlineFunctionCall =
    u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'>"
    u"<FDTFunctionCall func:functionId='3'/></FDT>";

} // namespace

TEST_F(UserInterfaceServices, ChecksIdentityAndReadsValuesWhenAnEditSessionBegins)
{
    GoOnlineWithControl();
    EXPECT_EQ(GetItemText(u"IsIdentityCheckNeeded") + GetItemText(u"IsConsistencyUploadNeeded"), "11");
    frame->TakeCalls();
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::BeginEditSession, u""));
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ConsistencyUploadHasEnded));
    const Notifications updates = ParseNotifications(u"u1", frame->TakeCalls());
    for (const Notifications& expected :
         {Notifications{{DtmNotification::IdentityCheckStarts, u""}, {DtmNotification::IdentityCheckHasEnded, u"1"}},
          Notifications{{DtmNotification::ConsistencyUploadStarts, u""},
                        {DtmNotification::ConsistencyUploadProgress, u"0"},
                        {DtmNotification::ConsistencyUploadProgress, u"100"},
                        {DtmNotification::ConsistencyUploadHasEnded, u"success"}}})
        EXPECT_FALSE(std::ranges::search(updates, expected).empty()) << testing::PrintToString(updates);
    EXPECT_EQ(GetItemText(u"IsIdentityCheckNeeded") + GetItemText(u"IsConsistencyUploadNeeded"), "00");
}

TEST_F(UserInterfaceServices, SendsNoCommandsToAWrongMultiplexer)
{
    GoOnlineWithControl();
    BeginSession();
    // The multiplexer is replaced while the DTM is offline.
    frame->ReleaseCommunication(u"T1");
    plant.SetIdentity({.manufacturer = 1, .type = 2, .id = {5, 6, 7}});
    GoOnline();
    frame->TakeCalls();
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::BeginEditSession, u""));
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::IdentityCheckHasEnded, u"2"));
    frame->WaitForCall(u"UserDialog(");
    frame->WaitForCall(u"parent.DisconnectRequest");
    plant.TakeExchanges();
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ReadEventLog(0, &isAccepted), S_OK);
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ResetMuxDevice(&isAccepted), S_OK);
    WaitForCommandWorker();
    EXPECT_NE(GetText(&IDtmDocumentation::GetDocumentation, Bstr(c_onlineFunctionCall).Get()), u"");
    EXPECT_TRUE(plant.TakeExchanges().empty());
}

TEST_F(UserInterfaceServices, WritesTheEnteredValueAndSkipsDuplicateReads)
{
    GoOnlineWithControl();
    BeginSession();
    // Read parameter 19 offline first. The DTM must still read it from the multiplexer after that.
    EXPECT_TRUE(SubmitRequest(c_offlineStoreId, EditRequestKind::ReadParameter, u"19"));
    WaitForCommandWorker();
    plant.TakeExchanges();

    BlockWorkerByReading(u"78");
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));

    // Limit the queue to one request. The full queue must reject read requests, but not the user's changes.
    VARIANT_BOOL isSet;
    const Variant one(u"1");
    EXPECT_EQ(GetDtm<IDTMBaseServices>()->SetItem(Bstr(u"MaxNumberOfWorkerQueueItems").Get(), one.Get(), &isSet), S_OK);
    EXPECT_FALSE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"29"));
    UnblockWorker();
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"20"));
    EXPECT_EQ(TakeExchangesOf(ReadMuxConfiguration).size(), 1u);
    EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value") + GetAttribute(c_onlineStoreId, 19, u"available"), "11");

    frame->TakeCalls();
    EnterAndWrite(19, u"3");
    frame->WaitForCall(u"OnEndTransaction");
    const auto written = TakeExchangesOf(WriteRetryCounts);
    ASSERT_EQ(written.size(), 1u);
    EXPECT_EQ(written.front().request, (Bytes{3, 2}));
    const Text calls = frame->TakeCalls();
    EXPECT_EQ(Count(calls, u"OnStartTransaction"), 1);
    EXPECT_EQ(Count(calls, u"fdt:name=\"busyretrycount\""), 1);

    // Parameter 19 has no action that runs after an edit.
    EXPECT_FALSE(SubmitRequest(c_onlineStoreId, EditRequestKind::RunPostEditAction, u"19"));
    // Notifications arrive in order, so a notification about an edit action would arrive before this value.
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"88"));
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"88"));
    EXPECT_EQ(Count(frame->TakeCalls(), NotificationLinePrefix(u"u1", DtmNotification::EditActionPage)), 0);
}

TEST_F(UserInterfaceServices, WritesEveryCommandToTheLogFile)
{
    const std::size_t before = ReadLog().size();
    plant.TakeExchanges();
    GoOnlineWithControl();
    BeginSession();
    EXPECT_EQ(EnterValue(c_onlineStoreId, 19, u"3"), "");
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, u"19"));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"29"));
    ExpectedCall last(*frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::EventLogRead));
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ReadEventLog(0, &isAccepted), S_OK);
    last.Wait();

    std::map<std::uint8_t, int> sent;
    for (const Multiplexer::ExchangeRecord& each : plant.TakeExchanges())
        ++sent[each.command];
    EXPECT_TRUE(sent.contains(WriteRetryCounts) && sent.contains(ReadFrameCounts) && sent.contains(ReadEventLog));
    const Text log = FromUtf8(ReadLog().substr(before));
    for (const auto& [command, times] : sent) {
        EXPECT_EQ(Count(log, u"\nSending cmd " + NumberToText(command) + u", request: "), times) << int{command};
        EXPECT_EQ(Count(log, u"\nCmd " + NumberToText(command) + u" ok. response: "), times) << int{command};
    }
}

// The user enters values during a read. The response contains the old values, which must not replace the entries.
TEST_F(UserInterfaceServices, WritesValuesThatAreEnteredDuringARead)
{
    GoOnlineWithControl();
    BeginSession();
    plant.TakeExchanges();
    BlockWorkerByReading(u"19");

    for (const auto& [id, value] : {std::pair(19, u"3"), {20, u"5"}, {19, u"4"}}) {
        EnterAndWrite(id, value);
    }
    ExpectedCall last(*frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"88"));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"88"));
    UnblockWorker();
    last.Wait();
    const auto written = TakeExchangesOf(WriteRetryCounts);
    EXPECT_EQ(written.size(), 2u); // Two, not three, because the second entry for parameter 19 replaced the first.
    EXPECT_EQ(written.back().request, (Bytes{4, 5}));
    // The audit trail must contain both entries for parameter 19.
    EXPECT_EQ(Count(frame->TakeCalls(), u"fdt:name=\"busyretrycount\""), 2);
}

// The user enters a value while the DTM is still reading the old one. The user must continue to see the new value.
TEST_F(UserInterfaceServices, ShowsAnEntryUntilItIsWrittenOrDiscarded)
{
    GoOnlineWithControl();
    BeginSession();
    EXPECT_EQ(EnterValue(c_onlineStoreId, 19, u"3"), "");
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
    WaitForCommandWorker();
    EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), "3");
    BlockWorkerByReading(u"78");
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, u"19"));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::DropQueuedWrites, u""));
    EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), "1"); // The value that the device returned above.
    UnblockWorker();
    WaitForCommandWorker();

    plant.TakeExchanges();
    BlockWorker([&] { EnterAndWrite(19, u"3"); });
    EnterAndWrite(19, u"1"); // The user enters the old value again.
    EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), "1");
    ExpectedCall last(*frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"88"));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"88"));
    UnblockWorker();
    last.Wait();
    EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), "1");
    std::vector<Bytes> written;
    for (const Multiplexer::ExchangeRecord& each : TakeExchangesOf(WriteRetryCounts))
        written.push_back(each.request);
    EXPECT_EQ(written, (std::vector<Bytes>{{3, 2}, {1, 2}}));

    EXPECT_EQ(EnterValue(c_onlineStoreId, 19, u"3"), "");
    frame->ReleaseCommunication(u"T1");
    GoOnline();
    EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), "1"); // The entry was never written.
}

// An open window keeps polling its values. If the same error occurs each time, the DTM must show only one message box.
TEST_F(UserInterfaceServices, ReportsARepeatedErrorResponseOnce)
{
    GoOnlineWithControl();
    BeginSession();
    const auto read = [&](bool isRejected) {
        plant.ClearResponses();
        if (isRejected) plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::Response{16});
        EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"29"));
    };
    const auto readAndWait = [&](bool isRejected) {
        read(isRejected);
        WaitForCommandWorker();
        PumpMessagesExceptInput(); // The DTM shows the message box on this thread.
    };
    int openedMessages = 0;
    int closedMessages = 0;
    frame->SetResult(u"UserDialog", [&] {
        if (++openedMessages == 1)
            // Polling fails again while the message box is open. The DTM must not show a second message box.
            for (const bool isRejected : {false, true})
                readAndWait(isRejected);
        ++closedMessages;
        return Variant();
    });
    read(true);
    frame->WaitForCall(u"UserDialog");
    readAndWait(true);
    EXPECT_EQ(std::pair(openedMessages, closedMessages), std::pair(1, 1));
    readAndWait(false);
    readAndWait(true);
    EXPECT_EQ(openedMessages, 2);

    frame->ReleaseCommunication(u"T1");
    GoOnline();
    BeginSession();
    readAndWait(true);
    EXPECT_EQ(openedMessages, 3); // After a reconnect, the error is reported again.
}

// One command writes the tag, the descriptor and the date. To change one of them, the DTM must first read the rest.
TEST_F(UserInterfaceServices, SendsCurrentDeviceValuesForUnchangedParameters)
{
    constexpr std::int32_t tag = 2, descriptor = 89;
    const auto pack = [](const char* name, const char* text) {
        Bytes data = EncodePackedAscii(name, 8);
        std::ranges::copy(EncodePackedAscii(text, 16), std::back_inserter(data));
        data.insert(data.end(), {24, 12, 125});
        return data;
    };
    const auto write = [&](std::int32_t id) {
        EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, NumberToText(id)));
    };
    const auto written = [&] {
        WaitForCommandWorker();
        std::vector<Bytes> requests;
        for (const Multiplexer::ExchangeRecord& each : TakeExchangesOf(WriteTagDescriptorDate))
            requests.push_back(each.request);
        return requests;
    };
    plant.Exchange({.isLong = false, .bytes = {0}}, WriteTagDescriptorDate, pack("MUX", "OLD"));
    GoOnlineWithControl();
    BeginSession();
    plant.TakeExchanges();

    // If the DTM cannot read the tag and the date, it must not write the descriptor.
    const std::string initial = GetAttribute(c_onlineStoreId, descriptor, u"value");
    const std::optional<Multiplexer::Response> replies[] = {Multiplexer::c_silence, Multiplexer::Response{16},
                                                            Multiplexer::Response{0, 0, Bytes(9)}};
    for (const auto& reply : replies) {
        plant.ClearResponses();
        plant.SetResponse(Multiplexer::c_self, ReadTagDescriptorDate, reply);
        EXPECT_EQ(EnterValue(c_onlineStoreId, descriptor, u"NEW"), "");
        frame->TakeCalls();
        write(descriptor);
        EXPECT_EQ(written(), std::vector<Bytes>());
        EXPECT_EQ(GetAttribute(c_onlineStoreId, descriptor, u"value"), initial);
        frame->WaitForCall(u"OnErrorMessage(T1, Descriptor cannot be written.");
    }
    plant.ClearResponses();

    // The user enters a descriptor and a tag before either is written, so each write command must contain both.
    EXPECT_EQ(EnterValue(c_onlineStoreId, descriptor, u"NEW") + EnterValue(c_onlineStoreId, tag, u"PUMP"), "");
    write(descriptor);
    WaitForCommandWorker();
    write(tag);
    EXPECT_EQ(written(), (std::vector<Bytes>{pack("PUMP", "NEW"), pack("PUMP", "NEW")}));

    // The multiplexer rejects the descriptor "REFUSED". The next write command changes the tag, and must contain
    // the old descriptor "NEW".
    plant.SetResponse(Multiplexer::c_self, WriteTagDescriptorDate, Multiplexer::Response{7}, 1);
    EXPECT_EQ(EnterValue(c_onlineStoreId, descriptor, u"REFUSED"), "");
    frame->TakeCalls();
    write(descriptor);
    EXPECT_EQ(written(), (std::vector<Bytes>{pack("PUMP", "REFUSED")}));
    // WaitForCommandWorker() starts one transaction. The rejected write must not start another.
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnStartTransaction"), 1);
    EXPECT_EQ(EnterValue(c_onlineStoreId, tag, u"VALVE"), "");
    write(tag);
    EXPECT_EQ(written(), (std::vector<Bytes>{pack("VALVE", "NEW")}));

    // Another host changes the tag. After more than 10 seconds, the DTM must read the tag again before it writes the
    // descriptor.
    plant.Exchange({.isLong = false, .bytes = {0}}, WriteTagDescriptorDate, pack("BOILER", "NEW"));
    plant.TakeExchanges();
    Clock::Sleep(std::chrono::seconds(11));
    EXPECT_EQ(EnterValue(c_onlineStoreId, descriptor, u"NEWER"), "");
    write(descriptor);
    EXPECT_EQ(written(), (std::vector<Bytes>{pack("BOILER", "NEWER")}));
}

// After a successful write, the DTM must show the written value, even if the response contains no data.
TEST_F(UserInterfaceServices, KeepsAWrittenValueThatTheResponseDoesNotContain)
{
    GoOnlineWithControl();
    BeginSession();
    for (const bool isRejected : {false, true}) {
        if (isRejected) plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration, Multiplexer::Response{16});
        EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
        WaitForCommandWorker();
    }
    for (const char16_t* value : {u"3", u"4"}) {
        if (value == Text(u"4")) // Respond to the first attempt with "busy".
            plant.SetResponse(Multiplexer::c_self, WriteRetryCounts, Multiplexer::Response{HartResponse::Busy}, 1);
        plant.SetResponse(Multiplexer::c_self, WriteRetryCounts, Multiplexer::Response{0}, 1);
        EXPECT_EQ(EnterValue(c_onlineStoreId, 19, value), "");
        frame->TakeCalls();
        EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, u"19"));
        WaitForCommandWorker();
        EXPECT_EQ(Count(frame->TakeCalls(), u"OnErrorMessage"), 0);
        EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), ToUtf8(value));
    }
}

// Users can enter a value only if the DTM sends it to the multiplexer. They can enter the index, which is part of the
// request for the instrument list. They cannot enter the instrument count, because the DTM only reads it.
TEST_F(UserInterfaceServices, AcceptsOnlyValuesThatACommandSends)
{
    constexpr std::int32_t instrumentCount = 13, index = 23, instrumentList = 24;
    GoOnlineWithControl();
    BeginSession();
    frame->TakeCalls();
    EXPECT_EQ(EnterValue(c_onlineStoreId, instrumentCount, u"7"), "This value is not allowed.");
    EXPECT_EQ(GetAttribute(c_onlineStoreId, instrumentCount, u"value"), "0");
    EXPECT_EQ(EnterValue(c_onlineStoreId, index, u"7"), "");
    // The DTM must reject both write requests, because no command writes the instrument count or the index.
    for (const std::int32_t id : {instrumentCount, index})
        EXPECT_FALSE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, NumberToText(id)));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, NumberToText(instrumentList)));
    WaitForCommandWorker();
    const auto read = TakeExchangesOf(ReadInstrumentList);
    ASSERT_EQ(read.size(), 1u);
    EXPECT_EQ(read.front().request, (Bytes{0, 7}));
    // The only audit trail entry comes from WaitForCommandWorker(). The rejected requests must not add any.
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnAuditTrailEvent"), 1);
}

// The user enters a value, but discards it before the DTM has sent it to the multiplexer. The old value must reappear.
TEST_F(UserInterfaceServices, RestoresTheOldValueWhenAnEntryIsDiscarded)
{
    GoOnlineWithControl();
    BeginSession();
    BlockWorkerByReading(u"19");
    const auto flush = [&] {
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(GetDtm<IParameterAccess>()->FlushWriteEditRequests(Bstr(u"").Get(), VARIANT_TRUE, &result), S_OK);
    };
    const auto drop = [&] { EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::DropQueuedWrites, u"")); };
    for (const std::function<void()>& discard : std::initializer_list<std::function<void()>>{flush, drop}) {
        EnterAndWrite(19, u"3");
        EnterAndWrite(19, u"4");
        ExpectedCall update(*frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"19"));
        discard();
        update.Wait();
        EXPECT_EQ(GetAttribute(c_onlineStoreId, 19, u"value"), "0");
    }
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnErrorMessage"), 0); // Discarding an entry is not an error.
}

// The user enters one value before the communication shuts down, one during the shutdown, and one after it. The DTM can
// no longer write these values, so it must show an error message for each.
TEST_F(UserInterfaceServices, ReportsEntriesThatAreLostWhenTheCommunicationEnds)
{
    GoOnlineWithControl();
    BeginSession();
    BlockWorkerByReading(u"78");
    EnterAndWrite(19, u"5");
    frame->TakeCalls();
    const auto enterTooLate = [&](std::int32_t id) {
        EXPECT_EQ(EnterValue(c_onlineStoreId, id, u"1"), "");
        EXPECT_FALSE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, NumberToText(id)));
    };
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    ExpectedCall ended(*frame->Log(), u"OnPreparedToReleaseCommunication");
    frame->SetResult(u"OnErrorMessage", [&] { // The message stays open until the communication has ended.
        frame->SetResult(u"OnErrorMessage", Variant());
        UnblockWorker();
        ended.Wait();
        return Variant();
    });
    EXPECT_EQ(GetDtm<IDtm>()->PrepareToReleaseCommunication(&isAccepted), S_OK);
    enterTooLate(20);
    ended.Wait();
    EXPECT_EQ(GetDtm<IDtm>()->ReleaseCommunication(&isAccepted), S_OK);
    EXPECT_EQ(GetDtm<IDtm>()->PrepareToRelease(&isAccepted), S_OK);
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    enterTooLate(18);
    for (const auto name : {u"Retries when busy", u"Retries after errors", u"Scan"})
        frame->WaitForCall(u"OnErrorMessage(T1, " + Text(name) + u" cannot be written.");
    EXPECT_EQ(Count(frame->TakeCalls(), u" cannot be written."), 3);
    for (const std::int32_t id : {18, 19, 20})
        EXPECT_EQ(GetAttribute(c_onlineStoreId, id, u"value"), "0");
}

TEST_F(UserInterfaceServices, KeepsANewerEntryWhenAnOlderOneIsRejected)
{
    GoOnlineWithControl();
    BeginSession();
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
    WaitForCommandWorker();
    plant.TakeExchanges();
    plant.SetResponse(Multiplexer::c_self, WriteRetryCounts, Multiplexer::Response{9}, 1);

    BlockWorker([&] { EnterAndWrite(19, u"3"); });
    EXPECT_EQ(EnterValue(c_onlineStoreId, 19, u"4"), "");
    UnblockWorker();
    WaitForCommandWorker();
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::WriteParameter, u"19"));
    WaitForCommandWorker();
    const auto written = TakeExchangesOf(WriteRetryCounts);
    ASSERT_EQ(written.size(), 2u);
    EXPECT_EQ(written.front().request, (Bytes{3, 2}));
    EXPECT_EQ(written.back().request, (Bytes{4, 2}));
}

// The user enters a second tag before the DTM has sent the first. The DTM always sends the latest value, so both write
// commands contain the second tag. Even if the multiplexer rejects the first command, the DTM must send the second.
TEST_F(UserInterfaceServices, WritesANewerEntryEvenIfTheOlderWriteIsRejected)
{
    constexpr std::int32_t tag = 2;
    GoOnlineWithControl();
    BeginSession();
    plant.SetResponse(Multiplexer::c_self, WriteTagDescriptorDate, Multiplexer::Response{7}, 1);
    // Block the DTM while it reads the descriptor and the date, which it needs before it can write the tag.
    BlockWorker([&] { EnterAndWrite(tag, u"PUMP"); });
    EnterAndWrite(tag, u"VALVE");
    UnblockWorker();
    WaitForCommandWorker();
    const auto written = TakeExchangesOf(WriteTagDescriptorDate);
    ASSERT_EQ(written.size(), 2u);
    for (const Multiplexer::ExchangeRecord& each : written)
        EXPECT_TRUE(std::ranges::equal(std::span(each.request).first(6), EncodePackedAscii("VALVE", 8)));
}

// The user enters the same value again before the multiplexer responds to the first write. Both writes are rejected.
TEST_F(UserInterfaceServices, RestoresTheOldValueWhenTheSameEntryIsRejectedTwice)
{
    GoOnlineWithControl();
    BeginSession();
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
    WaitForCommandWorker();
    plant.TakeExchanges();
    plant.SetResponse(Multiplexer::c_self, WriteRetryCounts, Multiplexer::Response{9});
    // After a rejected write, the DTM reads the value back. If this read is rejected as well, the value must be marked
    // as unavailable.
    for (const char* available : {"1", "0"}) {
        if (available == std::string("0"))
            plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration, Multiplexer::Response{16});
        BlockWorker([&] { EnterAndWrite(19, u"3"); });
        EnterAndWrite(19, u"3");
        UnblockWorker();
        WaitForCommandWorker();
        EXPECT_EQ(TakeExchangesOf(WriteRetryCounts).size(), 2u);
        for (const auto& [id, value] : {std::pair(19, "1"), {20, "2"}}) {
            EXPECT_EQ(GetAttribute(c_onlineStoreId, id, u"value"), value);
            EXPECT_EQ(GetAttribute(c_onlineStoreId, id, u"available"), available) << id;
        }
    }
}

TEST_F(UserInterfaceServices, ConnectsToTheNewAddressOfTheMultiplexer)
{
    GoOnlineWithControl();
    BeginSession();
    ExpectedCall ended(*frame->Log(), u"OnStateTransition");
    parent->AbortConnection();
    ended.Wait();
    plant.SetPollingAddress(5);
    VARIANT_BOOL isSet = VARIANT_FALSE;
    EXPECT_EQ(GetDtm<ITavrelAccess>()->SetDTMShortAddress(5, &isSet), S_OK);

    ExpectedCall connect(*frame->Log(), u"parent.ConnectRequest");
    ExpectedCall value(*frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"19"));
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));
    EXPECT_EQ(ValueOf(connect.Wait().arguments[2], u"//@shortAddress"), u"5");
    value.Wait();
}

TEST_F(UserInterfaceServices, ChangesTheDataSetWithoutAMultiplexer)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    frame->TakeCalls();
    EXPECT_EQ(EnterValue(c_offlineStoreId, 19, u"4"), "");
    EXPECT_TRUE(SubmitRequest(c_offlineStoreId, EditRequestKind::AcceptChanges, u""));
    frame->WaitForCall(u"SaveRequest");
    EXPECT_EQ(Count(frame->TakeCalls(), u"fdt:name=\"busyretrycount\""), 1);
    EXPECT_EQ(GetAttribute(c_offlineStoreId, 19, u"value") + GetAttribute(c_offlineStoreId, 19, u"modified"), "40");

    EXPECT_EQ(EnterValue(c_offlineStoreId, 19, u"5"), "");
    EXPECT_TRUE(SubmitRequest(c_offlineStoreId, EditRequestKind::DiscardChanges, u""));
    WaitForCommandWorker();
    frame->TakeCalls();
    EXPECT_EQ(EnterValue(c_offlineStoreId, 20, u"3"), "");
    EXPECT_TRUE(SubmitRequest(c_offlineStoreId, EditRequestKind::AcceptChanges, u""));
    frame->WaitForCall(u"SaveRequest");
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnAuditTrailEvent"), 1); // Only parameter 20 has changed.

    EXPECT_EQ(EnterValue(c_offlineStoreId, 19, u"5"), "");
    EXPECT_TRUE(SubmitRequest(c_offlineStoreId, EditRequestKind::DiscardChanges, u""));
    EXPECT_FALSE(SubmitRequest(c_onlineStoreId, EditRequestKind::ReadParameter, u"19"));

    // The frame releases the DTM immediately after the user discards the change. The change must not be logged.
    frame->ShutDownDtm(u"T1");
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnAuditTrailEvent"), 0);
    EXPECT_TRUE(WaitUntilUnloadable());
}

TEST_F(UserInterfaceServices, ReadsTheEventLogAndResetsTheMultiplexer)
{
    plant.AddEvent({.number = 3, .time = 32000, .loop = 2, .text = "Pump"});
    GoOnlineWithControl();
    const auto read = [&](std::uint8_t acknowledged) {
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        ExpectedCall update(*frame->Log(), NotificationLinePrefix(u"u1", DtmNotification::EventLogRead));
        EXPECT_EQ(GetDtm<ITavrelAccess>()->ReadEventLog(acknowledged, &isAccepted), S_OK);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
        return update.Wait().arguments[1];
    };
    EXPECT_EQ(read(0), u""); // Not read, because the DTM has not identified the multiplexer yet.
    EXPECT_TRUE(TakeExchangesOf(ReadEventLog).empty());

    BeginSession();
    // The response lacks the time and the text of the event. The user must not be able to acknowledge this event,
    // because the multiplexer would then delete it.
    plant.SetResponse(Multiplexer::c_self, ReadEventLog, Multiplexer::Response{0, 0, {3, 1}}, 1);
    EXPECT_SAME_XML(read(0), u"<EventLog logEventNumber='0' numberOfEvents='1' time='' loopNumber='0' logText=''/>");
    frame->WaitForCall(u"OnErrorMessage(T1, The event log of the multiplexer cannot be read.)");
    EXPECT_SAME_XML(read(0),
                    u"<EventLog logEventNumber='3' numberOfEvents='1' time='1' loopNumber='2' logText='Pump'/>");
    constexpr auto none = u"<EventLog logEventNumber='0' numberOfEvents='0' time='' loopNumber='0' logText=''/>";
    plant.SetResponse(Multiplexer::c_self, ReadEventLog, Multiplexer::Response{HartResponse::Busy});
    EXPECT_SAME_XML(read(3), none);
    // No event is logged, because the busy multiplexer has not accepted the acknowledgement.
    EXPECT_EQ(ReadLog("Events.log"), "");
    plant.ClearResponses();
    EXPECT_SAME_XML(read(3), none);
    EXPECT_EQ(TakeExchangesOf(ReadEventLog).back().request, Bytes{3});
    const std::string log = ReadLog("Events.log");
    EXPECT_TRUE(log.ends_with("\nEvent Log Acknowledged \nLog_Event_Number=3, Number_Of_Events=1, Time=1, "
                              "Loop_Number=2\nLog_Text=Pump\n\n\n"))
        << log;

    plant.SetTaskDuration(ResetDevice, 2);
    const auto before = clock->GetSleptTime();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ResetMuxDevice(&isAccepted), S_OK);
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ResetHasEnded));
    EXPECT_GE((clock->GetSleptTime() - before).count(), 7000);
    Bytes commands = TakeCommandNumbers(Multiplexer::c_self);
    std::erase(commands, WriteMuxMode);
    EXPECT_EQ(commands, (Bytes{ResetDevice, ReadAdditionalStatus, ReadAdditionalStatus, ReadAdditionalStatus}));

    plant.SetResponse(Multiplexer::c_self, ResetDevice, Multiplexer::Response{16}, 1);
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ResetMuxDevice(&isAccepted), S_OK);
    frame->WaitForCall(u"OnErrorMessage(T1, The multiplexer could not be reset.)");

    // A restart that never ends must not delay the shutdown.
    plant.SetTaskDuration(ResetDevice, 1000000);
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ResetMuxDevice(&isAccepted), S_OK);
    frame->CloseControl(u"u1");
    frame->ShutDownDtm(u"T1");
    parent->ReleaseDtmReferences();
    EXPECT_TRUE(WaitUntilUnloadable());
}

TEST_F(UserInterfaceServices, ReportsThatInstrumentsAreUnreachableAfterAReset)
{
    GoOnlineWithControl();
    BeginSession();
    plant.SetResponse(Multiplexer::c_self, WriteMuxMode, Multiplexer::Response{0xC0}, 1); // A parity error on the line.
    frame->TakeCalls();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    EXPECT_EQ(GetDtm<ITavrelAccess>()->ResetMuxDevice(&isAccepted), S_OK);
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ResetHasEnded));
    frame->WaitForCall(u"OnErrorMessage(T1, The multiplexer cannot be reached, or does not pass commands on");
}

// The user cancels a scan and immediately enters a value. The DTM must write the value once the multiplexer has
// restarted.
TEST_F(UserInterfaceServices, WritesAValueAfterACancelledScan)
{
    GoOnlineWithControl();
    BeginSession();
    plant.TakeExchanges();
    VARIANT_BOOL ignored = VARIANT_FALSE;
    plant.SetTaskDuration(ResetDevice, 3);
    bool isCancelled = false;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ReadAdditionalStatus || std::exchange(isCancelled, true)) return;
        plant.SetResponse(Multiplexer::c_self, Multiplexer::c_anyCommand, Multiplexer::c_silence, 3);
        GetDtm<ITavrelAccess>()->CancelRefreshInstrumentList(&ignored);
        EnterAndWrite(19, u"3");
    });
    frame->TakeCalls();
    GetDtm<ITavrelAccess>()->RefreshInstrumentList(&ignored);
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ValueReceived, u"19"));
    WaitForCommandWorker();
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnErrorMessage"), 0);
    EXPECT_EQ(TakeExchangesOf(WriteRetryCounts).size(), 1u);
}

TEST_F(UserInterfaceServices, ProvidesTheModelAndAddressOfTheMultiplexer)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    EXPECT_EQ(GetText(&ITavrelAccess2::GetDeviceType), u"Zorvik KX20 Multiplexer");
    std::int16_t lowest = -1, highest = -1, address = -1;
    std::uint32_t page = 9;
    EXPECT_EQ(GetDtm<ITavrelAccess2>()->GetDTMShortAddressRange(&lowest, &highest), S_OK);
    EXPECT_EQ(GetDtm<ITavrelAccess2>()->GetEventLogPageType(&page), S_OK);
    EXPECT_EQ((std::vector<int>{lowest, highest, static_cast<int>(page)}), (std::vector<int>{0, 63, 1}));

    VARIANT_BOOL isSet = VARIANT_FALSE;
    EXPECT_EQ(GetDtm<ITavrelAccess>()->SetDTMShortAddress(64, &isSet), S_OK);
    EXPECT_EQ(isSet, VARIANT_FALSE);
    frame->TakeCalls();
    EXPECT_EQ(GetDtm<ITavrelAccess>()->SetDTMShortAddress(5, &isSet), S_OK);
    EXPECT_EQ(isSet, VARIANT_TRUE);
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnParameterChanged(T1"), 1);
    EXPECT_EQ(GetDtm<ITavrelAccess>()->GetDTMShortAddress(&address, &isSet), S_OK);
    EXPECT_EQ(address, 5);
    EXPECT_EQ(GetItemText(u"NameOfDTMInTopology"), "Zorvik KX20 Multiplexer [5]");
    EXPECT_EQ(GetAttribute(c_offlineStoreId, 1, u"value"), "5");

    std::int32_t store = 9;
    EXPECT_EQ(GetDtm<IParameterAccess>()->GetFunctionId(Bstr(c_onlineFunctionCall).Get(), &store), S_OK);
    EXPECT_EQ(store, c_onlineStoreId);
}

TEST_F(UserInterfaceServices, PrintsTheOnlineView)
{
    const auto print = [&](std::u16string_view functionCall) {
        const Text document = GetText(&IDtmDocumentation::GetDocumentation, Bstr(functionCall).Get());
        return ToUtf8(ValueOf(document, u"/FDT/@title") + u" " +
                      ValueOf(document, u"//DocumentVariable[@fdt:name='Requests to the multiplexer']/@fdt:display"));
    };
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    EXPECT_EQ(print(c_onlineFunctionCall), "Parameters in the multiplexer (none)");
    frame->WaitForCall(u"OnErrorMessage(T1, Not all values can be read from the multiplexer");
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent."), 0);

    GoOnlineWithControl();
    BeginSession();
    Clock::Sleep(std::chrono::seconds(11));
    Bytes counts(24);
    counts[3] = 7;
    plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::Response{0, 0, counts});
    EXPECT_TRUE(SubmitRequest(c_onlineStoreId, EditRequestKind::PrintDtmFunction, u"3"));
    EXPECT_EQ(print(frame->WaitForCall(u"OnPrint").arguments.back()), "Parameters in the multiplexer 7");
}
