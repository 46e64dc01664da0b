#include "core/MuxKX20Communication.h"

#include "common/Conversions.h"
#include "core/DeviceTypeInterface.h"
#include "core/IProgressCallback.h"
#include "tests/core/AllowedList.h"
#include "tests/core/ConnectedDtm.h"
#include "tests/core/SentCommands.h"
#include "tests/framework/SameXml.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

struct Progress : IProgressCallback
{
    virtual ~Progress() = default;
    void ReportProgress(const Text&, std::int32_t percent) override { reports += std::to_string(percent) + " "; }
    void ReportCancelled(const Text& text) override { reports += ToUtf8(text) + " "; }
    void ReportFinished(const Text& text, bool hasSucceeded) override
    {
        reports += ToUtf8(text) + (hasSucceeded ? " ok " : " failed ");
    }
    std::string reports;
};

HartInstrument MakeTransmitter()
{
    return {.loop = 4,
            .identity = {.manufacturer = 0xDE,
                         .type = 0x11,
                         .id = {1, 2, 3},
                         .softwareRevision = 2,
                         .hardwareAndSignaling = 0x0B},
            .tag = "TEST1234"};
}

// Tests the communication with a simulated multiplexer that has one instrument.
class MuxKX20Communication : public ConnectedDtm
{
protected:
    MuxKX20Communication()
    {
        std::ofstream(Settings::HomeFolder() / "database")
            << "<HART><Manufacturer id='de' name='Maker A'/><DeviceType id='011' name='Type B'/></HART>";

        plant.AddInstrument(MakeTransmitter());
        BeginCommunication();
    }
    ~MuxKX20Communication() override
    {
        RunOnWorker([&] { mux.ClearDeviceMap(); });
    }

    void BeginCommunication()
    {
        CTestDtm& base = dtm->GetDtm();
        mux.Initialize({.status = base.GetStatus(),
                        .notification = base.GetNotification(),
                        .interfaceAccess = base.GetInterfaceAccess(),
                        .multiplexer = hartAccess,
                        .getPollingAddress = [] { return std::uint8_t{0}; },
                        .muxType = *muxType},
                       Settings::HomeFolder() / "database", WriteAllowedMultiplexers(), c_defaultScrambleKey);
    }

    std::string Scan(std::int32_t loop = -1, bool forceReset = true)
    {
        Progress progress;
        RunOnWorker([&] { mux.UpdateInstrumentList([&] { return isCancelled.load(); }, loop, &progress, forceReset); });
        return progress.reports;
    }

    const std::unique_ptr<CDeviceTypeInterface> muxType = CreateDeviceTypeInterface(u"Zorvik KX20 Multiplexer");
    CMuxKX20Communication mux;
    std::atomic<bool> isCancelled = false;
};

// The commands of a full scan. WriteMuxMode lets the multiplexer forward commands to instruments, and must be repeated
// after a restart.
const SentCommandList c_fullScan = {{ReadIdentity},
                                    {WriteMuxMode, "01"},
                                    {ResetDevice},
                                    {ReadAdditionalStatus},
                                    {WriteMuxMode, "01"},
                                    {ReadMuxConfiguration},
                                    {ReadInstrumentList, "0000"},
                                    {ReadInstrumentStaticData, "DE1101020300"},
                                    {ReadIdentity, "", 4},
                                    {ReadTagDescriptorDate, "", 4}};

} // namespace

TEST_F(MuxKX20Communication, FindsTheInstrumentsOfAllLoops)
{
    for (const auto when : {ParentChannel::ResponseTiming::AfterReturn, ParentChannel::ResponseTiming::BeforeReturn}) {
        parent->SetResponseTiming(when);
        EXPECT_EQ(Scan(), "0 10 20 20 100 ##scan_succeeded ok ");
        const std::vector<InstrumentIdentity> found = mux.GetInstrumentIdentities();
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0].loop, 4);
        EXPECT_EQ(found[0].tag, u"TEST1234");
        EXPECT_EQ(found[0].manufacturerName, u"Maker A");
        EXPECT_EQ(found[0].deviceTypeName, u"Type B");
        EXPECT_EQ(found[0].hardwareRevision, u"1.3");
        EXPECT_EQ(found[0].softwareRevision, 2);
        EXPECT_EQ(found[0].deviceId, 66051u);
        EXPECT_EQ(found[0].preambleCount, 5);
    }
    SentCommandList sent = TakeSentCommands(plant);
    sent.resize(c_fullScan.size());
    EXPECT_EQ(sent, c_fullScan);
    EXPECT_GE(clock.GetSleptTime(), 10000ms); // Each of the two restarts takes at least 5 seconds.

    // Check the second connect request, which is for the instrument. The first one is for the multiplexer.
    frame->WaitForCall(u"parent.ConnectRequest");
    const Text calls = frame->TakeCalls();
    const std::size_t instrumentRequest = calls.find(u"longFrameRequired");
    ASSERT_NE(instrumentRequest, Text::npos);
    const std::size_t begin = calls.rfind(u"<FDT", instrumentRequest);
    EXPECT_SAME_XML(calls.substr(begin, calls.find(u"</FDT>", begin) + 6 - begin),
                    u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' "
                    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><ConnectRequest fdt:tag='KX20 [0]' "
                    u"longFrameRequired='1'><LongAddress manufacturerId='222' deviceTypeId='17' address1='1' "
                    u"address2='2' address3='3'/><ShortAddress shortAddress='0'/></ConnectRequest></FDT>");
}

TEST_F(MuxKX20Communication, RepeatsACommandWhenTheMultiplexerIsBusy)
{
    plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration, Multiplexer::Response{33, 0, {}}, 2);
    Text response;
    bool isAnswered = false;
    RunOnWorker([&] {
        mux.EnsureSynchronConnected();
        isAnswered = mux.SendCommand(ReadMuxConfiguration, response, u"", 500ms);
    });
    EXPECT_TRUE(isAnswered);
    EXPECT_EQ(TakeSentCommands(plant), SentCommandList(3, {ReadMuxConfiguration}));
    EXPECT_EQ(clock.GetSleptTime(), 1000ms);

    for (const auto& [status, attempts] : {std::pair{33, 50}, {35, 1}, {0xC0, 1}}) {
        plant.ClearResponses();
        plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration,
                          Multiplexer::Response{static_cast<std::uint8_t>(status), 0, {}});
        RunOnWorker([&] { EXPECT_FALSE(mux.SendCommand(ReadMuxConfiguration, response, u"", 500ms)); });
        EXPECT_EQ(plant.TakeExchanges().size(), static_cast<std::size_t>(attempts)) << status;
    }
}

TEST_F(MuxKX20Communication, StaysConnectedWhenTheMultiplexerIsBusyOrTheParentRejectsACommand)
{
    RunOnWorker([&] { EXPECT_TRUE(mux.EnsureAMSMode()); });
    frame->TakeCalls();
    plant.SetResponse(Multiplexer::c_self, ReadIdentity, Multiplexer::Response{HartResponse::Busy}, 50);
    RunOnWorker([&] { EXPECT_FALSE(mux.IsAllowedMuxConnectedCached()); });
    parent->SetResult(u"TransactionRequest", false);
    RunOnWorker([&] { EXPECT_FALSE(mux.IsAllowedMuxConnectedCached()); });
    RunOnWorker([&] { EXPECT_FALSE(mux.EnsureAMSMode()); });
    EXPECT_EQ(frame->TakeCalls().find(u"parent.Abort"), Text::npos);
}

// Some parent DTMs close the connection to a device that does not respond. The multiplexer DTM must then reconnect.
TEST_F(MuxKX20Communication, ReconnectsWhenTheParentClosesTheConnection)
{
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord&) {
        plant.SetExchangeListener(nullptr);
        parent->AbortConnection();
    });
    RunOnWorker([&] { EXPECT_TRUE(mux.IsAllowedMuxConnectedCached()); });
}

TEST_F(MuxKX20Communication, ReportsHowEachScanEnds)
{
    EXPECT_EQ(Scan(), "0 10 20 20 100 ##scan_succeeded ok ");

    // Remove the instrument after the multiplexer has counted it.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == ReadMuxConfiguration) plant.RemoveInstrument(4);
    });
    EXPECT_TRUE(Scan().ends_with("##scan_failed failed "));
    EXPECT_TRUE(mux.GetInstrumentIdentities().empty());

    plant.SetExchangeListener([](const auto&) {});
    plant.AddInstrument(MakeTransmitter());
    plant.SetResponse(4, ReadTagDescriptorDate, Multiplexer::c_silence); // The scan skips this instrument.
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    EXPECT_TRUE(mux.GetInstrumentIdentities().empty());

    plant.ClearResponses();
    plant.SetTaskDuration(ResetDevice, 1000);
    plant.TakeExchanges();
    EXPECT_TRUE(Scan().ends_with("##scan_failed failed "));
    EXPECT_EQ(plant.TakeExchanges().size(), 302u); // WriteMuxMode, ResetDevice and 300 status requests.
    plant.SetTaskDuration(ResetDevice, 0);

    isCancelled = true;
    const std::chrono::milliseconds before = Clock::GetMonotonicTime();
    EXPECT_EQ(Scan(), "0 ##scan_cancelled ");
    EXPECT_EQ(Clock::GetMonotonicTime(), before); // A cancelled scan must not wait for the multiplexer to restart.
}

// A restarting multiplexer may be busy or not respond, and the parent may close the connection. The scan must wait
// until the restart is complete.
TEST_F(MuxKX20Communication, WaitsWhileARestartingMultiplexerDoesNotRespond)
{
    plant.SetTaskDuration(ResetDevice, 2);
    plant.SetResponse(Multiplexer::c_self, ReadAdditionalStatus, Multiplexer::c_silence, 3);
    plant.SetResponse(Multiplexer::c_self, ReadAdditionalStatus, Multiplexer::Response{HartResponse::Busy}, 3);
    int statusRequests = 0;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command != ReadAdditionalStatus) return;
        ++statusRequests;
        if (statusRequests == 2) parent->AbortConnection();
    });
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    EXPECT_EQ(mux.GetInstrumentIdentities().size(), 1u);
    EXPECT_EQ(statusRequests, 3 + 3 + 2 + 1);

    // If the multiplexer never responds, the scan must end after a minute, or earlier if the user cancels it or the
    // communication shuts down.
    plant.SetResponse(Multiplexer::c_self, ReadAdditionalStatus, Multiplexer::c_silence);
    const struct
    {
        int statusRequests;
        std::function<void()> event;
        const char* lastReport;
    } cases[] = {
        {61, [] {}, "##scan_failed failed "},
        {2, [&] { isCancelled = true; }, "##scan_cancelled "},
        {2, [&] { mux.BeginShutdown(); }, "##scan_cancelled "},
    };
    for (const auto& each : cases) {
        isCancelled = false;
        statusRequests = 0;
        plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& exchanged) {
            if (exchanged.command == ReadAdditionalStatus && ++statusRequests == each.statusRequests) each.event();
        });
        EXPECT_TRUE(Scan().ends_with(each.lastReport));
        EXPECT_EQ(statusRequests, each.statusRequests);
    }
}

// The multiplexer does not respond after the first scan restarts it. The next scan must therefore restart it again.
TEST_F(MuxKX20Communication, RestartsAMultiplexerWhoseLastRestartFailed)
{
    plant.SetResponse(Multiplexer::c_self, ReadAdditionalStatus, Multiplexer::c_silence);
    EXPECT_TRUE(Scan().ends_with("##scan_failed failed "));
    plant.ClearResponses();
    TakeSentCommands(plant);
    EXPECT_TRUE(Scan(4, false).ends_with("##scan_succeeded ok "));
    const SentCommandList sent = TakeSentCommands(plant);
    EXPECT_EQ(std::ranges::count(sent, SentCommand{ResetDevice}), 1);
}

// The DTM clears its instrument list when it detects a different multiplexer. In this test, the multiplexer is replaced
// before the scan reads the list, so the list is already up to date and the DTM must keep it.
TEST_F(MuxKX20Communication, KeepsTheScanResultWhenTheMultiplexerIsReplacedDuringTheRestart)
{
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    plant.SetExchangeListener([&, isReplaced = false](const Multiplexer::ExchangeRecord& each) mutable {
        if (each.command != ReadAdditionalStatus || std::exchange(isReplaced, true)) return;
        plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, 8}});
        parent->AbortConnection(u"AB-1"); // AB-1 is the connection to the multiplexer.
    });
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    RunOnWorker([&] { EXPECT_TRUE(mux.IsAllowedMuxConnectedCached()); });
    EXPECT_EQ(mux.GetInstrumentIdentities().size(), 1u);
}

// A scan is interrupted while it restarts the multiplexer. The test counts the restarts in this scan and the next.
TEST_F(MuxKX20Communication, WaitsForTheRestartThatACancelledScanStarted)
{
    const struct
    {
        std::function<void()> interrupt;
        int restarts;
    } cases[] = {
        // The user cancels. The restart is still running, so the next scan waits for it instead of starting another.
        {[&] { isCancelled = true; }, 1},
        // The DTM goes offline. The instruments may change in the meantime, so the next scan restarts the multiplexer
        // again.
        {[&] { mux.BeginShutdown(); }, 2}};
    plant.SetTaskDuration(ResetDevice, 3);
    for (const auto& each : cases) {
        int restarts = 0;
        plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& exchanged) {
            if (exchanged.command == ResetDevice && ++restarts == 1) each.interrupt();
        });
        EXPECT_TRUE(Scan().ends_with("##scan_cancelled "));
        isCancelled = false;
        if (mux.IsShuttingDown()) {
            mux.ClearResetFlag();
            BeginCommunication();
        }
        EXPECT_TRUE(Scan(4, false).ends_with("##scan_succeeded ok "));
        EXPECT_EQ(restarts, each.restarts);
    }
}

TEST_F(MuxKX20Communication, RestartsANewMultiplexerEvenIfTheOldOneWasRestarting)
{
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    mux.ClearResetFlag();
    int restarts = 0;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == ResetDevice) isCancelled = ++restarts == 1;
    });
    EXPECT_TRUE(Scan(7, false).ends_with("##scan_cancelled "));
    isCancelled = false;
    plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, 8}});
    parent->AbortConnection(u"AB-1"); // AB-1 is the connection to the multiplexer.
    EXPECT_TRUE(Scan(4, false).ends_with("##scan_succeeded ok "));
    EXPECT_EQ(restarts, 2);
}

// The parent closes the connection to the first instrument during the scan. The scan must continue with the next
// instrument.
TEST_F(MuxKX20Communication, SkipsAnInstrumentWhoseConnectionIsAborted)
{
    HartInstrument next = MakeTransmitter();
    next.loop = 5;
    next.identity.id[2] = 4;
    plant.AddInstrument(next);
    parent->SetResponseTiming(ParentChannel::ResponseTiming::AfterReturn);
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.target == 4 && each.command == ReadTagDescriptorDate) parent->AbortConnection();
    });
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    EXPECT_TRUE(EndsWith(TakeSentCommands(plant), {{ReadIdentity, "", 4},
                                                   {ReadTagDescriptorDate, "", 4},
                                                   {ReadIdentity, "", 5},
                                                   {ReadTagDescriptorDate, "", 5}}));
    const std::vector<InstrumentIdentity> found = mux.GetInstrumentIdentities();
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].loop, 5);
}

TEST_F(MuxKX20Communication, DisconnectsFromASkippedInstrumentBeforeItConnectsToTheNext)
{
    HartInstrument next = MakeTransmitter();
    next.loop = 5;
    next.identity.id[2] = 4;
    plant.AddInstrument(next);
    plant.SetResponse(4, ReadTagDescriptorDate, Multiplexer::c_silence);
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    EXPECT_EQ(mux.GetInstrumentIdentities().size(), 1u);
    const Text calls = frame->TakeCalls();
    EXPECT_LT(calls.find(u"parent.DisconnectRequest"), calls.rfind(u"parent.ConnectRequest"));
}

TEST_F(MuxKX20Communication, CommunicatesOnlyWithAllowedMultiplexers)
{
    plant.SetModel(Multiplexer::Model::KX10);
    EXPECT_EQ(Scan(), "##mux_not_supported failed ##scan_failed failed ");
    EXPECT_EQ(TakeSentCommands(plant), SentCommandList{{ReadIdentity}});
    RunOnWorker([&] { EXPECT_FALSE(mux.IsAllowedMuxConnectedCached()); });
    EXPECT_EQ(TakeSentCommands(plant), SentCommandList{});
    EXPECT_FALSE(CMuxKX20Communication().IsAllowedMuxConnected()); // Not initialized.
}

// One request can contain the addresses of at most 22 instruments, so 30 instruments need two requests.
TEST_F(MuxKX20Communication, ReadsManyInstrumentsInSeveralRequests)
{
    for (std::uint8_t loop = 0; loop < 30; ++loop) {
        HartInstrument instrument = MakeTransmitter();
        instrument.loop = loop;
        instrument.identity.id[2] = static_cast<std::uint8_t>(10 + loop);
        plant.RemoveInstrument(loop);
        plant.AddInstrument(instrument);
    }
    parent->SetResponseTiming(ParentChannel::ResponseTiming::BeforeReturn);
    EXPECT_TRUE(Scan().ends_with(" 100 ##scan_succeeded ok "));
    ASSERT_EQ(mux.GetDeviceInfos().size(), 30u);
    std::vector<Bytes> requests;
    for (const auto& each : plant.TakeExchanges())
        if (each.command == ReadInstrumentStaticData) requests.push_back(each.request);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].size(), 132u);
    EXPECT_EQ(requests[0][5], 126);
    EXPECT_EQ(requests[0].back(), 0);
    EXPECT_EQ(requests[1].size(), 48u);

    // A scan of loop 5 must not affect the instruments on the other loops.
    const std::shared_ptr<DeviceInfo> other = mux.GetDeviceInfos(6).at(0);
    const std::weak_ptr<DeviceInfo> replaced = mux.GetDeviceInfos(5).at(0);
    EXPECT_TRUE(Scan(5, false).ends_with(" 100 ##scan_succeeded ok "));
    EXPECT_EQ(mux.GetDeviceInfos(6).at(0), other);
    EXPECT_TRUE(replaced.expired());
    EXPECT_EQ(mux.GetDeviceInfos().size(), 30u);

    // An instrument is unplugged after the multiplexer has listed it. The scan must still find all the others.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == ReadInstrumentList) plant.RemoveInstrument(7);
    });
    EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
    EXPECT_EQ(mux.GetDeviceInfos().size(), 29u);

    // The scan's second request for instrument data fails. The scan must clear the instrument list before it reports
    // the failure.
    struct : Progress
    {
        void ReportFinished(const Text&, bool) override { found = mux->GetInstrumentIdentities().size(); }
        CMuxKX20Communication* mux = nullptr;
        std::size_t found = 99;
    } progress;
    progress.mux = &mux;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == ReadInstrumentStaticData)
            plant.SetResponse(Multiplexer::c_self, ReadInstrumentStaticData, Multiplexer::c_silence);
    });
    RunOnWorker([&] { mux.UpdateInstrumentList([] { return false; }, -1, &progress, false); });
    EXPECT_EQ(progress.found, 0u);
}

// While the scan waits for the parent, the parent's thread reads the instrument list. This must not cause a deadlock.
TEST_F(MuxKX20Communication, ReturnsTheInstrumentListDuringAScan)
{
    parent->SetResponseTiming(ParentChannel::ResponseTiming::AfterReturn);
    Progress progress;
    const Thread worker([&] {
        const ApartmentScope apartment;
        for (int i = 0; i < 5; ++i)
            mux.UpdateInstrumentList([&] { return isCancelled.load(); }, -1, &progress, true);
    });
    while (!worker.GetEndedEvent().Wait(0ms)) {
        mux.GetInstrumentIdentities();
        PumpMessagesExceptInput();
    }
    EXPECT_EQ(mux.GetInstrumentIdentities().size(), 1u);
}

// CloseConnections() must give up after 3 seconds, or when the parent rejects a disconnect request.
TEST_F(MuxKX20Communication, StopsClosingConnectionsWhenTheParentIsSlow)
{
    for (std::uint8_t loop = 5; loop < 12; ++loop) {
        HartInstrument instrument = MakeTransmitter();
        instrument.loop = loop;
        instrument.identity.id[2] = loop;
        plant.AddInstrument(instrument);
    }
    const auto countDisconnectRequests = [&] {
        EXPECT_TRUE(Scan().ends_with("##scan_succeeded ok "));
        int requests = 0;
        parent->SetCallListener([&](const PeerCall& call) {
            if (call.method != u"DisconnectRequest") return;
            ++requests;
            Clock::Sleep(1s);
        });
        RunOnWorker([&] { mux.CloseConnections(); });
        parent->SetCallListener(nullptr);
        for (const auto& device : mux.GetDeviceInfos())
            EXPECT_FALSE(device->IsConnected());
        return requests;
    };
    EXPECT_EQ(countDisconnectRequests(), 3);
    parent->SetResult(u"DisconnectRequest", false);
    EXPECT_EQ(countDisconnectRequests(), 1);
}
