/*
 * Takes DTMs through their life cycle in a simulated frame application, from creation and
 * configuration to saving, restoring, release and deletion, and checks which calls a state
 * refuses. Tests compare the answer, the state, the log and the calls that the frame recorded.
 * Callbacks installed with SetResult or SetCallListener run while the DTM waits for the frame, so
 * they can call back into it at that moment. Release has two steps: PrepareToRelease() saves and
 * leaves a Zombie, and OnPreparedToRelease follows later through the message loop. The final test
 * repeats this with a worker thread still sending notifications.
 */
#include "framework/DTMBase.h"

#include "fdt/DtmNotification.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/communication/CommunicationError.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IContainerServices.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/IFdtInterfaceAccess.h"
#include "framework/frame/UIManager.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/TestDtm.h"

#include "platform/MessageLoop.h"
#include "platform/Thread.h"

namespace {

const Bstr c_systemTag(u"T1");
const Bstr c_deviceTypeDocument(u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
                                u"<fdt:VersionInformation name=\"Zorvik KX20 Multiplexer\"/></fdt:DtmDeviceType>");
const Bstr c_operatorDocument(u"<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\" userLevel=\"operator\"/>");

// The expected information of a DTM configured with the two documents above: the name matches the
// device type and the user level matches the operator document. A DTM restored from its saved data
// set must give the same text.
constexpr std::u16string_view c_configuredDtmInfo =
    u"<DTMInfo state=\"Configured\" dataSetState=\"default\" tag=\"KX20 [0]\" name=\"Zorvik KX20 Multiplexer\" "
    u"userLevel=\"operator\" isPrivateDialogEnabled=\"0\" modifiedInDevice=\"0\"/>";

// Serves as a communication parent that is not null. All of its methods answer E_NOTIMPL, so it
// suits tests in which the DTM refuses or drops the parent before communicating.
class Parent final : public ComObject<IFdtCommunication>
{
    HRESULT Abort(BSTR) override { return E_NOTIMPL; }
    HRESULT ConnectRequest(IFdtCommunicationEvents*, BSTR, BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT DisconnectRequest(BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT TransactionRequest(BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetSupportedProtocols(BSTR*) override { return E_NOTIMPL; }
    HRESULT SequenceBegin(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SequenceStart(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SequenceEnd(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
};

using DTMBase = DtmTest;

} // namespace

// Makes the frame's calls one by one instead of using AdvanceDtm(), which shows the required
// order: IPersistStreamInit::InitNew, Environment2, IDtm::InitNew with the device type, Config and
// finally PrepareToRelease.
TEST_F(DTMBase, CompletesItsLifeCycleInAFrame)
{
    const FrameScope frame(FrameVersion::Fdt121);
    ComPtr<TestDtm> object = AddDtm(frame);
    IDtm& dtm = *object.Get();
    IDTMBaseServices& services = *object.Get();

    EXPECT_EQ(object.As<IPersistStreamInit>()->InitNew(), S_OK);
    // The empty version document is accepted and counts as version 1.2.1. Connecting makes the DTM
    // ask the frame for the path of its schemas.
    EXPECT_EQ(CallForBool<IDtm2>(*object.Get(), &IDtm2::Environment2, c_systemTag.Get(), frame.Get(), Bstr(u"").Get()),
              VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"GetXMLSchemaPath()\n");

    // The DTM is connected but has no device type yet, so its state forbids a lock. The refusal is
    // logged twice: level 1 names the method and the state, and level 2 gives the consequence. The
    // request does not reach the frame, as the next TakeCalls() confirms.
    EXPECT_EQ(CallForBool(services, &IDTMBaseServices::LockDataSet), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nOperation rejected by the state machine\n"
                              "IFdtContainer::LockDataSet [State:NewEnabled]\n"
                              "Level: 2, KX20 [0]\nCannot lock DTM dataset\n\n");

    EXPECT_EQ(CallForBool(dtm, &IDtm::InitNew, c_deviceTypeDocument.Get()), VARIANT_TRUE);
    EXPECT_EQ(CallForBool(dtm, &IDtm::Config, c_operatorDocument.Get()), VARIANT_TRUE);
    EXPECT_EQ(CallForText(services, &IDTMBaseServices::GetDTMInfo), c_configuredDtmInfo);

    // Removes the hook calls made during initialization, so that those for the language stand
    // alone.
    object->GetDtm().TakeHookCalls();
    EXPECT_EQ(CallForBool(dtm, &IDtm::SetLanguage, 1031), VARIANT_TRUE);
    // Setting the current language again succeeds but has no effect: the hook and the frame are
    // each told once for the two calls.
    EXPECT_EQ(CallForBool(dtm, &IDtm::SetLanguage, 1031), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHookCalls(), u"SetLanguage 1031\n");
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\n");

    EXPECT_EQ(CallForBool(dtm, &IDtm::PrepareToRelease), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Zombie);
    // The new data set has not been stored yet, so the release saves it although the test changed
    // nothing. OnPreparedToRelease is still missing at this point.
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nSaveRequest(T1)\nOnParameterChanged(T1, )\nUnlockDataSet(T1)\n");
    // The last notification waits in the message queue until PrepareToRelease() has returned to
    // the frame. Without this dispatch the next take would be empty.
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(frame->TakeCalls(), u"OnPreparedToRelease(T1)\n");
}

TEST_F(DTMBase, RestoresItsSavedDataSet)
{
    const FrameScope frame(FrameVersion::Fdt121);
    // The reference to this first DTM is dropped at once. The frame's entry is what matters,
    // because the shutdown leaves the saved data set there.
    AddDtm(frame, DtmStage::Configured);
    frame->ShutDownDtm(u"T1");

    const ComPtr<TestDtm> loaded = MakeObject<TestDtm>();
    // Placing a new object into the old entry makes the frame load the data set saved for T1
    // instead of starting with a new one.
    frame->GetEntry(u"T1").dtm = loaded->Identity();
    frame->AdvanceDtm(u"T1", DtmStage::Created);
    // A data set that was just loaded has no changes to save.
    EXPECT_EQ(loaded->GetDtm()._IsDirty(), S_FALSE);
    frame->AdvanceDtm(u"T1", DtmStage::Running);
    EXPECT_EQ(loaded->GetDtm().GetStatus().GetState(), DTMState::Running);
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    EXPECT_EQ(CallForText<IDTMBaseServices>(*loaded, &IDTMBaseServices::GetDTMInfo), c_configuredDtmInfo);

    // If the frame application does not save the data set, the DTM asks a second time.
    loaded->GetDtm().GetPersistenceManager().SetModified();
    frame->SetResult(u"SaveRequest", false);
    frame->TakeCalls();
    frame->ShutDownDtm(u"T1");
    // After the second refusal the DTM gives up, unlocks the data set and completes its release
    // all the same. There is no OnParameterChanged, because nothing was saved.
    EXPECT_EQ(frame->TakeCalls(),
              u"LockDataSet(T1)\nSaveRequest(T1)\nSaveRequest(T1)\nUnlockDataSet(T1)\nOnPreparedToRelease(T1)\n");
}

// Before its release, the DTM asks the frame application to save the data set. While the frame application handles this
// request, it calls other methods of the DTM. The DTM must reject these calls.
TEST_F(DTMBase, RejectsRequestsWhilePreparingItsRelease)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    IDTMBaseServices& services = *object.Get();
    // Before the frame application releases the DTM, a window locks the data set twice.
    EXPECT_EQ(CallForBool(services, &IDTMBaseServices::LockDataSet), VARIANT_TRUE);
    // The second lock is counted inside the DTM, so both have to be undone before the frame's lock
    // can go.
    EXPECT_EQ(CallForBool(services, &IDTMBaseServices::LockDataSet), VARIANT_TRUE);
    frame->TakeCalls();
    const ComPtr<IFdtCommunication> parent = MakeObject<Parent>();
    // This handler runs in the middle of PrepareToRelease(). A real parent object is passed so
    // that the refusal cannot be blamed on a null argument.
    frame->SetResult(u"SaveRequest", [&]() -> Variant {
        EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::SetCommunication, parent.Get()), VARIANT_FALSE);
        EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToDelete), VARIANT_FALSE);
        return true;
    });
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Zombie);
    // No LockDataSet appears because the window's lock is still held. The handler answers true
    // without storing anything, so the DTM asks twice, and a single UnlockDataSet ends both of the
    // window's locks.
    EXPECT_EQ(frame->TakeCalls(), u"SaveRequest(T1)\nSaveRequest(T1)\nUnlockDataSet(T1)\n");
    // The DTM has already released the window's locks, so the window cannot release them again.
    EXPECT_EQ(CallForBool(services, &IDTMBaseServices::UnlockDataSet), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(), u"");
}

// While the DTM locks and saves its data set, the user closes the project again.
TEST_F(DTMBase, SavesItsDataSetIfItsReleaseIsRequestedTwice)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    object->GetDtm().GetPersistenceManager().SetModified();
    // Unlike a result set with SetResult, a listener leaves the frame's own handling in place, so
    // the data set really is stored while the nested calls are made.
    frame->SetCallListener([&](const PeerCall& call) {
        if (call.method != u"LockDataSet" && call.method != u"SaveRequest") return;
        // The nested request is refused both during the lock and during the save; the outer call
        // alone carries the release through.
        EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_FALSE);
    });
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    // The notification arrives through the message loop, so the results are checked after waiting
    // for it.
    frame->WaitForCall(u"OnPreparedToRelease(T1)");
    EXPECT_FALSE(frame->GetEntry(u"T1").dataSet.empty());
    EXPECT_FALSE(frame->GetEntry(u"T1").isDataSetLocked);
    // The listener refers to the local object, which is destroyed before the frame, so it must be
    // removed before the scope ends.
    frame->SetCallListener(nullptr);
}

// The user closes the project while the DTM waits for the lock that a new window needs.
TEST_F(DTMBase, CannotBeReleasedWhileItsDataSetIsBeingLocked)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    object->GetDtm().GetPersistenceManager().SetModified();
    frame->SetCallListener([&](const PeerCall& call) {
        if (call.method != u"LockDataSet") return;
        // Accepting the release here would leave the outer call with a lock on a data set that is
        // already being given up.
        EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_FALSE);
    });
    EXPECT_EQ(CallForBool<IDTMBaseServices>(*object, &IDTMBaseServices::LockDataSet), VARIANT_TRUE);
    frame->SetCallListener(nullptr);
    // Once the lock has been granted, an ordinary shutdown works again, although the window has
    // not released its lock: the data set is saved and the frame's lock ends.
    frame->ShutDownDtm(u"T1");
    EXPECT_FALSE(frame->GetEntry(u"T1").dataSet.empty());
    EXPECT_FALSE(frame->GetEntry(u"T1").isDataSetLocked);
}

TEST_F(DTMBase, SetsALanguageOnlyOnceEvenIfItHasNoTexts)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    const auto loadTexts = [](std::u16string_view id) {
        // The document declares a language but contains no texts for it. The DTM therefore cannot
        // tell from found texts whether its language has been loaded.
        GetLanguageSupport().SetLanguageFromString(
            u"<texts><languages><language lcid='" + Text(id) + u"' code='x'/></languages></texts>", id, false);
    };
    // Starts from another language, so that the first change to 1049 is a real one.
    loadTexts(u"1033");
    object->GetDtm().TakeHookCalls();
    frame->TakeCalls();
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::SetLanguage, 1049), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHookCalls(), u"SetLanguage 1049\n");
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\n");

    // All DTMs share the loaded texts. After another DTM loads its language, this DTM must reload its own.
    loadTexts(u"1031");
    // The DTM's own setting is still 1049, but the shared texts now belong to 1031, so the hook
    // has to run again for an unchanged number.
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::SetLanguage, 1049), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHookCalls(), u"SetLanguage 1049\n");
}

TEST_F(DTMBase, LogsErrorsEvenIfItsTagCannotBeRead)
{
    // Used directly on the stack without its COM object. The logger asks for the tag to build the
    // header of an entry, and that request throws here.
    struct DtmWithoutTag final : CTestDtm
    {
        Text Callback_GetTag() const override { throw std::runtime_error("no tag"); }
    } dtm;
    // Starts as true to prove that the failing call writes its answer.
    VARIANT_BOOL answer = VARIANT_TRUE;
    EXPECT_EQ(dtm._Config(nullptr, &answer), S_OK);
    EXPECT_EQ(answer, VARIANT_FALSE);
    // The header lacks the tag that other entries show after the level, but the original error is
    // still logged.
    EXPECT_EQ(log.Messages(), "Level: 1\nClass is not initialized\n\n");
}

TEST_F(DTMBase, AcceptsOnlySupportedFrameVersions)
{
    // An empty optional means that the version is refused. An empty document counts as 1.2.1, and
    // the build number is ignored, as build 7 shows. Release 2, minor 3 and major 2 are each
    // refused; the last row has a matching minor and release, so it fails because of the major
    // number alone.
    const struct
    {
        std::u16string_view version;
        std::optional<FdtVersion> accepted;
    } cases[] = {
        {u"", FdtVersion::V1_2_1},
        {u"<v major='1' minor='2' release='0' build='0'/>", FdtVersion::V1_2},
        {u"<v major='1' minor='2' release='1' build='7'/>", FdtVersion::V1_2_1},
        {u"<v major='1' minor='2' release='2' build='0'/>", std::nullopt},
        {u"<v major='1' minor='3' release='0' build='0'/>", std::nullopt},
        {u"<v major='2' minor='2' release='1' build='0'/>", std::nullopt},
    };
    const FrameScope frame(FrameVersion::Fdt121);
    for (const auto& [version, accepted] : cases) {
        // Each version needs a fresh DTM that has not been connected, because a successful
        // Environment2() moves it on to NewEnabled.
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Created);
        const auto answer =
            CallForBool<IDtm2>(*object, &IDtm2::Environment2, c_systemTag.Get(), frame.Get(), Bstr(version).Get());
        EXPECT_EQ(answer, ToVariantBool(accepted.has_value())) << ToUtf8(version);
        const IDTMStatus& status = object->GetDtm().GetStatus();
        // A refused version must leave the state untouched, so that the DTM is still waiting for
        // its frame.
        EXPECT_EQ(status.GetState(), accepted ? DTMState::NewEnabled : DTMState::NewCreated) << ToUtf8(version);
        if (accepted) {
            EXPECT_EQ(status.GetFdtVersion(), *accepted) << ToUtf8(version);
        }
        // Frees the tag T1 for the DTM of the next round.
        frame->DiscardDtm(u"T1");
    }
}

// Frames call PrepareToDelete() before deleting a DTM from the project. The DTM must refuse while a window is open.
TEST_F(DTMBase, CanBeDeletedOnlyWithoutOpenWindows)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    frame->OpenControl(u"T1", u"House.Window", u"u1");
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToDelete), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\n" +
                                  ToUtf8(CBaseException(u"", BaseErrorCode::ControlsStillOpen).GetErrorText()) +
                                  "\n\n");
    // The refusal changes no state, so the frame can close the window and simply ask again.
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Configured);

    frame->CloseControl(u"u1");
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToDelete), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Destroyed);
    frame->TakeCalls();
    // A DTM in the state Destroyed still has to go through the release, otherwise the frame would
    // wait for OnPreparedToRelease in vain.
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(frame->TakeCalls(), u"OnPreparedToRelease(T1)\n"); // No SaveRequest, because the DTM is being deleted.
}

TEST_F(DTMBase, RejectsAllCallsAfterItsRelease)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    // The release is complete after this, but the local reference keeps the object in memory, so
    // the calls below reach a DTM that has ended its work.
    frame->ShutDownDtm(u"T1");
    frame->TakeCalls();

    CTestDtm& dtm = object->GetDtm();
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_FALSE);
    EXPECT_EQ(CallForBool<IDTMBaseServices>(*object, &IDTMBaseServices::LockDataSet), VARIANT_FALSE);
    EXPECT_EQ(CallForText<IDtmInformation>(*object, &IDtmInformation::GetInformation), u"");
    EXPECT_EQ(dtm._InitNew(), E_FAIL);
    EXPECT_EQ(dtm._IsDirty(), S_FALSE);
    Bstr information;
    // Even a failed call fills its output with an empty element, so the caller gets well-formed
    // XML.
    EXPECT_EQ(dtm._GetDTMInfo(information.Out()), MakeResult(0x80040210));
    EXPECT_EQ(information.View(), u"<DTMInfo/>");
    std::string expected;
    // One entry for each of the six calls above: PrepareToRelease, LockDataSet, GetInformation,
    // _InitNew, _IsDirty and _GetDTMInfo. A further call before the check would need a higher
    // count.
    for (int i = 0; i < 6; ++i)
        expected += "Level: 1, KX20 [0]\nClass is not initialized\n\n";
    EXPECT_EQ(log.Messages(), expected);

    // A released DTM must not call the frame.
    dtm.GetNotification().SignalError(u"late");
    EXPECT_FALSE(dtm.GetContainerServices().GetContainer());
    EXPECT_EQ(frame->TakeCalls(), u"");
}

TEST_F(DTMBase, RejectsCallsThatItsStateDoesNotAllow)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Running);
    CTestDtm& dtm = object->GetDtm();

    // A missing output pointer is reported before the state is examined, so the log stays empty
    // although Running would forbid the release as well.
    EXPECT_EQ(dtm._PrepareToRelease(nullptr), E_POINTER);
    EXPECT_EQ(dtm._GetFunctions(nullptr, nullptr), E_POINTER);
    EXPECT_EQ(log.Messages(), "");
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nOperation rejected by the state machine\n"
                              "IDtm::PrepareToRelease [State:Running]\n");
    EXPECT_EQ(dtm._Save(nullptr, 0), E_FAIL);
}

TEST_F(DTMBase, KeepsItsStateIfAHookRejectsTheChange)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    CTestDtm& dtm = object->GetDtm();
    // Checks the state after each call, so that all the refusals below also prove that the DTM
    // stayed Configured.
    const auto ask = [&](auto method, auto... arguments) {
        const std::int32_t answer = CallForBool<IDtm>(*object, method, arguments...);
        EXPECT_EQ(dtm.GetStatus().GetState(), DTMState::Configured);
        return answer;
    };

    // A hook that declines is a regular answer and not an error; it adds nothing to the log
    // checked at the end.
    dtm.onPrepareToRelease = [] { return false; };
    EXPECT_EQ(ask(&IDtm::PrepareToRelease), VARIANT_FALSE);
    // The DTM stays busy for the rest of the test. This blocks release and deletion, but
    // SetCommunication() still gets as far as its hook.
    dtm.GetStatus().SetBusy(true);
    EXPECT_EQ(ask(&IDtm::PrepareToRelease), VARIANT_FALSE);
    EXPECT_EQ(ask(&IDtm::PrepareToDelete), VARIANT_FALSE);

    const ComPtr<IFdtCommunication> parent = MakeObject<Parent>();
    dtm.onSetCommunication = []() -> bool { throw std::runtime_error("no parent"); };
    EXPECT_EQ(ask(&IDtm::SetCommunication, parent.Get()), VARIANT_FALSE);
    // The parent must be dropped again when the hook throws, otherwise the DTM would hold a
    // connection that its state does not show.
    EXPECT_FALSE(dtm.GetInterfaceAccess().GetCommunication());
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nDTM is busy\n\n"
                              "Level: 1, KX20 [0]\nDTM is busy\n\n"
                              "Level: 1, KX20 [0]\nC++ Exception\nno parent\n");
}

TEST_F(DTMBase, RejectsUnknownDeviceTypes)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::ConnectedToFrame);
    const Bstr lamp(u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
                    u"<fdt:VersionInformation name=\"Lamp\"/></fdt:DtmDeviceType>");
    // The frame gets a short message for the user, while the log keeps the whole rejected document
    // for diagnosis.
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::InitNew, lamp.Get()), VARIANT_FALSE);
    // The DTM remains connected and without a device type, as it was before the call.
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::NewEnabled);
    EXPECT_EQ(frame->TakeCalls(), u"OnErrorMessage(T1, Device type not supported)\n");
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nDevice type was not accepted!\n" + ToUtf8(lamp) + "\n");
}

TEST_F(DTMBase, NotifiesFrameAndUserInterfacesOfStateChanges)
{
    constexpr std::u16string_view c_error = u"<fdt:CommunicationError communicationError='abort' tag='P'/>";
    // Builds the document that a 1.2.1 frame expects. The optional error element follows the
    // current state.
    const auto transition = [](std::u16string_view from, std::u16string_view to, std::u16string_view error = {}) {
        return u"<FDT xmlns='x-schema:DTMStateSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
               u"<DtmStateTransition><PreviousState fdt:dtmStateMachine='" +
               Text(from) + u"'/><CurrentState fdt:dtmStateMachine='" + Text(to) + u"'/>" + Text(error) +
               u"</DtmStateTransition></FDT>";
    };
    // The rows form a sequence: each one starts from the state that the row before it has set, and
    // the first from Configured. A row cannot be moved or removed without changing the expected
    // previous state of the next.
    const struct
    {
        DTMState state;
        Text reason;
        Text documentForFdt121, callForFdt12; // Empty if the frame receives no call.
        Text stateForUserInterfaces;
    } cases[] = {
        {DTMState::CommunicationSet, u"", u"", u"", u"CommunicationSet"},
        {DTMState::GoingOnline, u"", transition(u"communicationSet", u"goingOnline"), u"", u"GoingOnline"},
        {DTMState::Online, u"", transition(u"goingOnline", u"online"), u"OnOnlineStateChanged(T1, -1)\n", u"Online"},
        {DTMState::CommunicationSet, BuildCommunicationErrorXML(FdtCommunicationError::Abort, u"P"),
         transition(u"online", u"communicationSet", c_error), u"OnOnlineStateChanged(T1, 0)\n", u"Aborted"},
        {DTMState::Configured, u"", u"", u"", u"Configured"},
    };
    // A 1.2 frame hears just about entering and leaving Online, with -1 for true and 0 for false.
    // A 1.2.1 frame gets a document with both states instead. The open window is informed in both
    // cases.
    for (const FrameVersion version : {FrameVersion::Fdt12, FrameVersion::Fdt121}) {
        const FrameScope frame(version);
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
        frame->OpenControl(u"T1", u"House.Window", u"u1");
        frame->TakeCalls();
        for (const auto& [state, reason, documentForFdt121, callForFdt12, stateForUserInterfaces] : cases) {
            // The reason turns the same target state into two views: after the abort the frame
            // reads communicationSet, while windows are shown Aborted.
            object->GetDtm().GetStatus().SetState(state, false, reason);
            if (version == FrameVersion::Fdt121 && !documentForFdt121.empty()) {
                EXPECT_SAME_XML(frame->WaitForCall(u"OnStateTransition(T1").arguments[1], documentForFdt121);
                frame->TakeCalls();
            } else {
                // The notification for the window has not arrived yet at this point, so the list
                // holds at most the call for the frame.
                EXPECT_EQ(frame->TakeCalls(), version == FrameVersion::Fdt12 ? callForFdt12 : u"");
            }
            frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::DtmInfoChanged,
                                                      u"<DTMInfo state='" + stateForUserInterfaces + u"' />)"));
            // Clears the window's notification, which would otherwise disturb the comparison in
            // the next round.
            frame->TakeCalls();
        }
    }
    EXPECT_EQ(log.Messages(), "");
}

TEST_F(DTMBase, IsDeletedWhenTheFrameReleasesIt)
{
    const FrameScope frame(FrameVersion::Fdt121);
    for (const DtmStage stage : {DtmStage::New, DtmStage::Created, DtmStage::ConnectedToFrame, DtmStage::Running,
                                 DtmStage::Configured, DtmStage::CommunicationSet}) {
        // The temporary reference ends with this statement, which leaves the DTM to the frame. The
        // weak pointer watches the object without keeping it alive.
        const std::weak_ptr<bool> lifetime = AddDtm(frame, stage)->GetDtm().lifetime;
        // A window is opened in the early stages too, so its registration must not keep the DTM
        // alive either.
        frame->OpenControl(u"T1", u"House.Window", u"u1");
        EXPECT_FALSE(lifetime.expired());
        frame->DiscardDtm(u"T1");
        EXPECT_TRUE(lifetime.expired()) << static_cast<int>(stage);
    }
}

TEST_F(DTMBase, KeepsTheSchemasUntilTheLastDtmIsDeleted)
{
    const FrameScope frame(FrameVersion::Fdt121);
    // This DTM is never connected to a frame; that it exists is enough to keep the shared schemas
    // loaded after T1 has gone.
    ComPtr<TestDtm> other = MakeObject<TestDtm>();
    AddDtm(frame, DtmStage::Configured);
    frame->DiscardDtm(u"T1");
    EXPECT_TRUE(GetXMLLoader().GetSchemaCache());
    other = nullptr;
    EXPECT_FALSE(GetXMLLoader().GetSchemaCache());
}

TEST_F(DTMBase, IsDeletedIfItsApartmentClosesBeforeTheReleaseCompletes)
{
    std::weak_ptr<bool> lifetime;
    {
        const FrameScope frame(FrameVersion::Fdt121);
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
        lifetime = object->GetDtm().lifetime;
        // No messages are dispatched after this call, so OnPreparedToRelease is still queued when
        // the scope ends. The pending message must not keep the DTM alive.
        EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    }
    EXPECT_TRUE(lifetime.expired());
}

namespace {

// A DTM with a worker that keeps sending notifications.
class CBusyDtm : public CTestDtm
{
public:
    CBusyDtm()
    {
        // The hook runs inside PrepareToRelease(), so in an orderly release the worker has stopped
        // before the DTM becomes a Zombie.
        onPrepareToRelease = [this] {
            EndWorker();
            return true;
        };
    }

    void StartWorker()
    {
        m_worker = Thread([this] {
            // The worker calls COM objects, so it needs its own apartment for as long as the loop
            // runs.
            const ApartmentScope apartment;
            while (!m_isEnding) {
                GetNotification().SignalProgress(u"Working", 50, true);
                GetUIManager().NotifyAllControls(DtmNotification::EditActionPage, u"<e/>");
                // Switching between two values makes each call a real change of state, which keeps
                // the notifications coming.
                GetStatus().SetDataSetState(FdtDataSetState::ValidModified);
                GetStatus().SetDataSetState(FdtDataSetState::Default);
            }
        });
    }

    void Terminate() override
    {
        // The worker uses the notification, the window manager and the status, so it must end
        // before the base class shuts them down. This also covers a DTM that is discarded without
        // PrepareToRelease(); after an orderly release EndWorker() runs a second time.
        EndWorker();
        CTestDtm::Terminate();
    }

private:
    void EndWorker()
    {
        m_isEnding = true;
        // The worker may be waiting for this thread to handle one of its calls. Waiting without
        // pumping messages could then block both threads for good.
        WaitForObjectPumpingMessages(m_worker.GetEndedEvent());
    }

    // Written by the releasing thread and read by the worker, hence atomic. It is declared before
    // m_worker and so outlives it during destruction.
    std::atomic<bool> m_isEnding = false;
    Thread m_worker;
};

// Makes GetDtm() public, so that the test can reach the CBusyDtm inside the COM object and start
// its worker.
class BusyDtm final : public DTMObject<CBusyDtm>
{
public:
    using DTMObject::GetDtm;
};

} // namespace

TEST_F(DTMBase, CanBeReleasedWhileItsThreadsAreWorking)
{
    const FrameScope frame(FrameVersion::Fdt121);
    // A clash between the threads depends on timing, so the sequence is repeated ten times: five
    // rounds end with an orderly shutdown and five with a discard.
    for (int round = 0; round < 10; ++round) {
        ComPtr<BusyDtm> object = MakeObject<BusyDtm>();
        const std::weak_ptr<bool> lifetime = object->GetDtm().lifetime;
        frame->AddDtm({.systemTag = u"T1", .dtm = object->Identity()});
        frame->AdvanceDtm(u"T1", DtmStage::Configured);
        object->GetDtm().StartWorker();
        // Leaves the DTM to the frame. With this reference still held, the object would survive
        // and the check at the end of the round would fail.
        object = nullptr;

        // Windows come and go while the worker notifies all controls, so the list of controls
        // changes during its use.
        for (int i = 0; i < 3; ++i) {
            frame->OpenControl(u"T1", u"House.Window", u"u1");
            MessageLoop::DispatchPendingMessages();
            frame->CloseControl(u"u1");
        }
        frame->OpenControl(u"T1", u"House.Window", u"u2");
        // The DTM forwards this request to the frame application on another thread, possibly while the next lines
        // release the DTM.
        frame->GetEntry(u"T1").dtm.As<IDTMBaseServices>()->CloseRequest(Bstr(u"u2").Get());
        if (round % 2 == 0)
            frame->ShutDownDtm(u"T1");
        else
            frame->DiscardDtm(u"T1");
        // The DTM must be gone as soon as the frame has let go of it, although the worker and the
        // forwarded request were using it a moment before.
        EXPECT_TRUE(lifetime.expired());
        frame->TakeCalls();
    }
}
