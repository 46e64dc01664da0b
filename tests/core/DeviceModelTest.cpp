/*
 * Checks how a device model turns reads and writes of numbered parameters into commands for a
 * simulated multiplexer, and what it then stores, reports and logs. A test prepares responses in
 * `plant`, starts the work on the worker thread, and compares the sent commands, parameter values,
 * notifications and errors with the expected ones. Sent commands and frame calls accumulate until
 * they are taken, so a test must take or discard earlier ones before the step that it checks. The
 * last test needs no device model of its own: it restarts an installed DTM and counts log entries.
 */
#include "DtmSpecific/ZorvikMuxDeviceModel.h"

#include "DeviceModel/commands/HARTIdentificationService.h"
#include "DeviceModel/commands/IHARTCommunication.h"
#include "DeviceModel/commands/ParameterRequest.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "core/MuxKX20Communication.h"
#include "fdt/DtmNotification.h"
#include "fdt/UserInterfaces.h"
#include "framework/frame/UIManager.h"
#include "platform/Numbers.h"
#include "tests/core/ConnectedDtm.h"
#include "tests/core/InstalledDtm.h"

#include <algorithm>

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

// Tests a device model that is connected to a simulated multiplexer. An open online control receives the model's
// notifications.
class DeviceModel : public ConnectedDtm
{
protected:
    // The final TakeNotifications() discards what opening the control and connecting have
    // produced, so that each test starts with an empty list. The names T1 and u1 identify the DTM
    // and its window in the recorded frame calls, and the helpers below search for them.
    DeviceModel()
    {
        model.InitializeWithDTM(dtm->GetDtm(), hartAccess, {}, c_offlineControlProgId, c_onlineControlProgId);
        control = frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
        RunOnWorker([&] { hartAccess.Connect(u"KX20 [0]", 0, u""); });
        TakeNotifications();
    }

    void Read(std::uint32_t parameter)
    {
        RunOnWorker([=, this] { model.GetCommunicationService().ReadParameter(parameter); });
    }
    // The argument `true` makes the service read the related parameters after the write.
    // ReadsRelatedParametersOnceAfterAWrite compares this with `false`.
    void Write(std::uint32_t parameter)
    {
        RunOnWorker([=, this] { model.GetCommunicationService().WriteParameter(parameter, true); });
    }
    // Runs `work` on the worker thread by itself, so callers pass direct service calls and not
    // Read() or Write(), which would start worker jobs of their own. The exception is caught
    // inside the job, on the thread that throws it. Only CBaseException is accepted here.
    void ExpectFailure(const std::function<void()>& work, BaseErrorCode code)
    {
        RunOnWorker([&] {
            try {
                work();
                ADD_FAILURE() << "Nothing was thrown";
            } catch (const CBaseException& error) {
                EXPECT_EQ(error.GetErrorCode(), code) << ToUtf8(error.Format(u"%m %d %s"));
            }
        });
    }

    // Returns the errors that the frame has shown since the last call, each followed by a space.
    std::string TakeErrors()
    {
        PumpMessagesExceptInput(); // The worker thread posts its errors to this thread.
        std::string errors;
        // This takes all recorded calls, including notifications. A test that needs both must
        // therefore call TakeNotifications() and TakeErrors() after separate steps, because each
        // discards what the other looks for.
        const std::string calls = ToUtf8(frame->TakeCalls());
        const std::string call = "OnErrorMessage(T1, ";
        // Cuts out the text between the prefix and the closing parenthesis at the end of the line.
        // For example, "OnErrorMessage(T1, ##ERROR_WRITING_PARAM)\n" adds "##ERROR_WRITING_PARAM
        // ".
        for (std::size_t i = calls.find(call); i != std::string::npos; i = calls.find(call, i + 1))
            errors += calls.substr(i + call.size(), calls.find(")\n", i) - i - call.size()) + " ";
        return errors;
    }

    // Sets the multiplexer's response to a command. `data` is a hexadecimal string.
    void SetMuxResponse(std::uint8_t command, std::u16string_view data, std::uint8_t code = 0,
                        std::uint8_t deviceStatus = 0, int times = Multiplexer::c_always)
    {
        CBinaryBuffer bytes;
        bytes.SetFromHexString(data, false);
        plant.SetResponse(
            Multiplexer::c_self, command,
            Multiplexer::Response{code, deviceStatus, {bytes.GetData(), bytes.GetData() + bytes.GetSize()}}, times);
    }

    // Returns the notifications that the open window has received since the last call.
    Notifications TakeNotifications()
    {
        // Notifications arrive in order, so this end marker arrives last.
        constexpr std::int32_t c_endMarker = -1;
        // The marker passes through the same channel as the model's notifications. Once it has
        // been recorded, everything sent before it has been recorded too, and no fixed waiting
        // time is needed.
        dtm->GetDtm().GetUIManager().NotifyAllControls(c_endMarker, u"");
        frame->WaitForCall(NotificationLinePrefix(u"u1", c_endMarker));
        Notifications notifications = ParseNotifications(u"u1", frame->TakeCalls());
        // The marker is only a means of synchronization, so callers never see it in their expected
        // lists.
        std::erase(notifications, Notifications::value_type(c_endMarker, u""));
        return notifications;
    }

    IVirtualMemory& GetOnlineStore() { return model.GetParameters().GetVirtualMemory(c_onlineStoreId); }
    CPrimitiveParameter& GetParameter(std::uint32_t id) { return GetOnlineStore().GetPrimitiveParameter(id); }
    // Returns the values as text in the order of `ids`, each followed by a space, so expected
    // strings end with a space, too.
    std::string GetValues(std::initializer_list<std::uint32_t> ids)
    {
        std::string values;
        for (const std::uint32_t id : ids)
            values += ToUtf8(GetParameter(id).GetValueWrapper().GetString()) + " ";
        return values;
    }
    // Returns bytes `first` through `last` of the online store as a hexadecimal string.
    std::string GetStoredBytes(std::size_t first, std::size_t last)
    {
        // Each byte takes two hexadecimal digits. Bytes 9 through 27, for example, are the 38
        // digits that start at digit 18.
        return ToUtf8(GetOnlineStore().GetBuffer(false).ToHexString()).substr(2 * first, 2 * (last - first + 1));
    }

    bool IsLogged(std::string_view text) const { return log.RawText().find(text) != std::string::npos; }

    // Must be declared before `model`, whose constructor receives it. Members are constructed in
    // this order and destroyed in reverse, so the multiplexer also outlives the model.
    CMuxKX20Communication multiplexer;
    CZorvikMuxDeviceModel model{multiplexer};
    ComPtr<WindowlessControl> control;
};

} // namespace

TEST_F(DeviceModel, StoresAllValuesOfAResponse)
{
    SetMuxResponse(ReadMuxConfiguration, u"20200000010F01F4000A000B010203010302");
    Read(19);
    EXPECT_EQ(TakeSentCommands(plant), SentCommandList{{ReadMuxConfiguration}});
    // The response holds 16-bit values with the high byte first: 01F4 is 500, 000A is 10 and 000B
    // is 11. Parameter 17 is left out of the list because another command, ReadMuxMode, reads it.
    EXPECT_EQ(GetValues({5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 18, 19, 20}),
              "32 32 0 0 1 15 500 10 11 1 2 3 1 3 2 ");
    // The store keeps 16-bit values with the low byte first, so 01F4 becomes F401. It also has a
    // 00 at byte 24, between the values 03 and 01, that does not come from the response.
    EXPECT_EQ(GetStoredBytes(9, 27), "20200000010FF4010A000B0001020300010302");
}

TEST_F(DeviceModel, RepeatsACommandWhenTheDeviceIsBusy)
{
    plant.SetIdentity(
        {.manufacturer = 0x40, .type = 0xEF, .id = {1, 2, 3}, .softwareRevision = 7, .hardwareAndSignaling = 0x5A});
    // This response is used once, and then the next one applies. Code 32 means "busy", so the
    // model must wait and send the command again.
    SetMuxResponse(ReadIdentity, u"", 32, 0x40, 1);
    SetMuxResponse(ReadIdentity, u"FE40EF050501075A00010203");
    Read(78);
    EXPECT_EQ(TakeSentCommands(plant), (SentCommandList{{ReadIdentity}, {ReadIdentity}}));
    // One pause of 200 ms between the two attempts. The clock is simulated, so the test itself
    // does not wait that long.
    EXPECT_EQ(clock.GetSleptTime(), 200ms);
    // The first byte, FE, belongs to no parameter in this list. The byte 5A is split into two
    // values: its upper five bits give 11 and its lower three bits give 2. The last three bytes
    // form one number, 0x010203, which is 66051.
    EXPECT_EQ(GetValues({78, 79, 80, 81, 82, 83, 84, 85, 86, 87}), "64 239 5 5 1 7 11 2 0 66051 ");
    // The two parts of 5A occupy a byte each, 0B and 02, and the three-byte number is stored with
    // its low byte first, as 030201.
    EXPECT_EQ(GetStoredBytes(5602, 5613), "40EF050501070B0200030201");

    // The communication state changes once before the first attempt and once after the second, so
    // a retry must not switch it off in between. Only the final response code, 0, is reported, not
    // the 32 of the busy response.
    Notifications expected{{DtmNotification::DtmInfoChanged, u"<DTMInfo isCommunicating='1' />"}};
    // The device status (parameter 0) arrives twice: in the "busy" response and in the response to the second attempt.
    for (const std::int32_t id : {0, 0, 78, 79, 80, 81, 82, 83, 84, 85, 86, 87})
        expected.emplace_back(DtmNotification::ValueReceived, NumberToText(id));
    expected.emplace_back(DtmNotification::DtmInfoChanged, u"<DTMInfo isCommunicating='0' />");
    expected.emplace_back(
        DtmNotification::ResponseCodeReceived,
        u"<ResponseCodeInfo commandNumber=\"0\" commandTransaction=\"0\" responseCode=\"0\" responseCodeType=\"0\" "
        u"responseCodeDescription=\"##no_command_specific_errors\" responseCodeHelp=\"\"/>");
    EXPECT_EQ(TakeNotifications(), expected);
    EXPECT_TRUE(IsLogged("HART Command 0, Transaction 0 failed because the device is busy. Retry to communicate."));
    EXPECT_TRUE(IsLogged("HART Command 0, Transaction 0: Retry of communication successful."));
}

TEST_F(DeviceModel, WritesTheValuesThatTheUserHasEntered)
{
    // In the second pass, the device is busy once, so the same write command must be sent twice
    // and still succeed.
    for (const bool isBusyAtFirst : {false, true}) {
        if (isBusyAtFirst) SetMuxResponse(WriteRetryCounts, u"", 32, 0, 1);
        // Cleared in each pass, so that the check below proves that this very write has set it.
        dtm->GetDtm().GetStatus().SetIsModifiedInDevice(false);
        // Keep the new values in a working copy, which Write() must apply.
        GetOnlineStore().GetBufferAdministration().CreateBeforeImage();
        GetParameter(19).GetValueWrapper().SetUInt8(3);
        GetParameter(20).GetValueWrapper().SetUInt8(4);
        Write(19);
        // Only parameter 19 is written by name, but the command carries parameter 20 as well: 3
        // and 4 give "0304". The parentheses create a list of one or two equal entries.
        EXPECT_EQ(TakeSentCommands(plant), SentCommandList(isBusyAtFirst ? 2 : 1, {WriteRetryCounts, "0304"}));
        EXPECT_TRUE(dtm->GetDtm().GetStatus().IsModifiedInDevice());

        // Overwrites the local value, so that the 3 expected below can only come from the device.
        GetParameter(19).GetValueWrapper().SetData(std::vector<std::uint8_t>{0});
        Read(19);
        EXPECT_EQ(GetValues({19, 20}), "3 4 ");
        // Discards the read command, which would otherwise appear among the write commands of the
        // next pass.
        plant.TakeExchanges();
    }
}

TEST_F(DeviceModel, SendsALimitedNumberOfCommandsToAFaultyDevice)
{
    // The device status 0x10 makes the model request the additional status. That response carries
    // 0x10 again, which must not cause another request, or the two would never end.
    plant.SetResponse(Multiplexer::c_self, ReadMuxMode, Multiplexer::Response{0, 0x10, {1}});
    SetMuxResponse(ReadAdditionalStatus, u"000000", 0, 0x10);
    Read(17);
    EXPECT_EQ(TakeSentCommands(plant), (SentCommandList{{ReadMuxMode}, {ReadAdditionalStatus}}));

    SetMuxResponse(ReadCommunicationCounts, u"ABCD");
    Read(37);
    // The response has only two bytes, but the value has 240. The remaining bytes must be zero.
    std::vector<std::uint8_t> counts(240);
    counts[0] = 0xAB;
    counts[1] = 0xCD;
    EXPECT_EQ(GetParameter(37).GetValueWrapper().GetData(), counts);
    plant.TakeExchanges();

    // Here the device stays busy for good. A single read must give up after 12 exchanges and show
    // one error.
    SetMuxResponse(ReadIdentity, u"", 32);
    Read(78);
    EXPECT_EQ(plant.TakeExchanges().size(), 12U);
    EXPECT_EQ(TakeErrors(), "##COMMUNICATION_HART_RETRIES_EXCEEDED ");

    // Also removes the mode response with the value 1. The 0 that is expected at the end therefore
    // shows that the read after the failure has fetched a new value.
    plant.ClearResponses();
    // The device stays silent for one command only, so the next read must work without a new
    // connection.
    plant.SetResponse(Multiplexer::c_self, ReadMuxMode, Multiplexer::c_silence, 1);
    ExpectFailure([&] { model.GetCommunicationService().ReadParameter(17); }, BaseErrorCode::CommunicationError);
    EXPECT_EQ(TakeErrors(), "##COMMUNICATION_SERVICE_ERROR_COMM_SYNC ##COMMUNICATION_SERVICE_ERROR_READING_PARAM ");
    Read(17);
    EXPECT_EQ(GetValues({17}), "0 ");
}

TEST_F(DeviceModel, ReportsErrorResponsesToTheUser)
{
    // Writes a value, and returns true if the DTM shows a message box about the response code.
    const auto isReported = [&](std::uint8_t code) {
        SetMuxResponse(WriteRetryCounts, u"", code, 0, 1);
        // Drops earlier calls, so that a message box from a previous write is not mistaken for one
        // from this write.
        frame->TakeCalls();
        Write(19);
        PumpMessagesExceptInput(); // The DTM shows the message box on this thread.
        const Text calls = frame->TakeCalls();
        return calls.find(u"UserDialog(T1, ") != Text::npos;
    };
    EXPECT_TRUE(isReported(5));
    EXPECT_FALSE(dtm->GetDtm().GetStatus().IsModifiedInDevice());
    // After a rejected write, the model no longer regards the value as available.
    EXPECT_FALSE(GetParameter(19).IsValueAvailable());
    EXPECT_FALSE(isReported(6)); // Command 145 does not define this response code.
    EXPECT_TRUE(IsLogged("No response code defined for Command 145 Transaction 0. Command response was: 6"));

    SetMuxResponse(WriteRetryCounts, u"", 0xC0, 0, 1); // A parity error on the line.
    Write(19);
    // The notification carries the code as decimal text: 0xC0 is 192. More than one may arrive, so
    // the test asks for at least one.
    EXPECT_GE(
        std::ranges::count(TakeNotifications(), Notifications::value_type(DtmNotification::CommunicationError, u"192")),
        1);

    // No error is shown during a shutdown. The same error must be shown later, because the user has not seen it yet.
    model.GetCommunicationService().SetIsShuttingDown(true);
    EXPECT_FALSE(isReported(16));
    model.GetCommunicationService().SetIsShuttingDown(false);
    EXPECT_TRUE(isReported(16));
}

TEST_F(DeviceModel, SkipsParametersThatCannotBeReadOrWritten)
{
    Read(21);  // Ignored, because no command reads the loop number.
    Write(23); // Ignored, because no command writes the list index.
    // Parameter 19 can normally be read and written, as other tests show. Being invisible is
    // enough to make both calls do nothing.
    GetParameter(19).SetVisible(false);
    Read(19);
    Write(19);
    EXPECT_EQ(TakeSentCommands(plant), SentCommandList{});
    EXPECT_EQ(TakeErrors(), "");

    ICommunication& communication = model.GetCommunicationService();
    // Unlike the ignored read of parameter 21 above, writing it throws. An unknown parameter
    // number throws as well, with a different code, and both failures are also shown to the user.
    ExpectFailure([&] { communication.WriteParameter(21, true); }, BaseErrorCode::NoSpecificCode);
    ExpectFailure([&] { communication.ReadParameter(12345); }, BaseErrorCode::StandardException);
    EXPECT_EQ(TakeErrors(), "##ERROR_WRITING_PARAM ##COMMUNICATION_SERVICE_PARAM_NOT_EXIST ");
}

TEST_F(DeviceModel, ReadsRelatedParametersOnceAfterAWrite)
{
    for (const std::uint32_t related : {89, 17, 2, 90}) // One command reads 17. Another command reads 2, 89 and 90.
        GetParameter(19).GetRelatedParameters().push_back(&GetParameter(related));
    Write(19);
    // Four related parameters lead to only two read commands. They are not sent in the order of
    // the list, which begins with 89: the command for 17 comes first.
    EXPECT_EQ(TakeSentCommands(plant),
              (SentCommandList{{WriteRetryCounts, "0000"}, {ReadMuxMode}, {ReadTagDescriptorDate}}));
    RunOnWorker([&] { model.GetCommunicationService().WriteParameter(19, false); });
    EXPECT_EQ(TakeSentCommands(plant), (SentCommandList{{WriteRetryCounts, "0000"}}));
}

// Actions are device methods that run before or after a read or write. If one fails, the DTM skips the remaining steps
// and reports failure.
TEST_F(DeviceModel, RunsTheActionsOfAParameterBeforeAndAfterACommand)
{
    // Records the number of each action and can make one of them fail, either by returning false
    // or by throwing. Action numbers start at 1, so 0 in `failing` or `throwing` selects none.
    struct Operations final : IOperations
    {
        bool ExecuteMethod(std::uint32_t method, std::u16string_view) override
        {
            executedMethods += std::to_string(method) + " ";
            // Not a CBaseException, so the service must convert it: ExpectFailure() below accepts
            // only a CBaseException with NoSpecificCode.
            if (method == throwing) throw std::runtime_error("out of order");
            return method != failing;
        }
        bool ExecuteMethodByName(std::u16string_view, std::u16string_view) override { return false; }
        bool ReserveMethod() override { return false; }
        void ReleaseReservation() override {}
        bool CancelMethod() override { return false; }
        bool SetMethodResponse(const Text&) override { return false; }
        bool CanCancelWithoutAbortMethods() const override { return false; }
        bool IsMethodRunning() const override { return false; }
        IMethod* GetMethod(std::uint32_t) const override { return nullptr; }
        IMethod* GetMethodByName(std::u16string_view) const override { return nullptr; }

        std::string executedMethods;
        std::uint32_t failing = 0;
        std::uint32_t throwing = 0;
    } operations;
    ICommunication& communication = model.GetCommunicationService();
    // The service receives the address of the local object. The loop below therefore resets that
    // object in place instead of creating a new one.
    communication.SetOperations(&operations);
    GetParameter(20).SetPreReadAction(1); // Must run for parameter 19, too: one command reads both parameters.
    GetParameter(19).SetPostReadAction(2);
    GetParameter(20).SetPreWriteAction(3);
    GetParameter(19).SetPostWriteAction(4);

    // Each case reads and then writes parameter 19. Actions 1 and 2 surround the read command, 3
    // and 4 the write command. If 1 fails, the read command and action 2 are skipped, but the
    // write still runs in full, which gives "1 3 4 ". If 2 fails, the read command has already
    // been sent.
    const struct
    {
        std::uint32_t failing;
        std::string_view executedMethods;
        std::vector<std::uint8_t> commands;
    } cases[] = {{0, "1 2 3 4 ", {ReadMuxConfiguration, WriteRetryCounts}},
                 {1, "1 3 4 ", {WriteRetryCounts}},
                 {2, "1 2 3 4 ", {ReadMuxConfiguration, WriteRetryCounts}},
                 {3, "1 2 3 ", {ReadMuxConfiguration}},
                 {4, "1 2 3 4 ", {ReadMuxConfiguration, WriteRetryCounts}}};
    for (const auto& [failing, executedMethods, commands] : cases) {
        // A returned false and an exception must have the same effect. For case 0, both passes run
        // without a failure.
        for (const bool isThrown : {false, true}) {
            operations = {};
            (isThrown ? operations.throwing : operations.failing) = failing;
            const auto attempt = [&](bool fails, const std::function<void()>& work) {
                if (fails)
                    ExpectFailure(work, BaseErrorCode::NoSpecificCode);
                else
                    RunOnWorker(work);
            };
            attempt(failing == 1 || failing == 2, [&] { communication.ReadParameter(19); });
            attempt(failing == 3 || failing == 4, [&] { communication.WriteParameter(19, true); });
            EXPECT_EQ(operations.executedMethods, executedMethods);
            std::vector<std::uint8_t> sent;
            for (const Multiplexer::ExchangeRecord& each : plant.TakeExchanges())
                sent.push_back(each.command);
            EXPECT_EQ(sent, commands);
        }
    }
}

TEST_F(DeviceModel, ExecutesACommandByItsNumber)
{
    ICommunication& communication = model.GetCommunicationService();
    const auto execute = [&](const Text& xml) {
        communication.HandleCommunicationRequest({.kind = ParameterRequest::Kind::ExecuteCommand, .commandXml = xml});
    };
    RunOnWorker([&] { execute(u"<CommandIdentifier commandNumber='41' commandTransaction='0'/>"); });
    EXPECT_EQ(TakeSentCommands(plant), SentCommandList{{SelfTest}});
    // Well-formed XML without the expected CommandIdentifier element must be rejected.
    ExpectFailure([&] { execute(u"<Other/>"); }, BaseErrorCode::InvalidXPath);

    // The cast to a reference throws std::bad_cast if the service does not implement this
    // interface, which fails the test.
    auto& hart = dynamic_cast<IHARTCommunication&>(communication);
    // With ReadParameter(), the first response would trigger a request for the additional status,
    // and the second a retry. Direct execution must do neither and leave the handling to the
    // caller.
    SetMuxResponse(ReadRetryCounts, u"0102", 0, 0x10, 1);
    SetMuxResponse(ReadRetryCounts, u"", 32, 0, 1);
    RunOnWorker([&] {
        HARTStatus status;
        EXPECT_EQ(hart.ExecuteCommandData({.command = ReadRetryCounts}, status), u"0102");
        EXPECT_EQ(hart.ExecuteCommandData({.command = ReadRetryCounts}, status), u"");
        EXPECT_EQ(status.responseCode, 32);
    });
    // The values of the first response are also stored in the parameters, and the busy response
    // does not change them.
    EXPECT_EQ(GetValues({19, 20}), "1 2 ");
    // Each call to ExecuteCommandData() must send its command only once, and must not request the additional status.
    EXPECT_EQ(TakeSentCommands(plant), (SentCommandList{{ReadRetryCounts}, {ReadRetryCounts}}));

    // Discards earlier notifications, so that the wait below cannot be satisfied by the end of a
    // previous communication.
    TakeNotifications();
    plant.SetResponse(Multiplexer::c_self, ReadRetryCounts, Multiplexer::c_silence, 1);
    ExpectFailure(
        [&] {
            HARTStatus status;
            hart.ExecuteCommandData({.command = ReadRetryCounts}, status);
        },
        BaseErrorCode::NoSpecificCode);
    frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::DtmInfoChanged, u"<DTMInfo isCommunicating='0'"));
    EXPECT_EQ(TakeErrors(), "##DEVICE_COMMUNICATION_ERROR ");
}

TEST_F(DeviceModel, IdentifiesAHartDevice)
{
    CHARTIdentificationService identification(hartAccess);
    const auto isExpected = [&] {
        bool answer = false;
        RunOnWorker([&] { answer = identification.IsExpectedDeviceTypeConnected(); });
        return answer;
    };
    SetMuxResponse(ReadIdentity, u"FE40EF050501075A00010203");
    // No expected device has been set yet, so even a complete response does not match.
    EXPECT_FALSE(isExpected());
    identification.SetExpectedDevice({.manufacturer = 0x40, .deviceType = 0xEF, .deviceRevision = 1});
    EXPECT_TRUE(isExpected());

    plant.ClearResponses();
    // Contains the manufacturer 40 and the type EF, but ends before the device revision, so the
    // comparison must fail.
    SetMuxResponse(ReadIdentity, u"FE40EF0505"); // The response is incomplete.
    EXPECT_FALSE(isExpected());
    identification.SetAcceptAnyDevice(true);
    EXPECT_TRUE(isExpected());
    plant.ClearResponses();
    plant.SetResponse(Multiplexer::c_self, ReadIdentity, Multiplexer::c_silence);
    // Accepting any device still requires a response.
    EXPECT_FALSE(isExpected());
}

// Each round starts the DTM under the tag T1, shuts it down, and adds a new one under the same tag
// for the next round. The log keeps earlier entries, so the count must grow by exactly one per
// round: 1, then 2.
TEST_F(InstalledDtm, CreatesOneDeviceModelForEachDtm)
{
    for (int instance = 1; instance <= 2; ++instance) {
        frame->AdvanceDtm(u"T1", DtmStage::Configured);
        frame->ShutDownDtm(u"T1");
        EXPECT_EQ(Count(FromUtf8(ReadLog()), u"Device Model is up and running!"), instance);
        frame->AddDtm({.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = parent});
    }
}
