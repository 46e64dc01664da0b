// Tests uploads and downloads directly in the DTM's implementation, because no COM interface offers them yet.
#include "tests/core/InstalledDtm.h"

#include "core/DTMCoreImpl.h"
#include "fdt/DtmNotification.h"
#include "fdt/UserInterfaces.h"
#include "framework/DTMObject.h"

using namespace HartCommand;

namespace {

// The real multiplexer DTM, but with public access to its implementation through GetDtm().
struct AccessibleDtm final : DTMObject<CDTMCoreImpl>
{
    // Passes this object to the implementation, which the tests then reach through GetDtm(). A
    // failed initialization is recorded as a test failure but does not stop the construction.
    void FinishConstruction() override
    {
        EXPECT_TRUE(GetDtm().Initialize(Settings::HomeFolder() / "installed", *this));
    }
    using DTMObject::GetDtm;
};

// Parameter ids.
constexpr std::int32_t c_busyRetries = 19;
constexpr std::int32_t c_lineRetries = 20;
constexpr std::int32_t c_preambles = 93; // Uploads do not read this parameter, so they must not change it.

// Registers the test's own DTM object in the frame as T1. A test can therefore start transfers by
// direct calls on dtm, while the frame records the calls that the same object makes in return.
class Transfers : public InstalledDtm
{
protected:
    Transfers()
    {
        frame->AddDtm({.systemTag = u"T1", .dtm = dtm->Identity(), .communication = parent});
        const std::uint8_t retryCounts[] = {1, 2};
        // Writes a busy retry count of 1 and a line retry count of 2 to the multiplexer without
        // involving the DTM. The 1 differs from the "0" in the offline store before an upload, so
        // a test can tell whether uploaded values have arrived.
        plant.Exchange({.isLong = false, .bytes = {0}}, WriteRetryCounts, retryCounts);
        GoOnline();
        frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
    }

    // Takes the DTM as an argument so that GetSavedValue() can query a second one. The inner call
    // needs the leading :: because this function hides the global one of the same name.
    static std::string ValueOf(AccessibleDtm& owner, std::int32_t store, std::int32_t id)
    {
        Bstr description;
        EXPECT_EQ(owner.GetDtm()._GetParameterDescription(store, id, nullptr, description.Out()), S_OK);
        return ToUtf8(::ValueOf(Text(description), u"/ControlData/@value"));
    }
    std::string GetValue(std::int32_t store, std::int32_t id) { return ValueOf(*dtm, store, id); }

    // Loads the saved data set into another DTM and returns the value of a parameter.
    std::string GetSavedValue(std::int32_t store, std::int32_t id)
    {
        // This DTM gets no communication and is only advanced to Configured, so its values come
        // from the data set and not from the multiplexer.
        const auto other = MakeObject<AccessibleDtm>();
        frame->AddDtm({.systemTag = u"other", .dtm = other->Identity(), .dataSet = frame->GetEntry(u"T1").dataSet});
        frame->AdvanceDtm(u"other", DtmStage::Configured);
        const std::string value = ValueOf(*other, store, id);
        frame->ShutDownDtm(u"other");
        return value;
    }

    void SaveProject()
    {
        VARIANT_BOOL isSaved = VARIANT_FALSE;
        static_cast<IFdtContainer*>(frame.Get())->SaveRequest(Bstr(u"T1").Get(), &isSaved);
        EXPECT_EQ(isSaved, VARIANT_TRUE);
    }

    // Created after the InstalledDtm base class but before the constructor body, which already
    // needs it to register T1.
    const ComPtr<AccessibleDtm> dtm = MakeObject<AccessibleDtm>();
};

} // namespace

TEST_F(Transfers, NotifyTheFrameWhenTheyEnd)
{
    EXPECT_TRUE(dtm->GetDtm().UploadParameters(u"up1"));
    frame->WaitForCall(u"OnUploadFinished(up1, -1");
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::UploadHasEnded, u"Success"));
    // An upload must fill both stores: "1" is the busy retry count from the offline store and "2"
    // the line retry count from the online store.
    EXPECT_EQ(GetValue(c_offlineStoreId, c_busyRetries) + GetValue(c_onlineStoreId, c_lineRetries), "12");

    // Without an answer to this one command, the whole upload must fail. The values of the first
    // upload must survive that.
    plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::c_silence);
    EXPECT_TRUE(dtm->GetDtm().UploadParameters(u"up2"));
    frame->WaitForCall(u"OnUploadFinished(up2, 0");
    frame->WaitForCall(u"OnErrorMessage(T1, Upload parameters failed.");
    EXPECT_EQ(GetValue(c_offlineStoreId, c_busyRetries), "1");

    plant.ClearResponses();
    // Drops the commands of both uploads, so that the list below starts with the download.
    plant.TakeExchanges();
    EXPECT_TRUE(dtm->GetDtm().DownloadParameters(u"down"));
    frame->WaitForCall(u"OnDownloadFinished(down, -1");
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::DownloadHasEnded, u"Success"));
    SentCommandList modeCommands = TakeMultiplexerCommands();
    std::erase_if(modeCommands, [](const SentCommand& each) { return each.command != WriteMuxMode; });
    EXPECT_TRUE(EndsWith(modeCommands, {{WriteMuxMode, "01"}})); // The multiplexer must forward commands again.

    // Cancel an upload while it is running, and a download while it is still in the queue.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord&) { dtm->GetDtm().CancelUpDownload(u"up3"); });
    frame->TakeCalls();
    EXPECT_TRUE(dtm->GetDtm().UploadParameters(u"up3"));
    EXPECT_TRUE(dtm->GetDtm().DownloadParameters(u"never"));
    // The upload was started first, so this download is cancelled before its turn. It must still
    // be reported as finished, with 0 (VARIANT_FALSE) for failure.
    dtm->GetDtm().CancelUpDownload(u"never");
    frame->WaitForCall(u"OnDownloadFinished(never, 0");
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::UploadHasEnded, u"Canceled"));
    plant.SetExchangeListener(nullptr);

    // Running one more function to its end gives a late OnUploadFinished time to show up. Unlike
    // the download cancelled in the queue, the upload cancelled while running must not cause that
    // call.
    EXPECT_TRUE(dtm->GetDtm().CheckDeviceIdentity(u"check"));
    frame->WaitForCall(u"OnInvokedFunctionFinished(check, -1");
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnUploadFinished"), 0);
}

TEST_F(Transfers, CanBeCancelledWhileTheFrameLocksTheDataSet)
{
    plant.TakeExchanges();
    // Cancels from inside the DTM's own call to the frame, so the DTM must accept the request
    // before LockDataSet has returned.
    frame->SetCallListener([&](const PeerCall& call) {
        if (call.method == u"LockDataSet") dtm->GetDtm().CancelUpDownload(u"down");
    });
    EXPECT_TRUE(dtm->GetDtm().DownloadParameters(u"down"));
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::DownloadHasEnded, u"Canceled"));
    const SentCommandList sent = TakeMultiplexerCommands();
    // The cancellation must take effect before the download writes the message to the multiplexer.
    EXPECT_TRUE(std::ranges::none_of(sent, [](const SentCommand& each) { return each.command == WriteMessage; }));
    frame->SetCallListener(nullptr);
}

TEST_F(Transfers, StoreTheDeviceValuesInTheSavedDataSet)
{
    Bstr error;
    // Stores a value that differs from the device's data before the upload starts. If the upload
    // replaced the whole online store, the 7 would be lost.
    dtm->GetDtm()._SetEngineeringValue(c_onlineStoreId, c_preambles, Bstr(u"7").Get(), error.Out());
    EXPECT_TRUE(dtm->GetDtm().UploadParameters(u"up"));
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::UploadHasEnded, u"Success"));
    EXPECT_EQ(GetSavedValue(c_offlineStoreId, c_busyRetries), "1");
    EXPECT_EQ(GetSavedValue(c_onlineStoreId, c_busyRetries), "1");
    EXPECT_EQ(GetValue(c_onlineStoreId, c_preambles), "7");
}

TEST_F(Transfers, SaveNoValuesOfACancelledUpload)
{
    // Saves in the middle of the upload and cancels only afterwards, so the save happens while the
    // transfer is incomplete. Neither the offline store nor the saved data set may then contain
    // the multiplexer's 1.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& exchanged) {
        if (exchanged.command != ReadMessage) return;
        SaveProject();
        dtm->GetDtm().CancelUpDownload(u"up");
    });
    EXPECT_TRUE(dtm->GetDtm().UploadParameters(u"up"));
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::UploadHasEnded, u"Canceled"));
    EXPECT_EQ(GetValue(c_offlineStoreId, c_busyRetries), "0");
    EXPECT_EQ(GetSavedValue(c_offlineStoreId, c_busyRetries), "0");
}
