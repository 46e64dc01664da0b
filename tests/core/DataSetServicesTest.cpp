/*
 * Runs the parameter transfers of a device model against a simulated multiplexer and checks the
 * results from three sides: the stored values, the commands sent and the calls the frame receives.
 * A test first scripts replies in `plant`, then starts a service through Transfer, which runs it
 * on the worker thread. Progress reports come back as messages posted to the test thread, so they
 * must be pumped before they are compared. Replies, recorded exchanges and frame calls accumulate
 * in the fixture, so tests discard or clear old ones wherever leftovers would distort a
 * comparison.
 */
#include "DeviceModel/commands/IHARTCommunication.h"
#include "DeviceModel/dataset/IDownloadService.h"
#include "DeviceModel/dataset/IOnlineConsistencyService.h"
#include "DeviceModel/dataset/IUploadService.h"
#include "DeviceModel/parameters/IParameterObserver.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "DtmSpecific/DeviceModelServicesInitializer.h"
#include "DtmSpecific/ZorvikMuxDeviceModel.h"
#include "common/HartProtocol.h"
#include "core/DeviceTypeInterface.h"
#include "core/MuxKX20Communication.h"
#include "core/ParameterTransfer.h"
#include "fdt/DtmNotification.h"
#include "fdt/UserInterfaces.h"
#include "framework/IDTMStatus.h"
#include "tests/core/AllowedList.h"
#include "tests/core/ConnectedDtm.h"
#include "tests/core/SentCommands.h"

using namespace HartCommand;

namespace {

// Tests how a device model reads its parameters from a simulated multiplexer (upload) and writes them to it (download).
class DataSetServices : public ConnectedDtm
{
protected:
    // The order matters: `multiplexer` is initialized before the model that was constructed from
    // it, and the connection is opened last, when both are ready to use `hartAccess`.
    DataSetServices()
    {
        CTestDtm& base = dtm->GetDtm();
        multiplexer.Initialize({.status = base.GetStatus(),
                                .notification = base.GetNotification(),
                                .interfaceAccess = base.GetInterfaceAccess(),
                                .multiplexer = hartAccess,
                                .getPollingAddress = [] { return std::uint8_t{0}; },
                                .muxType = *muxType},
                               {}, WriteAllowedMultiplexers(), c_defaultScrambleKey);
        model.InitializeWithDTM(base, hartAccess, {}, c_offlineControlProgId, c_onlineControlProgId);
        RunOnWorker([&] { hartAccess.Connect(u"KX20 [0]", 0, u""); });
    }

    // Runs an upload or a download on a worker thread. Returns "true" on success, "false" on failure, or "aborted".
    template <typename Service>
    std::string Transfer(Service& service, bool (Service::*perform)(bool&))
    {
        // The lambda writes to this local by reference, so returning it relies on RunOnWorker not
        // coming back before the lambda has finished.
        std::string result;
        RunOnWorker([&] {
            bool aborted = false;
            const bool hasSucceeded = (service.*perform)(aborted);
            // An abort takes precedence over the return value: if the service sets `aborted`, the
            // result is "aborted" even if it also returned true.
            result = aborted ? "aborted" : hasSucceeded ? "true" : "false";
            // During the transfer, the offline store is active. Afterwards, the online store must be active again.
            EXPECT_EQ(model.GetParameters().GetActiveVirtualMemoryID(), c_onlineStoreId);
        });
        return result;
    }

    // Returns what the DTM reported to the frame application during a transfer. The first line contains all progress
    // reports.
    std::string TakeTransferNotifications()
    {
        PumpMessagesExceptInput(); // The worker thread posts its progress reports to this thread.
        std::string progress, rest;
        std::istringstream calls(ToUtf8(frame->TakeCalls()));
        for (std::string call; std::getline(calls, call);) {
            // The marker is 18 characters long. The substring starts behind it and drops the last
            // character of the call, so "SERVICE_PROGRESS, 5, -1)" becomes "5, -1".
            const std::size_t title = call.find("SERVICE_PROGRESS, ");
            // This marker has 13 characters; the text between it and the next quotation mark is
            // kept. Calls that match none of the branches below are dropped, so unrelated frame
            // calls do not disturb the comparison.
            const std::size_t text = call.find("fdt:display=\"");
            if (title != std::string::npos)
                progress += call.substr(title + 18, call.size() - title - 19) + "; ";
            else if (text != std::string::npos)
                rest += call.substr(text + 13, call.find('"', text + 13) - text - 13) + "\n";
            else if (call.find("Transaction(") != std::string::npos || call.starts_with("SaveRequest"))
                rest += call + "\n";
        }
        // The line break is added even if there was no progress, so the first line is then empty.
        // How progress reports and other calls interleave is not preserved.
        return progress + "\n" + rest;
    }

    IVirtualMemory& Offline() { return model.GetParameters().GetVirtualMemory(c_offlineStoreId); }
    // Returns a snapshot as hex text. Tests compare two snapshots to find out whether a transfer
    // changed the offline values.
    Text OfflineValues() { return Offline().GetBuffer(false).ToHexString(); }

    // Members are destroyed in reverse order, so the declaration order lets the model go before
    // `multiplexer`, and `multiplexer` before the type object it was given in the constructor.
    const std::unique_ptr<CDeviceTypeInterface> muxType = CreateDeviceTypeInterface(u"Zorvik KX20 Multiplexer");
    CMuxKX20Communication multiplexer;
    CZorvikMuxDeviceModel model{multiplexer};
};

TEST_F(DataSetServices, UploadAllValuesOrNone)
{
    // The last argument limits the silence to one exchange. A single unanswered command is enough
    // to make the whole upload fail.
    plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::c_silence, 1);
    const Text before = OfflineValues();
    // Discards earlier calls, because the text below is compared exactly and must describe this
    // upload alone.
    frame->TakeCalls();
    EXPECT_EQ(Transfer(model.GetUploadService(), &IUploadService::PerformUploadFromDevice), "false");
    // The percentages fit steps of 100/21, rounded: step 1 gives 5, step 2 gives 10, step 3 gives
    // 14 and step 9 gives 43. The jump from 43 to 100 shows where the upload broke off. The
    // transaction must be closed after a failure too.
    EXPECT_EQ(TakeTransferNotifications(),
              "0, -1; 0, -1; 5, -1; 10, -1; 14, -1; 19, -1; 24, -1; 29, -1; 33, -1; 38, -1; 43, -1; 100, 0; \n"
              "OnStartTransaction(T1)\nUpload started.\nSaveRequest(T1)\n"
              "Error during Upload. Before image was applied.\nOnEndTransaction(T1)\n");
    // Commands before the silent one were already answered, so this also covers values that had
    // been read and must be undone.
    EXPECT_TRUE(OfflineValues() == before);
    EXPECT_NE(log.Messages().find("Error during upload"), std::string::npos);

    std::vector<std::uint8_t> frameCounts(24);
    // All other bytes are zero and parameter 29 must read 7 below, so byte 3 has to arrive as the
    // low byte of that parameter.
    frameCounts[3] = 7;
    // The fields of a response are the response status, the device status and the data.
    plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::Response{0, 0, frameCounts});
    EXPECT_EQ(Transfer(model.GetUploadService(), &IUploadService::PerformUploadFromDevice), "true");
    EXPECT_EQ(dtm->GetDtm().GetStatus().GetDataSetState(), FdtDataSetState::AllDataLoaded);
    EXPECT_EQ(Offline().GetParameter(29)->GetEngineeringValue(), u"7");
}

TEST_F(DataSetServices, DownloadTheDataSet)
{
    Text error;
    EXPECT_TRUE(Offline().GetParameter(19)->SetFromEngineeringValue(u"3", error));
    EXPECT_TRUE(Offline().GetParameter(20)->SetFromEngineeringValue(u"4", error));
    // Both entries must outlast this call, since the download is expected to write them.
    Offline().GetBufferAdministration().ApplyBeforeImage();
    EXPECT_EQ(Transfer(model.GetDownloadService(), &IDownloadService::PerformDownloadToDevice), "true");
    RunOnWorker([&] {
        HARTStatus status;
        // A cast to a reference throws std::bad_cast if the service has a different type, so there
        // is no null case to check.
        auto& communication = dynamic_cast<IHARTCommunication&>(model.GetCommunicationService());
        // Asks the multiplexer itself instead of the store, which proves that the values arrived.
        // Each count takes one byte: 3 and 4 are read back as 03 and 04.
        EXPECT_EQ(communication.ExecuteCommandData({.command = ReadRetryCounts}, status), u"0304");
    });
}

// After an error response, a transfer must continue but report failure at the end. An unsupported command is not a
// failure.
TEST_F(DataSetServices, ContinueAfterAnErrorResponseButReportFailure)
{
    Text error;
    // Without an entered message, a download does not send WriteMessage, and the loop below
    // expects it as the last command.
    EXPECT_TRUE(Offline().GetParameter(88)->SetFromEngineeringValue(u"PUMP HOUSE", error));
    Offline().GetBufferAdministration().ApplyBeforeImage();
    struct
    {
        // The cases cover both meanings of this byte in HART: 0xC0 has the top bit set, which
        // marks a communication error, while 16 is an ordinary response code.
        std::uint8_t responseStatus;
        const char* result;
    } const cases[] = {{16, "false"}, {0xC0, "false"}, {HartResponse::UnknownCommand, "true"}};
    for (const auto& [responseStatus, result] : cases) {
        const Text before = OfflineValues();
        // Replies from the previous round, such as the one to WriteScanMode, must not carry over
        // into this one.
        plant.ClearResponses();
        // Supplies retry counts for the upload to store, because a successful round must change
        // the offline values.
        plant.SetResponse(Multiplexer::c_self, ReadRetryCounts, Multiplexer::Response{0, 0, {5, 1}});
        plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::Response{responseStatus});
        plant.TakeExchanges();
        EXPECT_EQ(Transfer(model.GetUploadService(), &IUploadService::PerformUploadFromDevice), result);
        // These two commands come after ReadFrameCounts, so seeing them at the end proves that the
        // upload went on after the error.
        EXPECT_TRUE(EndsWith(TakeSentCommands(plant), {{ReadTagDescriptorDate}, {ReadMessage}}));
        // The values must be unchanged exactly when failure is expected. The std::string makes
        // this a comparison of texts, not of pointers.
        EXPECT_EQ(OfflineValues() == before, result == std::string("false"));
        // Parameter 29 is read by ReadFrameCounts. Its earlier value must stay available even when
        // the multiplexer does not support that command.
        EXPECT_TRUE(Offline().GetPrimitiveParameter(29).IsValueAvailable());

        // The download gets the same treatment: one write command in the middle is answered with
        // the error, and WriteMessage must still follow.
        plant.SetResponse(Multiplexer::c_self, WriteScanMode, Multiplexer::Response{responseStatus});
        EXPECT_EQ(Transfer(model.GetDownloadService(), &IDownloadService::PerformDownloadToDevice), result);
        EXPECT_EQ(TakeSentCommands(plant).back().command, WriteMessage);
    }

    // The multiplexer rejects ReadAdditionalStatus. The upload must succeed anyway, because this status is optional.
    plant.ClearResponses();
    // In HART, this device status bit tells the host that ReadAdditionalStatus has more to report,
    // which brings the rejection set up next into play.
    plant.SetResponse(Multiplexer::c_self, ReadMuxMode,
                      Multiplexer::Response{0, HartDeviceStatus::MoreStatusAvailable, {1}});
    // The same code 16 made the upload fail when ReadFrameCounts returned it.
    plant.SetResponse(Multiplexer::c_self, ReadAdditionalStatus, Multiplexer::Response{16});
    EXPECT_EQ(Transfer(model.GetUploadService(), &IUploadService::PerformUploadFromDevice), "true");
}

TEST_F(DataSetServices, KeepValuesThatAShortResponseOmits)
{
    plant.AddInstrument({.loop = 4, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 3}}});
    Text error;
    EXPECT_TRUE(Offline().GetParameter(88)->SetFromEngineeringValue(u"PUMP HOUSE", error));
    Offline().GetBufferAdministration().ApplyBeforeImage();
    // A HART message occupies 24 bytes, so ten bytes are not a complete one and the stored text
    // must remain.
    plant.SetResponse(Multiplexer::c_self, ReadMessage, Multiplexer::Response{0, 0, Bytes(10)});
    // One byte instead of the two that this command normally returns. A short response does not
    // count as a failure.
    plant.SetResponse(Multiplexer::c_self, ReadRetryCounts, Multiplexer::Response{0, 0, {3}});
    // The part that did arrive is used: the single byte 9 must show up in parameter 5.
    plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration, Multiplexer::Response{0, 0, {9}});
    EXPECT_EQ(Transfer(model.GetUploadService(), &IUploadService::PerformUploadFromDevice), "true");
    EXPECT_TRUE(Offline().GetParameter(88)->GetEngineeringValue().starts_with(u"PUMP HOUSE"));
    EXPECT_EQ(Offline().GetParameter(5)->GetEngineeringValue(), u"9");

    // If the response contains only part of the instrument list (parameter 24), the DTM must fill the rest with zeros.
    const std::vector<std::uint8_t> list = Offline().GetPrimitiveParameter(24).GetData();
    // The instrument's identity starts at byte 2: manufacturer DE, type 11, then the id 1, 2, 3.
    // The list must have at least eight bytes, or the iterator would run past its end.
    EXPECT_EQ(Bytes(list.begin(), list.begin() + 8), (Bytes{0, 0, 0xDE, 0x11, 1, 2, 3, 0}));
}

TEST_F(DataSetServices, DoNotWriteTagAndMessageUntilTheyAreEntered)
{
    const auto download = [&] {
        // Drops the exchanges recorded so far, so that the returned list belongs to this download
        // alone.
        plant.TakeExchanges();
        EXPECT_EQ(Transfer(model.GetDownloadService(), &IDownloadService::PerformDownloadToDevice), "true");
        return TakeSentCommands(plant);
    };
    const auto enter = [&](std::uint32_t parameter, std::u16string_view value) {
        Text error;
        EXPECT_TRUE(Offline().GetParameter(parameter)->SetFromEngineeringValue(value, error));
    };
    const SentCommandList sent = download();
    // The braces turn the byte into an int, because a std::uint8_t would be printed as a
    // character.
    for (const std::uint8_t command : {WriteTagDescriptorDate, WriteMessage, WriteResponsePreambles})
        EXPECT_EQ(std::ranges::count(sent, command, &SentCommand::command), 0) << int{command};

    enter(93, u"7");
    EXPECT_TRUE(EndsWith(download(), {{WriteResponsePreambles, "07"}}));
    enter(88, u"PUMP HOUSE");
    enter(89, u"PUMP"); // Written by WriteTagDescriptorDate.
    const SentCommandList last = download();
    // Stops the test here if the list is too short; otherwise the unsigned subtraction below would
    // wrap around and index far outside it.
    ASSERT_GE(last.size(), 3u);
    // Counted from the end, the tag comes third to last and the message second to last. The last
    // place is left to WriteResponsePreambles, as parameter 93 is still entered.
    EXPECT_EQ(last[last.size() - 3].command, WriteTagDescriptorDate);
    EXPECT_EQ(last[last.size() - 2].command, WriteMessage);
}

// The user cancels a transfer just before the command worker starts it. This transfer must be aborted, but not the
// next one.
TEST_F(DataSetServices, CancelATransferThatIsAboutToStart)
{
    CommandWorkerQueue queue;
    CParameterTransfer transfers(dtm->GetDtm(), model, multiplexer, queue);
    const auto upload = [&](const Text& id) {
        frame->TakeCalls();
        RunOnWorker(
            [&] { transfers.Upload({.code = CommandRequestCode::UploadParameters, .methodNameOrInvokeId = id}); });
        return frame->TakeCalls();
    };
    // No upload is running yet, so the request has to be remembered under its id until an upload
    // with that id starts.
    transfers.Cancel(u"up1");
    EXPECT_NE(upload(u"up1").find(u"Upload aborted."), Text::npos);
    transfers.Cancel(u"up1"); // Has no effect, because this upload has ended.
    // A different id must not be affected by the earlier requests. The -1 is VARIANT_TRUE, so this
    // upload succeeded.
    EXPECT_NE(upload(u"up2").find(u"OnUploadFinished(up2, -1)"), Text::npos);
}

// The consistency upload updates the online values. It reads only parameters with an observer, so this test adds four
// observers.
TEST_F(DataSetServices, ReportTheProgressOfTheConsistencyUpload)
{
    struct Observer final : IParameterObserver
    {
        void ValueChanged() override {}
        void ValueRefreshed() override {}
    };
    // Each parameter needs its own command, so the progress advances by 25% each time.
    for (const std::uint32_t id : {17, 19, 29, 37})
        model.GetParameters()
            .GetVirtualMemory(c_onlineStoreId)
            .GetPrimitiveParameter(id)
            .AddObserver(std::make_unique<Observer>());
    // The window must be open before the upload starts, because the notifications are read from
    // the calls addressed to it.
    const ComPtr<WindowlessControl> control = frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
    RunOnWorker([&] { EXPECT_TRUE(model.GetOnlineConsistencyService().CreateConsistentOnlineDataSet()); });
    // Wait for the final notification before taking the calls, or the list could be incomplete.
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ConsistencyUploadHasEnded));

    Notifications updates = ParseNotifications(u"u1", frame->TakeCalls());
    // Keeps a contiguous range of codes, both ends included. This relies on the numeric order of
    // the constants: ConsistencyUploadStarts must lie within the range, since it is expected
    // below.
    std::erase_if(updates, [](const auto& each) {
        return each.first < DtmNotification::ConsistencyUploadProgress ||
               each.first > DtmNotification::ConsistencyUploadHasEnded;
    });
    // Four parameters give 0, 25, 50, 75 and 100. A second 100 is expected before the end is
    // reported.
    EXPECT_EQ(updates, (Notifications{{DtmNotification::ConsistencyUploadStarts, u""},
                                      {DtmNotification::ConsistencyUploadProgress, u"0"},
                                      {DtmNotification::ConsistencyUploadProgress, u"25"},
                                      {DtmNotification::ConsistencyUploadProgress, u"50"},
                                      {DtmNotification::ConsistencyUploadProgress, u"75"},
                                      {DtmNotification::ConsistencyUploadProgress, u"100"},
                                      {DtmNotification::ConsistencyUploadProgress, u"100"},
                                      {DtmNotification::ConsistencyUploadHasEnded, u"success"}}));
}

// By default, a device model accepts any device. The multiplexer's model rejects devices that are not on the allowed
// list.
TEST_F(DataSetServices, AcceptAnyDeviceByDefault)
{
    plant.SetIdentity({.manufacturer = 1, .type = 2, .id = {1, 2, 3}});
    // Only `configureServices` does any work here; the other callbacks are empty, so this model
    // has the standard services without parameters or commands of its own.
    CHARTDeviceModel other(
        {.createParameters = [](IVirtualMemory&, ICommonServices*, IOperations*) {},
         .registerCommands = [](CCommandAssembler&, CCommandSelector&) {},
         .addMethods = [](CHARTMethodEnvironment&) {},
         .addTransferParameters = [](IUploadService&, IDownloadService&) {},
         .buildMenus = [](IMenuBuilder&) {},
         .configureServices = [](IDeviceModel& self) { CDeviceModelServicesInitializer(self).Initialize(); }});
    other.InitializeWithDTM(dtm->GetDtm(), hartAccess, {}, {}, {});
    // Both models use the same `hartAccess`, so they judge the same connected device and differ
    // only in their identification service.
    RunOnWorker([&] {
        EXPECT_TRUE(other.GetIdentificationService().IsExpectedDeviceTypeConnected());
        EXPECT_FALSE(model.GetIdentificationService().IsExpectedDeviceTypeConnected());
    });
}

} // namespace
