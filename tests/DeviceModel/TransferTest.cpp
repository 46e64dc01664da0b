/*
 * Runs the upload and download services against a simulated device and checks the requests, the
 * stored values, the signals to the frame and the log. The fixture connects the services with two
 * stores, a recording DTM and an audit service. A test adds parameters to a service, runs it
 * through Perform and then compares what was recorded. The functions that begin with "Take" return
 * what was recorded since their last call, so a test that skips one finds the old entries in its
 * next comparison. The unapplied value 7 shows whether a transfer restores the working copy as
 * well as the applied values.
 */
#include "DeviceModel/dataset/AuditService.h"
#include "DeviceModel/dataset/DownloadService.h"
#include "DeviceModel/dataset/HartUploadService.h"
#include "DeviceModel/parameters/NumberParameters.h"
#include "framework/base/XMLLoader.h"
#include "platform/Clock.h"
#include "tests/DeviceModel/RecordingFrame.h"
#include "tests/DeviceModel/SimulatedDevice.h"
#include "tests/DeviceModel/Stores.h"
#include "tests/framework/DtmStandIn.h"
#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"

#include <fstream>

namespace {

// A DTM whose user responds to every dialog with `dialogResponse`.
struct DtmWithUser final : SignalRecorder<DtmStandIn>
{
    Text UserDialog(std::u16string_view) override { return dialogResponse; }
    // Stays empty unless a test sets it, which stands for a user who does not confirm.
    Text dialogResponse;
};

// The data set contains the values 1, 2 and 3. The second value has been changed to 7, but the change has not been
// applied yet.
class Transfer : public testing::Test
{
protected:
    // The order creates the initial state: the before image is taken when the values are 1, 2 and
    // 3, so the 7 written afterwards is an unapplied change. The observer is added last and
    // therefore does not count these writes.
    Transfer()
    {
        for (std::uint8_t id = 1; id <= 3; ++id) {
            for (TestParameterStore* const store : {&stores.online, &stores.offline})
                store->factory.CreateNumericParameter(id, u"", ValueType::EUInt8)->GetValueWrapper().SetUInt8(id);
            // The names "p1" to "p3" are registered only with the services of the online store,
            // because these are the ones that the environment passes on.
            stores.online.services.GetNameLookup().RegisterName(id, u"p" + Text(1, static_cast<char16_t>(u'0' + id)));
        }
        stores.offline.memory.CreateBeforeImage();
        stores.offline.memory.GetPrimitiveParameter(2).GetValueWrapper().SetUInt8(7);
        stores.offline.memory.GetPrimitiveParameter(1).AddObserver(std::make_unique<CountingObserver>(observerCalls));
        audit.StartService();
        dtm.InitNew();
        dtm.onSave = [this] { dtm.manager.Save(MakeMemoryStream().Get(), true); };
        dtm.onSave();
        // Discards the calls recorded during the setup, so that WasFrameAskedToSave reports only
        // what the test itself caused.
        dtm.TakeCalls();
    }

    template <typename Service>
    void AddParameters(Service& service)
    {
        for (const std::uint32_t id : {1, 2, 3})
            service.AddParameter(id);
    }

    // Each function returns "true" after success, "false" after an error, or "aborted" after a cancellation.
    std::string Upload(IUploadService& service) { return Perform(service, &IUploadService::PerformUploadFromDevice); }
    std::string Download() { return Perform(download, &IDownloadService::PerformDownloadToDevice); }
    // `Service` is deduced only from the member function pointer. Without std::type_identity_t,
    // the call with `download` would fail to compile, because CDownloadService and
    // IDownloadService would be two different results for the same template argument.
    template <typename Service>
    std::string Perform(std::type_identity_t<Service>& service, bool (Service::*perform)(bool&))
    {
        // Starts as true, so a service that forgets to set the flag is noticed as "aborted".
        bool aborted = true;
        const bool hasSucceeded = (service.*perform)(aborted);
        // However a transfer ends, the online store must be the active one afterwards.
        EXPECT_EQ(stores.parameters.GetActiveVirtualMemoryID(), c_onlineStoreId);
        return aborted ? "aborted" : hasSucceeded ? "true" : "false";
    }

    bool WasFrameAskedToSave() { return dtm.TakeCalls().find("save") != std::string::npos; }
    // Returns the values of the offline store, first without and then with the unapplied changes.
    std::string Values() const { return stores.offline.ValuesAsHex() + " " + stores.offline.WorkingCopyAsHex(); }

    // Returns the signals that the frame received. The first line combines all progress reports.
    std::string TakeSignals()
    {
        std::string progress, otherSignals;
        std::istringstream signals(dtm.TakeSignals());
        // A progress signal is reduced to what follows "SERVICE_PROGRESS ", which has 17
        // characters, for example "33 shown". The other signals keep their order, but their
        // position relative to the progress reports is lost.
        for (std::string signal; std::getline(signals, signal);) {
            if (!signal.starts_with("progress "))
                otherSignals += signal + "\n";
            else
                progress += signal.substr(signal.find("SERVICE_PROGRESS ") + 17) + " ";
        }
        return progress + "\n" + otherSignals;
    }

    const TestClock clock;
    const LogFile log;
    Stores stores;
    SimulatedDevice device{stores.parameters};
    DtmWithUser dtm;
    CAuditService audit{stores.online.services, dtm};
    // The services work only with this set of references, so the objects above must be declared
    // first. The device also serves as the identification service, and the DTM takes three roles.
    const CUpDownLoadEnvironment environment{
        .communication = device,
        .parameters = stores.parameters,
        .services = stores.online.services,
        .notification = dtm,
        .identification = device,
        .dtmStatus = dtm,
        .persistence = dtm.manager,
        .audit = audit,
        .container = dtm,
    };
    CUploadService upload{environment};
    CDownloadService download{environment};
    CountingObserver::Counts observerCalls;
};

TEST_F(Transfer, UploadsTheDeviceValuesIntoTheDataSet)
{
    AddParameters(upload);
    EXPECT_EQ(Upload(upload), "true");
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 read 3 ");
    // The upload also replaces the unapplied 7. The values go to the offline store, while the
    // online store keeps its own.
    EXPECT_EQ(Values(), "090909 090909");
    EXPECT_EQ(stores.online.ValuesAsHex(), "010203");
    // The first 0 is reported at the start. Each parameter then reports its share after it has
    // been read, counted from zero: 0, 100/3 = 33 and 200/3 = 66. The end reports 100 and hides
    // the display.
    EXPECT_EQ(TakeSignals(), "0 shown 0 shown 33 shown 66 shown 100 hidden \n"
                             "audit start\naudit Upload started.\naudit Upload finished.\naudit end\n");
    EXPECT_TRUE(WasFrameAskedToSave());
    EXPECT_EQ(dtm.dataSetState, FdtDataSetState::AllDataLoaded);
}

TEST_F(Transfer, RestoresTheDataSetIfAnUploadEndsEarly)
{
    AddParameters(upload);
    device.unansweredId = 3;
    EXPECT_EQ(Upload(upload), "false");
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 read 3 ");
    // The before image restores the applied values, and the unapplied 7 comes back as well.
    EXPECT_EQ(Values(), "010203 010703");
    // Parameter 1 was read and then restored, but its observer has been notified only once.
    EXPECT_EQ(observerCalls.changed, 1);
    EXPECT_EQ(TakeSignals(), "0 shown 0 shown 33 shown 100 hidden \naudit start\naudit Upload started.\n"
                             "audit Error during Upload. Before image was applied.\naudit end\n");
    // This upload had already read values when it failed, so the frame is asked to save. The
    // uploads below that end before the first request do not cause this.
    EXPECT_TRUE(WasFrameAskedToSave());
    EXPECT_NE(log.Messages().find("Error during upload\n##UPLOAD_SERVICE_ERROR_READING_PARAM"), std::string::npos);

    // Cancel before the upload starts.
    upload.Cancel(u"u1");
    EXPECT_EQ(upload.GetInvokeId(), u"u1");
    // A cancellation before the start remains pending until the next upload, which then sends no
    // request. It is used up by that upload: the following one reads parameters again.
    EXPECT_EQ(Upload(upload), "aborted");
    EXPECT_EQ(device.TakeRequests(), "");
    EXPECT_EQ(TakeSignals(), "0 shown 100 hidden \naudit start\naudit Upload started.\n"
                             "audit Upload aborted. Before image was applied.\naudit end\n");
    EXPECT_FALSE(WasFrameAskedToSave());

    // Cancel while parameter 2 is being read.
    device.onReadRequest = [&](std::uint32_t id) {
        if (id == 2) upload.Cancel(u"");
    };
    // The running request for parameter 2 is completed, and the upload stops before it requests
    // parameter 3.
    EXPECT_EQ(Upload(upload), "aborted");
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 ");
    EXPECT_EQ(Values(), "010203 010703");
    // Discards the signals of this upload, which would otherwise appear in the comparison below.
    TakeSignals();

    device.isExpectedDeviceType = false;
    // The device type is checked before the first request, so neither the cancelling callback nor
    // the missing response for parameter 3 plays a part here.
    EXPECT_EQ(Upload(upload), "false");
    EXPECT_EQ(device.TakeRequests(), "");
    EXPECT_EQ(TakeSignals(), "0 shown 100 hidden \naudit start\naudit Upload started.\nerror ##ERROR_CONNECTED_DEVICE\n"
                             "audit Error during Upload. Before image was applied.\naudit end\n");
    EXPECT_FALSE(WasFrameAskedToSave());
}

TEST_F(Transfer, ReadsParametersBeforeItExecutesHartCommands)
{
    // An upload without parameters and commands is valid and succeeds.
    CHartUploadService empty(environment);
    EXPECT_EQ(Upload(empty), "true");
    EXPECT_TRUE(TakeSignals().starts_with("0 shown 50 shown 99 shown 100 hidden \n"));

    CHartUploadService parameters(environment);
    AddParameters(parameters);
    EXPECT_EQ(Upload(parameters), "true");
    EXPECT_TRUE(TakeSignals().starts_with("0 shown 0 shown 33 shown 67 shown 99 shown 100 hidden \n"));

    CHartUploadService both(environment, {{.command = 48}, {.command = 20, .transaction = 1}});
    AddParameters(both);
    // Discards the read requests of the upload before this one.
    device.TakeRequests();
    EXPECT_EQ(Upload(both), "true");
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 read 3 execute 48 execute 20 ");
    // Three parameters and two commands make five steps of 20 percent. The parameters report 0, 20
    // and 40, then the commands start again at 0 and report 0 and 20.
    EXPECT_TRUE(TakeSignals().starts_with("0 shown 0 shown 20 shown 40 shown 0 shown 20 shown 100 hidden \n"));

    device.unansweredId = 20;
    EXPECT_EQ(Upload(both), "false");
    // The command has no registered name, so the message uses a substitute that contains its
    // number.
    EXPECT_NE(log.Messages().find("Error during upload\nError executing the read command 'No name for 20' with command "
                                  "number:\t20, transaction number:\t1."),
              std::string::npos);
}

TEST_F(Transfer, DownloadsTheAppliedValuesOfTheDataSet)
{
    AddParameters(download);
    EXPECT_EQ(Download(), "true");
    // Parameter 2 is written with its applied value 2, not with the unapplied 7.
    EXPECT_EQ(device.TakeRequests(), "write 1 =1 write 2 =2 write 3 =3 ");
    EXPECT_EQ(TakeSignals(), "0 shown 0 shown 33 shown 66 shown 100 hidden \n"
                             "audit start\naudit Download started.\naudit Download finished.\naudit end\n");
    EXPECT_TRUE(WasFrameAskedToSave()); // The download changes the data set's state, which must be saved.

    device.unansweredId = 2;
    EXPECT_EQ(Download(), "false");
    EXPECT_EQ(TakeSignals(), "0 shown 0 shown 100 hidden \n"
                             "audit start\naudit Download started.\naudit Download finished with error.\naudit end\n");
    // The failed download does not ask the frame to save again.
    EXPECT_FALSE(WasFrameAskedToSave());
    download.Cancel(u"");
    EXPECT_EQ(Download(), "aborted");
    EXPECT_EQ(TakeSignals(), "0 shown 100 hidden \naudit start\naudit Download started.\naudit Download aborted.\n"
                             "audit end\n");
}

TEST_F(Transfer, EndsTheAuditTransactionIfAnEventIsInvalid)
{
    const std::filesystem::path schemas = Settings::HomeFolder() / "schemas";
    std::filesystem::create_directories(schemas);
    std::ofstream(schemas / "DTMAuditTrailSchema.xml")
        << "<Schema name='DTMAuditTrailSchema' xmlns='urn:schemas-microsoft-com:xml-data'>"
           "<ElementType name='FDT' content='empty' model='closed'/></Schema>";
    // The schema allows only an empty FDT element, so an audit event with content no longer passes
    // validation.
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(schemas));
    // The cancellation ends the upload before it sends a request to the device.
    upload.Cancel(u"");
    EXPECT_TRUE(Failure([&] { Upload(upload); }).starts_with("526 "));
    // Neither event reached the frame, but the transaction that was started is still ended
    // although Upload throws.
    EXPECT_EQ(TakeSignals(), "0 shown 100 hidden \naudit start\naudit end\n");
    // Without the reset, the schema would also reject the events of the next upload.
    GetXMLLoader().Reset();
    EXPECT_EQ(Upload(upload), "true");
}

TEST_F(Transfer, DiscardsUnappliedChangesAfterConfirmation)
{
    EXPECT_FALSE(download.CheckUnappliedData()); // The user does not confirm the dialog.
    EXPECT_EQ(Values(), "010203 010703");
    dtm.dialogResponse = u"<FDT><FDTUserMessage resultMessage='buttonOk'/></FDT>";
    EXPECT_TRUE(download.CheckUnappliedData());
    EXPECT_EQ(Values(), "010203 010203");
    // The observer belongs to parameter 1. It is notified when the before image is restored,
    // although only parameter 2 had an unapplied change.
    EXPECT_EQ(observerCalls.changed, 1);

    // Creates a new unapplied change, because the download service has already discarded the first
    // one. The upload service must handle it in the same way.
    stores.offline.memory.GetPrimitiveParameter(2).GetValueWrapper().SetUInt8(7);
    EXPECT_TRUE(upload.CheckUnappliedData());
    EXPECT_EQ(Values(), "010203 010203");
}

} // namespace
