/*
 * Tests how a DTM offers its user interfaces to a frame application, opens and closes their
 * windows, sends them notifications and asks the user questions. Most tests share a fixture with
 * an online DTM and four registered functions. They call the DTM through its COM interfaces or
 * managers and then compare the calls that the test frame has recorded. TakeCalls() empties that
 * record, so it is also used to drop calls that a later check must not see. The last two tests
 * cover releasing the DTM while notifications are still running.
 */
#include "fdt/UserInterfaces.h"
#include "common/StringUtilities.h"
#include "fdt/DtmNotification.h"
#include "framework/DTMStateMachine.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"
#include "framework/frame/UserDialog.h"
#include "platform/Numbers.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/TestDtm.h"

#include <gtest/gtest.h>

namespace {

constexpr std::u16string_view c_runtime =
    u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml' operationPhase='runtime'/>";

// Builds the document with which the frame names a function. The number goes into func:functionId,
// so FunctionCall(4) yields func:functionId='4'.
Text FunctionCall(int id)
{
    return u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'>"
           u"<FDTFunctionCall func:functionId='" +
           NumberToText(id) + u"'/></FDT>";
}

// An online DTM that offers four user interfaces.
class UserInterfaces : public DtmTest
{
protected:
    // The order of registration matters: the functions document lists the functions in this order,
    // so the tests expect the ids as "3 50 10 51 ". The template must be loaded first because the
    // functions are added below its root element.
    UserInterfaces()
    {
        CFunctionManager& functions = dtm->GetDtm().GetFunctionManager();
        functions.LoadTemplate(
            u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
            u"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='DTM Functions' "
            u"fdt:name='DTMFunctions' help=''/></FDT>");
        // The last argument becomes the printable flag in the document: '1' for this function, '0'
        // for the three others.
        functions.AddStandardFunction(c_onlineFunctionId, FdtApplicationId::OnlineParameterize, c_onlineControlProgId,
                                      FunctionOnlineMode::OnlineOnly, true);
        functions.AddStandardFunction(c_configurationFunctionId, FdtApplicationId::Configuration,
                                      c_configurationControlProgId, FunctionOnlineMode::AnyState, false);
        functions.AddActiveXFunction(c_aboutFunctionId, u"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL",
                                     c_multiplexerAboutControlProgId, FunctionOnlineMode::AnyState, false);
        functions.AddActiveXFunction(c_instrumentListFunctionId, u"INSTRUMENT_LIST", c_instrumentListControlProgId,
                                     FunctionOnlineMode::OnlineOnly, false);
        // Two of the functions are OnlineOnly and would be disabled in another state. The calls
        // that the setup itself has caused are then discarded, so a test starts with an empty
        // record.
        SetState(DTMState::Online);
        frame->TakeCalls();
    }
    // The body runs before the members are destroyed, so the DTM has left the online state by the
    // time the DTM and the frame go away.
    ~UserInterfaces() override { SetState(DTMState::Configured); }

    void SetState(DTMState state) { dtm->GetDtm().GetStateMachine().SetState(state, true); }
    Text GetFunctions() { return CallForText(*dtm.As<IDtm>(), &IDtm::GetFunctions, Bstr(c_runtime).Get()); }

    // Returns the ids of all enabled functions, such as "50 10 ".
    std::string GetEnabledFunctions()
    {
        std::string ids;
        // The enabled flag sits on the Status element, but the id belongs to its parent. The ids
        // come in document order, and each is followed by a space, also the last one.
        for (const XmlNode& status : LoadXml(GetFunctions()).document.Select(u"//Status[@enabled='1']"))
            ids += ToUtf8(status.Parent().AttributeValue(u"functionId").value()) + " ";
        return ids;
    }

    // The frame must be declared before the DTM: AddDtm() uses it, and members are destroyed in
    // reverse order, so the fixture lets go of its DTM reference first.
    const FrameScope frame{FrameVersion::Fdt121};
    const ComPtr<TestDtm> dtm = AddDtm(frame, DtmStage::Configured);
};

} // namespace

TEST_F(UserInterfaces, AreListedInTheFunctionsDocument)
{
    const Text status = u"<Status toggle='0' checked='0' hidden='0' enabled='1' separator='0'/>";
    // Also closes the StandardFunction element that the expected text has opened before the call.
    const auto application = [](std::u16string_view id) {
        return u"<appId:ApplicationId applicationId='" + Text(id) + u"'/></StandardFunction>";
    };
    EXPECT_SAME_XML(
        GetFunctions(),
        u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
        u"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='DTM Functions' fdt:name='DTMFunctions' "
        u"help=''><StandardFunction fdt:name='3' help='' printableStandardFunction='1' functionId='3'>" +
            status + application(u"fdtOnlineParameterize") +
            u"<StandardFunction fdt:name='50' help='' printableStandardFunction='0' functionId='50'>" + status +
            application(u"fdtConfiguration") +
            u"<Function fdt:name='10' help='' printable='0' label='DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL' hasGUI='1' "
            u"resizable='1' functionId='10'>" +
            status +
            u"</Function><Function fdt:name='51' help='' printable='0' label='INSTRUMENT_LIST' hasGUI='1' "
            u"resizable='1' functionId='51'>" +
            status + u"</Function></Functions></FDT>");
    // Leaving the online state disables the two OnlineOnly functions, 3 and 51. The AnyState
    // functions 50 and 10 stay enabled.
    SetState(DTMState::Configured);
    EXPECT_EQ(GetEnabledFunctions(), "50 10 ");
}

// After the DTM has disabled a function, CreateFunctionCall() must fail for this function.
TEST_F(UserInterfaces, AreOfferedOnlyIfTheDtmEnablesThem)
{
    CFunctionManager& functions = dtm->GetDtm().GetFunctionManager();
    // The second parameter is a pointer to a member function, so the same helper tries ordinary
    // calls and print calls. It returns "none" if the creation succeeds.
    const auto tryToCreate = [&](int id, auto create) {
        return Failure([&] { (functions.*create)(id, true, FdtOperationPhase::Runtime, {}); });
    };
    const auto notFound = [](std::string_view id) { return DescribeFailure(BaseErrorCode::FunctionNotFound, id); };
    GetFunctions();
    EXPECT_EQ(tryToCreate(c_aboutFunctionId, &CFunctionManager::CreateFunctionCall), "none");
    // Function 10 exists but is not printable, and function 4 was never registered. Both cases
    // give the same error, with the id as its detail.
    EXPECT_EQ(tryToCreate(c_aboutFunctionId, &CFunctionManager::CreatePrintFunctionCall), notFound("10"));
    EXPECT_EQ(tryToCreate(c_onlineFunctionId, &CFunctionManager::CreatePrintFunctionCall), "none");
    EXPECT_EQ(tryToCreate(4, &CFunctionManager::CreatePrintFunctionCall), notFound("4"));

    // The hook edits the document that GetEnabledFunctions() requests next. Function 10 becomes
    // disabled but printable, which shows that the two flags are checked separately: the ordinary
    // call then fails, while the print call succeeds although the function is disabled.
    dtm->GetDtm().onUpdateFunctionsDocument = [](const XmlDocument& document) {
        document.SelectOne(u"//*[@functionId='10']/Status").SetAttribute(u"enabled", u"0");
        document.SelectOne(u"//*[@functionId='10']").SetAttribute(u"printable", u"1");
    };
    EXPECT_EQ(GetEnabledFunctions(), "3 50 51 ");
    EXPECT_EQ(tryToCreate(c_aboutFunctionId, &CFunctionManager::CreateFunctionCall), notFound("10"));
    EXPECT_EQ(tryToCreate(c_aboutFunctionId, &CFunctionManager::CreatePrintFunctionCall), "none");
}

TEST_F(UserInterfaces, ReceiveNotificationsUntilTheyClose)
{
    EXPECT_EQ(GetEnabledFunctions(), "3 50 10 51 ");
    // An open window takes its function out of the enabled list, and the frame learns of this
    // through OnFunctionChanged. Function 3 is therefore missing from the next list.
    const auto control = frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\n");
    EXPECT_EQ(GetEnabledFunctions(), "50 10 51 ");

    CUIManager& manager = dtm->GetDtm().GetUIManager();
    // Opens another window of the same ProgID directly through the frame, although function 3 is
    // no longer listed as enabled.
    const auto second = frame->OpenControl(u"T1", c_onlineControlProgId, u"u2");
    frame->TakeCalls();
    // Notifies the first control with this ProgID (u1), but not the second (u2).
    manager.NotifyControl(c_onlineControlProgId, DtmNotification::EventLogRead, u"<e/>");
    // The expected calls contain no ResetHasEnded line, so this notification must reach neither u1
    // nor u2.
    manager.NotifyControl(u"onskor.uictrl", DtmNotification::ResetHasEnded, u"");
    manager.NotifyAllControls(DtmNotification::DtmInfoChanged, u"<all/>");
    // The notification to u2 is the last one expected. Waiting for it ensures that the record is
    // complete before it is compared.
    const PeerCall update =
        frame->WaitForCall(NotificationLinePrefix(u"u2", DtmNotification::DtmInfoChanged, u"<all/>)"));
    // The window must be called on the thread that runs the test.
    EXPECT_EQ(update.threadId, Thread::CurrentId());
    EXPECT_EQ(frame->TakeCalls(), NotificationLinePrefix(u"u1", DtmNotification::EventLogRead, u"<e/>)\n") +
                                      NotificationLinePrefix(u"u1", DtmNotification::DtmInfoChanged, u"<all/>)\n") +
                                      NotificationLinePrefix(u"u2", DtmNotification::DtmInfoChanged, u"<all/>)\n"));
    // With u2 closed, u1 is the last window of function 3, so closing u1 below enables the
    // function again.
    EXPECT_TRUE(frame->CloseControl(u"u2"));

    frame->TakeCalls();
    const auto services = dtm.As<IDTMBaseServices>();
    // The window was opened as "u1" but is unregistered as "U1", so the lookup must ignore case.
    // The frame is still told the original spelling.
    EXPECT_EQ(CallForBool(*services, &IDTMBaseServices::UnregisterActiveXControl, Bstr(u"U1").Get(), VARIANT_FALSE),
              VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\nOnApplicationClosed(u1)\n");
    EXPECT_EQ(GetEnabledFunctions(), "3 50 10 51 ");
}

TEST_F(UserInterfaces, AreFoundAndOpenedByTheirFunctionIds)
{
    const auto information = dtm.As<IDtmActiveXInformation>();
    // Asks for the ProgID of a function. An unknown id such as 4 gives an empty text, not a
    // failure.
    const auto progId = [&](int id) {
        return CallForText(*information, &IDtmActiveXInformation::GetActiveXProgId, Bstr(FunctionCall(id)).Get());
    };
    EXPECT_EQ(progId(c_onlineFunctionId), c_onlineControlProgId);
    EXPECT_EQ(progId(4), u"");

    GetFunctions();
    // InvokeFunctionRequest() refuses a function that has a user interface. The caller only gets
    // VARIANT_FALSE, and the reason is found in the log.
    EXPECT_EQ(CallForBool(*dtm.As<IDtm>(), &IDtm::InvokeFunctionRequest, Bstr(u"i").Get(),
                          Bstr(FunctionCall(c_aboutFunctionId)).Get()),
              VARIANT_FALSE);
    EXPECT_NE(log.Messages().find("Function not found\n10 (is user interface!)"), std::string::npos);

    frame->TakeCalls();
    // The DTM does not create the window here but asks the frame to open it, so the recorded call
    // must carry the function id 51.
    EXPECT_TRUE(dtm->GetDtm().GetUIManager().OpenControl(c_instrumentListFunctionId));
    EXPECT_TRUE(CStringUtilities::Contains(frame->TakeCalls(), u"func:functionId=\"51\""));
}

TEST_F(UserInterfaces, AskQuestionsThroughTheFrame)
{
    CUserDialog dialog(dtm->GetDtm().GetContainerServices());
    const auto showDialog = [&] {
        return dialog.ShowDialog(FdtMessageType::Information, u"Title", u"Text", FdtMessageButtons::YesNo,
                                 FdtMessageButton::Yes);
    };
    // Sets the answer that the frame will give to UserDialog. This must happen before the dialog
    // is shown, because ShowDialog() returns the button from that answer.
    const auto setPressedButton = [&](std::u16string_view button) {
        frame->SetResult(u"UserDialog",
                         Variant(u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml'><FDTUserMessage resultMessage='" +
                                 Text(button) + u"'/></FDT>"));
    };
    setPressedButton(u"buttonNo");
    EXPECT_EQ(showDialog(), FdtPressedButton::No);
    // The second argument of the recorded call is the question document. It shows how the
    // enumerators passed to ShowDialog() are written as schema values, for example YesNo as
    // 'buttonsYesNo'.
    const Text question = frame->WaitForCall(u"UserDialog").arguments[1];
    EXPECT_SAME_XML(question,
                    u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                    u"<FDTUserMessage messageType='messageInformation' messageButtons='buttonsYesNo' "
                    u"messageDefault='buttonYes' title='Title'><TextLine fdt:string='Text'/></FDTUserMessage>"
                    u"</FDT>");
    // A button name that is not recognised and a failing frame both end in None, so a caller
    // cannot tell the two apart.
    setPressedButton(u"other");
    EXPECT_EQ(showDialog(), FdtPressedButton::None);
    frame->SetError(u"UserDialog");
    EXPECT_EQ(showDialog(), FdtPressedButton::None);
    dialog.ShowDialog(FdtMessageType::Stop, u"Title", u"Text"); // Must not throw if the frame application fails.
}

// A worker keeps sending notifications while windows open and close, and while the frame application releases the DTM.
TEST(UserInterfacesShutdown, CompletesWhileNotificationsAreBeingSent)
{
    Settings::Set(u"Folders", u"System", Files::ToText(LIBRARY_FOLDER));
    // The overlap of worker, windows and release differs from run to run, so ten rounds with a new
    // frame and DTM give it more chances to go wrong.
    for (int round = 0; round < 10; ++round) {
        const FrameScope frame(FrameVersion::Fdt121);
        const auto dtm = MakeObject<TestDtm>();
        frame->AddDtm({.systemTag = u"T1", .dtm = dtm->Identity()});
        frame->AdvanceDtm(u"T1", DtmStage::Configured);

        // Written by the release hook and read by the worker, so it must be atomic.
        std::atomic<bool> isOver = false;
        const Thread worker([&] {
            // The worker makes COM calls, so it needs an apartment of its own for as long as it
            // runs.
            const ApartmentScope apartment;
            while (!isOver) {
                dtm->GetDtm().GetUIManager().NotifyAllControls(DtmNotification::DtmInfoChanged, u"<n/>");
                dtm->GetDtm().GetNotification().SignalProgress(u"P", 1, true);
            }
        });
        // Ends the worker as part of the release, so notifications keep coming until then. The
        // wait pumps messages because the worker may itself be waiting for a call into this
        // thread, and a plain wait could then block both.
        dtm->GetDtm().onPrepareToRelease = [&] {
            isOver = true;
            return WaitForObjectPumpingMessages(worker.GetEndedEvent());
        };
        // The three windows end in different ways: the frame closes a, the DTM is asked to close
        // b, and c is still there when the shutdown begins.
        for (const std::u16string_view id : {u"a", u"b", u"c"})
            frame->OpenControl(u"T1", u"Test.UI", id);
        frame->CloseControl(u"a");
        dtm.As<IDTMBaseServices>()->CloseRequest(Bstr(u"b").Get());
        frame->ShutDownDtm(u"T1"); // Closes the remaining windows.
        EXPECT_FALSE(dtm->GetDtm().GetUIManager().HasOpenControls());
    }
}

// The frame application may release the DTM while the DTM is calling a window's UpdateUI(). With some frame
// applications, UpdateUI() returns only after the DTM has sent OnPreparedToRelease(). The DTM must therefore send this
// event without waiting for UpdateUI() to return.
TEST_F(UserInterfaces, AllowTheFrameToReleaseTheDtmDuringACall)
{
    SetState(DTMState::Configured);
    const auto control = frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
    // Filled by the callback below, so it must outlive the call to UpdateUI().
    VARIANT_BOOL isPrepared = VARIANT_FALSE;
    // The function runs inside UpdateUI(). It calls back into the DTM and does not return before
    // the event has arrived. If the DTM held the event back until UpdateUI() returned, both sides
    // would wait for each other.
    control->SetResult(u"UpdateUI", [&] {
        dtm.As<IDtm>()->PrepareToRelease(&isPrepared);
        frame->WaitForCall(u"OnPreparedToRelease(T1)");
        return Variant();
    });
    dtm->GetDtm().GetUIManager().NotifyAllControls(DtmNotification::DtmInfoChanged, u"<n/>");
    // The event shows that the release was requested from within UpdateUI(), so isPrepared is read
    // only after it.
    frame->WaitForCall(u"OnPreparedToRelease(T1)");
    EXPECT_EQ(isPrepared, VARIANT_TRUE);
}
