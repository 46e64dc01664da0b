/*
 * Checks what a simulated frame receives when a DTM signals something through IDTMNotification. A
 * test opens a FrameScope for one FDT version, brings a TestDtm to a stage, calls a Signal method
 * and compares the frame's recorded calls, the DTM's status or the log with what is expected. The
 * frame's answers are set beforehand with SetResult() or SetError(), so a test can also provoke a
 * refusal or a failed call.
 */
#include "framework/frame/IDTMNotification.h"
#include "tests/framework/TestDtm.h"

using FrameNotifier = DtmTest;

namespace {
const Text c_topologyScan = u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'/>";
const Text c_auditTrailEvent = u"<FDT xmlns='x-schema:DTMAuditTrailSchema.xml'><AuditTrailEvent>"
                               u"<AuditTrailFunctionEvent/></AuditTrailEvent></FDT>";
} // namespace

TEST_F(FrameNotifier, ForwardsEachSignalToTheFrame)
{
    // Each row pairs one signal with the whole call that the frame must record. T1 is the DTM's
    // system tag, and a Boolean appears as its VARIANT_BOOL value, so true is -1 and false is 0. A
    // scan response that is not XML must take another route than a valid one: it arrives through
    // IScanIdentificationEvents.
    const struct
    {
        std::function<void(IDTMNotification&)> signal;
        Text call;
    } cases[] = {
        {[](auto& frame) { frame.SignalParameterChanged(); }, u"OnParameterChanged(T1, )"},
        {[](auto& frame) { EXPECT_TRUE(frame.SignalSaveRequest()); }, u"SaveRequest(T1)"},
        {[](auto& frame) { frame.SignalFunctionChanged(); }, u"OnFunctionChanged(T1)"},
        {[](auto& frame) { frame.SignalFunctionFinished(u"f1", true); }, u"OnInvokedFunctionFinished(f1, -1)"},
        {[](auto& frame) { frame.SingalApplicationClosed(u"u1"); }, u"OnApplicationClosed(u1)"},
        {[](auto& frame) { frame.SignalPreparedToRelease(); }, u"OnPreparedToRelease(T1)"},
        {[](auto& frame) { frame.SignalScanResponse(u"s1", c_topologyScan); },
         u"OnScanResponse(s1, " + c_topologyScan + u")"},
        {[](auto& frame) { frame.SignalScanResponse(u"s1", u"no XML"); },
         u"IScanIdentificationEvents::OnScanResponse(s1, no XML)"},
        {[](auto& frame) { frame.SignalError(u"Oh"); }, u"OnErrorMessage(T1, Oh)"},
        {[](auto& frame) { frame.SignalOnlineStateChanged(true); }, u"OnOnlineStateChanged(T1, -1)"},
        {[](auto& frame) { frame.SignalPreparedToReleaseCommunication(); }, u"OnPreparedToReleaseCommunication(T1)"},
        {[](auto& frame) { frame.SignalProgress(u"Upload", 50, true); }, u"OnProgress(T1, Upload, 50, -1)"},
        {[](auto& frame) { frame.SignalUploadFinished(u"f1", false); }, u"OnUploadFinished(f1, 0)"},
        {[](auto& frame) { frame.SignalDownloadFinished(u"f1", true); }, u"OnDownloadFinished(f1, -1)"},
        {[](auto& frame) { EXPECT_TRUE(frame.SignalAuditTrailTransaction(true)); }, u"OnStartTransaction(T1)"},
        {[](auto& frame) { EXPECT_TRUE(frame.SignalAuditTrailTransaction(false)); }, u"OnEndTransaction(T1)"},
        {[](auto& frame) { frame.SignalAuditTrailEvent(c_auditTrailEvent); },
         u"OnAuditTrailEvent(T1, " + c_auditTrailEvent + u")"},
        {[](auto& frame) { frame.SignalExplorerEvent1(u"a", u"b"); }, u"IExplorerEvents::Slot7(a, b)"},
        {[](auto& frame) { frame.SignalExplorerEvent3(u"a", u"b"); }, u"IExplorerEvents::Slot9(a, b)"},
        {[](auto& frame) { frame.SignalExplorerEvent4(u"a", u"b"); }, u"IExplorerEvents::Slot10(a, b)"},
    };
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    // The SaveRequest row expects the signal to return true, so the frame has to accept the
    // request.
    frame->SetResult(u"SaveRequest", true);
    for (const auto& [signal, call] : cases) {
        signal(object->GetDtm().GetNotification());
        // TakeCalls() also empties the record, so each comparison sees the call of one signal. A
        // second, unexpected call would make the text differ.
        EXPECT_EQ(frame->TakeCalls(), call + u"\n");
    }
    EXPECT_EQ(log.Messages(), "");
}

TEST_F(FrameNotifier, LogsFailedCallsToTheFrame)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    IDTMNotification& notification = object->GetDtm().GetNotification();
    std::string expected;
    // The log is compared as a whole, including the entries of earlier steps. Therefore `expected`
    // grows with each call, and an additional entry anywhere makes the test fail.
    const auto expect = [&](const std::string& message, const std::string& detail) {
        expected += "Level: 1, KX20 [0]\n" + message + "\n" + detail + "\n";
        EXPECT_EQ(log.Messages(), expected);
    };

    frame->SetError(u"OnProgress");
    notification.SignalProgress(u"Upload", 50, true);
    // The detail is the HRESULT as a signed decimal number: E_FAIL, 0x80004005, becomes
    // -2147467259.
    expect("OnProgress failed!", "-2147467259");
    frame->SetResult(u"SaveRequest", 1); // Means failure, because 1 is not VARIANT_TRUE.
    EXPECT_FALSE(notification.SignalSaveRequest());
    expect("SaveRequest was not accepted!", "");
    // A failed call is logged differently from a refusal: it says "failed" and gives the HRESULT,
    // while the refusal above has an empty detail.
    frame->SetError(u"SaveRequest");
    EXPECT_FALSE(notification.SignalSaveRequest());
    expect("SaveRequest failed!", "-2147467259");
    frame->SetResult(u"OnEndTransaction", false);
    EXPECT_FALSE(notification.SignalAuditTrailTransaction(false));
    expect("OnEndTransaction failed!", "0");
}

TEST_F(FrameNotifier, SendsAnEmptyScanResultToAnOlderFrame)
{
    const FrameScope frame(FrameVersion::Fdt12);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    // The system tag is not part of this call, so the document is the second argument, at index 1.
    object->GetDtm().GetNotification().SignalScanResponse(u"s1", u"<Identification/>");
    EXPECT_TRUE(
        LoadXml(frame->WaitForCall(u"OnScanResponse(s1").arguments[1]).document.RootElement().Children().empty());
}

TEST_F(FrameNotifier, MarksAllDataAsLoadedAfterASuccessfulUpload)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    CTestDtm& dtm = object->GetDtm();
    // Without this flag, the last check could pass even if the upload had cleared nothing.
    dtm.GetStatus().SetIsModifiedInDevice(true);
    // The failed upload has to come first. After a successful one, the state would already be
    // AllDataLoaded, and the check could not show that a failure leaves it alone.
    dtm.GetNotification().SignalUploadFinished(u"f1", false);
    EXPECT_EQ(dtm.GetStatus().GetDataSetState(), FdtDataSetState::Default);
    dtm.GetNotification().SignalUploadFinished(u"f1", true);
    EXPECT_EQ(dtm.GetStatus().GetDataSetState(), FdtDataSetState::AllDataLoaded);
    EXPECT_FALSE(dtm.GetStatus().IsModifiedInDevice());
}

TEST_F(FrameNotifier, KeepsErrorsUntilItIsConnectedToTheFrame)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = MakeObject<TestDtm>();
    // The error is signalled before the frame knows the DTM, so there is nobody to send it to yet.
    object->GetDtm().GetNotification().SignalError(u"early");
    frame->AddDtm({.systemTag = u"T1", .dtm = object->Identity()});
    frame->AdvanceDtm(u"T1", DtmStage::New);
    // Reaching the stage New is not enough. The error must stay with the DTM until a later stage.
    EXPECT_EQ(frame->TakeCalls(), u"");
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const Text calls = frame->TakeCalls();
    // Searches for the line instead of comparing the whole text, because the step to Configured
    // may cause other calls as well.
    EXPECT_NE(calls.find(u"OnErrorMessage(T1, early)\n"), Text::npos) << ToUtf8(calls);
}
