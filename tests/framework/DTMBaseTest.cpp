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

const Bstr T1(u"T1");
const Bstr DeviceType(u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
                      u"<fdt:VersionInformation name=\"Zorvik KX20 Multiplexer\"/></fdt:DtmDeviceType>");
const Bstr Operator(u"<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\" userLevel=\"operator\"/>");

constexpr std::u16string_view c_configured =
    u"<DTMInfo state=\"Configured\" dataSetState=\"default\" tag=\"KX20 [0]\" name=\"Zorvik KX20 Multiplexer\" "
    u"userLevel=\"operator\" isPrivateDialogEnabled=\"0\" modifiedInDevice=\"0\"/>";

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

TEST_F(DTMBase, CompletesItsLifeCycleInAFrame)
{
    const FrameScope frame(FrameVersion::Fdt121);
    ComPtr<TestDtm> object = AddDtm(frame);
    IDtm& dtm = *object.Get();
    IDTMBaseServices& services = *object.Get();

    EXPECT_EQ(object.As<IPersistStreamInit>()->InitNew(), S_OK);
    EXPECT_EQ(Ask<IDtm2>(*object.Get(), &IDtm2::Environment2, T1.Get(), frame.Get(), Bstr(u"").Get()), VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"GetXMLSchemaPath()\n");

    EXPECT_EQ(Ask(services, &IDTMBaseServices::LockDataSet), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nOperation rejected by the state machine\n"
                              "IFdtContainer::LockDataSet [State:NewEnabled]\n"
                              "Level: 2, KX20 [0]\nCannot lock DTM dataset\n\n");

    EXPECT_EQ(Ask(dtm, &IDtm::InitNew, DeviceType.Get()), VARIANT_TRUE);
    EXPECT_EQ(Ask(dtm, &IDtm::Config, Operator.Get()), VARIANT_TRUE);
    EXPECT_EQ(AskText(services, &IDTMBaseServices::GetDTMInfo), c_configured);

    object->GetDtm().TakeHooks();
    EXPECT_EQ(Ask(dtm, &IDtm::SetLanguage, 1031), VARIANT_TRUE);
    EXPECT_EQ(Ask(dtm, &IDtm::SetLanguage, 1031), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHooks(), u"SetLanguage 1031\n");
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\n");

    EXPECT_EQ(Ask(dtm, &IDtm::PrepareToRelease), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Zombie);
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nSaveRequest(T1)\nOnParameterChanged(T1, )\nUnlockDataSet(T1)\n");
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(frame->TakeCalls(), u"OnPreparedToRelease(T1)\n");
}

TEST_F(DTMBase, RestoresItsSavedDataSet)
{
    const FrameScope frame(FrameVersion::Fdt121);
    AddDtm(frame, DtmStage::Configured);
    frame->ShutDownDtm(u"T1");

    const ComPtr<TestDtm> loaded = MakeObject<TestDtm>();
    frame->GetEntry(u"T1").dtm = loaded->Identity();
    frame->AdvanceDtm(u"T1", DtmStage::Created);
    EXPECT_EQ(loaded->GetDtm()._IsDirty(), S_FALSE);
    frame->AdvanceDtm(u"T1", DtmStage::Running);
    EXPECT_EQ(loaded->GetDtm().GetStatus().GetState(), DTMState::Running);
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    EXPECT_EQ(AskText<IDTMBaseServices>(*loaded, &IDTMBaseServices::GetDTMInfo), c_configured);

    // If the frame does not save, the DTM requests a save once more.
    loaded->GetDtm().GetPersistenceManager().SetModified();
    frame->SetResult(u"SaveRequest", false);
    frame->TakeCalls();
    frame->ShutDownDtm(u"T1");
    EXPECT_EQ(frame->TakeCalls(),
              u"LockDataSet(T1)\nSaveRequest(T1)\nSaveRequest(T1)\nUnlockDataSet(T1)\nOnPreparedToRelease(T1)\n");
}

// A window still holds a lock of the data set, and the frame calls the DTM while it handles the save request.
TEST_F(DTMBase, RejectsOtherRequestsWhilePreparingItsRelease)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    IDTMBaseServices& services = *object.Get();
    EXPECT_EQ(Ask(services, &IDTMBaseServices::LockDataSet), VARIANT_TRUE);
    EXPECT_EQ(Ask(services, &IDTMBaseServices::LockDataSet), VARIANT_TRUE);
    frame->TakeCalls();
    const ComPtr<IFdtCommunication> parent = MakeObject<Parent>();
    frame->SetResult(u"SaveRequest", [&]() -> Variant {
        EXPECT_EQ(Ask<IDtm>(*object, &IDtm::SetCommunication, parent.Get()), VARIANT_FALSE);
        EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToDelete), VARIANT_FALSE);
        return true;
    });
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Zombie);
    EXPECT_EQ(frame->TakeCalls(), u"SaveRequest(T1)\nSaveRequest(T1)\nUnlockDataSet(T1)\n");
    EXPECT_EQ(Ask(services, &IDTMBaseServices::UnlockDataSet), VARIANT_FALSE); // The window unlocks too late.
    EXPECT_EQ(frame->TakeCalls(), u"");
}

TEST_F(DTMBase, SetsALanguageOnlyOnceEvenIfTheTextsLackIt)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    const auto speak = [](std::u16string_view id) {
        GetLanguageSupport().SetLanguageFromString(
            u"<texts><languages><language lcid='" + Text(id) + u"' code='x'/></languages></texts>", id, false);
    };
    speak(u"1033");
    object->GetDtm().TakeHooks();
    frame->TakeCalls();
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Ask<IDtm>(*object, &IDtm::SetLanguage, 1049), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHooks(), u"SetLanguage 1049\n");
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\n");

    speak(u"1031"); // Another DTM has changed the language, so the texts no longer match the request of this frame.
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::SetLanguage, 1049), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHooks(), u"SetLanguage 1049\n");
}

TEST_F(DTMBase, RespondsEvenIfItHasNoTag)
{
    struct Nameless final : CTestDtm
    {
        Text Callback_GetTag() const override { throw std::runtime_error("no tag"); }
    } dtm;
    VARIANT_BOOL answer = VARIANT_TRUE;
    EXPECT_EQ(dtm._Config(nullptr, &answer), S_OK);
    EXPECT_EQ(answer, VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1\nClass is not initialized\n\n");
}

TEST_F(DTMBase, AcceptsOnlySupportedFrameVersions)
{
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
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Created);
        const auto answer = Ask<IDtm2>(*object, &IDtm2::Environment2, T1.Get(), frame.Get(), Bstr(version).Get());
        EXPECT_EQ(answer, ToVariantBool(accepted.has_value())) << ToUtf8(version);
        const IDTMStatus& status = object->GetDtm().GetStatus();
        EXPECT_EQ(status.GetState(), accepted ? DTMState::NewEnabled : DTMState::NewCreated) << ToUtf8(version);
        if (accepted) {
            EXPECT_EQ(status.GetFdtVersion(), *accepted) << ToUtf8(version);
        }
        frame->DiscardDtm(u"T1");
    }
}

// The frame can delete a DTM permanently only after its windows have been closed.
TEST_F(DTMBase, CanBeDeletedOnlyWithoutOpenWindows)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    frame->OpenControl(u"T1", u"House.Window", u"u1");
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToDelete), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(),
              "Level: 1, KX20 [0]\n" + ToUtf8(CBaseException(u"", BaseErrorCode::ViewsOpen).GetErrorText()) + "\n\n");
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Configured);

    frame->CloseControl(u"u1");
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToDelete), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Destroyed);
    frame->TakeCalls();
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(frame->TakeCalls(), u"OnPreparedToRelease(T1)\n"); // Nothing is left to save.
}

TEST_F(DTMBase, RejectsAllCallsAfterItsRelease)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    frame->ShutDownDtm(u"T1");
    frame->TakeCalls();

    CTestDtm& dtm = object->GetDtm();
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_FALSE);
    EXPECT_EQ(Ask<IDTMBaseServices>(*object, &IDTMBaseServices::LockDataSet), VARIANT_FALSE);
    EXPECT_EQ(AskText<IDtmInformation>(*object, &IDtmInformation::GetInformation), u"");
    EXPECT_EQ(dtm._InitNew(), E_FAIL);
    EXPECT_EQ(dtm._IsDirty(), S_FALSE);
    Bstr information;
    EXPECT_EQ(dtm._GetDTMInfo(information.Out()), MakeResult(0x80040210));
    EXPECT_EQ(information.View(), u"<DTMInfo/>");
    std::string expected;
    for (int i = 0; i < 6; ++i)
        expected += "Level: 1, KX20 [0]\nClass is not initialized\n\n";
    EXPECT_EQ(log.Messages(), expected);

    // Code that still works for the DTM no longer has access to the frame.
    dtm.GetNotification().SignalError(u"late");
    EXPECT_FALSE(dtm.GetContainerServices().GetContainer());
    EXPECT_EQ(frame->TakeCalls(), u"");
}

TEST_F(DTMBase, RejectsCallsThatItsStateDoesNotAllow)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Running);
    CTestDtm& dtm = object->GetDtm();

    EXPECT_EQ(dtm._PrepareToRelease(nullptr), E_POINTER);
    EXPECT_EQ(dtm._GetFunctions(nullptr, nullptr), E_POINTER);
    EXPECT_EQ(log.Messages(), "");
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nOperation rejected by the state machine\n"
                              "IDtm::PrepareToRelease [State:Running]\n");
    EXPECT_EQ(dtm._Save(nullptr, 0), E_FAIL);
}

TEST_F(DTMBase, KeepsItsStateIfAHookRejectsTheChange)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    CTestDtm& dtm = object->GetDtm();
    const auto ask = [&](auto method, auto... arguments) {
        const std::int32_t answer = Ask<IDtm>(*object, method, arguments...);
        EXPECT_EQ(dtm.GetStatus().GetState(), DTMState::Configured);
        return answer;
    };

    dtm.onPrepareToRelease = [] { return false; };
    EXPECT_EQ(ask(&IDtm::PrepareToRelease), VARIANT_FALSE);
    dtm.GetStatus().SetBusy(true);
    EXPECT_EQ(ask(&IDtm::PrepareToRelease), VARIANT_FALSE);
    EXPECT_EQ(ask(&IDtm::PrepareToDelete), VARIANT_FALSE);

    const ComPtr<IFdtCommunication> parent = MakeObject<Parent>();
    dtm.onSetCommunication = []() -> bool { throw std::runtime_error("no parent"); };
    EXPECT_EQ(ask(&IDtm::SetCommunication, parent.Get()), VARIANT_FALSE);
    EXPECT_FALSE(dtm.GetInterfaceAccess().GetCommunication());
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nDTM is busy\n\n"
                              "Level: 1, KX20 [0]\nDTM is busy\n\n"
                              "Level: 1, KX20 [0]\nC++ Exception\nno parent\n");
}

TEST_F(DTMBase, RejectsUnknownDeviceTypes)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Enabled);
    const Bstr lamp(u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
                    u"<fdt:VersionInformation name=\"Lamp\"/></fdt:DtmDeviceType>");
    EXPECT_EQ(Ask<IDtm>(*object, &IDtm::InitNew, lamp.Get()), VARIANT_FALSE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::NewEnabled);
    EXPECT_EQ(frame->TakeCalls(), u"OnErrorMessage(T1, Device type not supported)\n");
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nDevice type was not accepted!\n" + ToUtf8(lamp) + "\n");
}

TEST_F(DTMBase, NotifiesFrameAndUserInterfacesOfStateChanges)
{
    constexpr std::u16string_view c_error = u"<fdt:CommunicationError communicationError='abort' tag='P'/>";
    const auto transition = [](std::u16string_view from, std::u16string_view to, std::u16string_view error = {}) {
        return u"<FDT xmlns='x-schema:DTMStateSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
               u"<DtmStateTransition><PreviousState fdt:dtmStateMachine='" +
               Text(from) + u"'/><CurrentState fdt:dtmStateMachine='" + Text(to) + u"'/>" + Text(error) +
               u"</DtmStateTransition></FDT>";
    };
    const struct
    {
        DTMState state;
        Text reason;
        Text newer, older;   // Received by a frame of FDT 1.2.1, and by a frame of FDT 1.2.
        Text userInterfaces; // Received by the user interfaces.
    } cases[] = {
        {DTMState::CommunicationSet, u"", u"", u"", u"CommunicationSet"},
        {DTMState::GoingOnline, u"", transition(u"communicationSet", u"goingOnline"), u"", u"GoingOnline"},
        {DTMState::Online, u"", transition(u"goingOnline", u"online"), u"OnOnlineStateChanged(T1, -1)\n", u"Online"},
        {DTMState::CommunicationSet, BuildCommunicationErrorXML(FdtCommunicationError::Abort, u"P"),
         transition(u"online", u"communicationSet", c_error), u"OnOnlineStateChanged(T1, 0)\n", u"Aborted"},
        {DTMState::Configured, u"", u"", u"", u"Configured"},
    };
    for (const FrameVersion version : {FrameVersion::Fdt12, FrameVersion::Fdt121}) {
        const FrameScope frame(version);
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
        frame->OpenControl(u"T1", u"House.Window", u"u1");
        frame->TakeCalls();
        for (const auto& [state, reason, newer, older, userInterfaces] : cases) {
            object->GetDtm().GetStatus().SetState(state, false, reason);
            if (version == FrameVersion::Fdt121 && !newer.empty()) {
                EXPECT_SAME_XML(frame->WaitForCall(u"OnStateTransition(T1").arguments[1], newer);
                frame->TakeCalls();
            } else {
                EXPECT_EQ(frame->TakeCalls(), version == FrameVersion::Fdt12 ? older : u"");
            }
            frame->WaitForCall(
                NotificationLine(u"u1", DtmNotification::DtmInfo, u"<DTMInfo state='" + userInterfaces + u"' />)"));
            frame->TakeCalls();
        }
    }
    EXPECT_EQ(log.Messages(), "");
}

TEST_F(DTMBase, IsDeletedWhenTheFrameReleasesIt)
{
    const FrameScope frame(FrameVersion::Fdt121);
    for (const DtmStage stage : {DtmStage::New, DtmStage::Created, DtmStage::Enabled, DtmStage::Running,
                                 DtmStage::Configured, DtmStage::CommunicationSet}) {
        const std::weak_ptr<bool> life = AddDtm(frame, stage)->GetDtm().life;
        frame->OpenControl(u"T1", u"House.Window", u"u1");
        EXPECT_FALSE(life.expired());
        frame->DiscardDtm(u"T1");
        EXPECT_TRUE(life.expired()) << static_cast<int>(stage);
    }
}

TEST_F(DTMBase, KeepsTheSchemasUntilTheLastDtmIsDeleted)
{
    const FrameScope frame(FrameVersion::Fdt121);
    ComPtr<TestDtm> other = MakeObject<TestDtm>();
    AddDtm(frame, DtmStage::Configured);
    frame->DiscardDtm(u"T1");
    EXPECT_TRUE(GetXMLLoader().GetSchemaCache());
    other = nullptr;
    EXPECT_FALSE(GetXMLLoader().GetSchemaCache());
}

TEST_F(DTMBase, IsDeletedIfItsThreadEndsDuringTheRelease)
{
    std::weak_ptr<bool> life;
    {
        const FrameScope frame(FrameVersion::Fdt121);
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
        life = object->GetDtm().life;
        EXPECT_EQ(Ask<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    }
    EXPECT_TRUE(life.expired());
}

namespace {

// A DTM with a worker that sends notifications without pause.
class CBusyDtm : public CTestDtm
{
public:
    CBusyDtm()
    {
        onPrepareToRelease = [this] {
            EndWorker();
            return true;
        };
    }

    void StartWorker()
    {
        m_worker = Thread([this] {
            const ApartmentScope apartment;
            while (!m_isEnding) {
                GetNotification().SignalProgress(u"Working", 50, true);
                GetUIManager().NotifyAllControls(DtmNotification::EditActionPage, u"<e/>");
                GetStatus().SetDataSetState(FdtDataSetState::ValidModified);
                GetStatus().SetDataSetState(FdtDataSetState::Default);
            }
        });
    }

    void Terminate() override
    {
        EndWorker();
        CTestDtm::Terminate();
    }

private:
    void EndWorker()
    {
        m_isEnding = true;
        WaitForObjectPumpingMessages(m_worker.GetEndedEvent());
    }

    std::atomic<bool> m_isEnding = false;
    Thread m_worker;
};

class BusyDtm final : public DTMObject<CBusyDtm>
{
public:
    using DTMObject::GetDtm;
};

} // namespace

TEST_F(DTMBase, CanBeReleasedWhileItsThreadsAreWorking)
{
    const FrameScope frame(FrameVersion::Fdt121);
    for (int round = 0; round < 10; ++round) {
        ComPtr<BusyDtm> object = MakeObject<BusyDtm>();
        const std::weak_ptr<bool> life = object->GetDtm().life;
        frame->AddDtm({.systemTag = u"T1", .dtm = object->Identity()});
        frame->AdvanceDtm(u"T1", DtmStage::Configured);
        object->GetDtm().StartWorker();
        object = nullptr;

        for (int i = 0; i < 3; ++i) {
            frame->OpenControl(u"T1", u"House.Window", u"u1");
            MessageLoop::DispatchPendingMessages();
            frame->CloseControl(u"u1");
        }
        frame->OpenControl(u"T1", u"House.Window", u"u2");
        frame->GetEntry(u"T1").dtm.As<IDTMBaseServices>()->CloseRequest(
            Bstr(u"u2").Get()); // Runs on a thread of its own.
        if (round % 2 == 0)
            frame->ShutDownDtm(u"T1");
        else
            frame->DiscardDtm(u"T1");
        EXPECT_TRUE(life.expired());
        frame->TakeCalls();
    }
}
