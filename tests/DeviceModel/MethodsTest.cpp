#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/HARTCommand.h"
#include "DeviceModel/commands/IHARTCommunication.h"
#include "DeviceModel/commands/IIdentificationService.h"
#include "DeviceModel/methods/HARTMethodBase.h"
#include "DeviceModel/methods/MethodExceptions.h"
#include "DeviceModel/methods/Operations.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/Parameters.h"
#include "fdt/DtmNotification.h"
#include "framework/base/BaseException.h"
#include "platform/Clock.h"
#include "platform/Numbers.h"
#include "platform/Thread.h"
#include "tests/DeviceModel/Store.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/SameXml.h"

#include <atomic>
#include <deque>
#include <utility>

using namespace std::chrono_literals;

namespace {

// Responds to each command with the next of the prepared answers, and repeats the last one.
class Device final : public IHARTCommunication, public IIdentificationService
{
public:
    struct Answer
    {
        HARTStatus status{};
        Text data{};
        bool isSilent = false;
    };

    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override
    {
        HARTStatus status;
        ExecuteCommandData(identifier, status);
        return status;
    }
    void SuppressResponseCodeAnalysis(bool) override {}
    Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) override
    {
        commands.push_back(identifier.command);
        std::deque<Answer>& left = answers[identifier.command];
        const Answer answer = left.empty() ? Answer() : left.front();
        if (left.size() > 1) left.pop_front();
        if (answer.isSilent) throw CBaseException(u"Device", u"no answer");
        status = answer.status;
        return answer.data;
    }

    bool IsExpectedDeviceTypeConnected() override { return isExpected; }
    bool IsWrongDeviceTypeConnected() const override { return !isExpected; }

    std::map<std::uint32_t, std::deque<Answer>> answers;
    std::vector<std::uint32_t> commands;
    bool isExpected = true;
};

// A user who reads each page and then does what `react` says. `react` is called on the method's thread, before the
// method waits for the user.
class User final : public IUIManager
{
public:
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override
    {
        heard.emplace_back(progId, code);
        if (code != DtmNotification::MethodPage) return;
        pages.emplace_back(text);
        if (react) react(pages.back());
    }
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override { NotifyControl(u"all", code, text); }
    std::uint32_t FindControl(std::u16string_view) const override { return window; }

    std::function<void(const Text& page)> react;
    std::atomic<std::uint32_t> window = 1;
    std::vector<Text> pages;
    std::vector<std::pair<Text, std::int32_t>> heard;
};

Text LabelOf(const Text& page) { return LoadXml(page).document.SelectOne(u"//ControlData/@label").InnerText(); }

Text Press(std::u16string_view button)
{
    return u"<MethodPage><Response clicked='" + Text(button) + u"'/></MethodPage>";
}

class Method final : public CHARTMethodBase
{
public:
    using Body = std::function<void(Method&)>;

    Method(CHARTMethodEnvironment& environment, std::uint32_t id, Body itsBody, bool usesWorkingCopy = false)
        : CHARTMethodBase(environment, id, u"method" + NumberToText(id), u"title", u"help", usesWorkingCopy),
          body(std::move(itsBody))
    {
    }
    Text Execute(const Text&, IMethod*) override
    {
        body(*this);
        return u"done";
    }

    using CHARTMethodBase::GetLibrary;
    using CHARTMethodBase::GetLocalVariables;
    using CHARTMethodBase::m_masks;
    using CHARTMethodBase::MethodAbort;

    Body body;
};

struct Methods : testing::Test
{
    Methods()
    {
        Fill(offline.memory, nullptr, nullptr);
        Fill(online.memory, nullptr, nullptr);
        stores.AddVirtualMemory(offline.memory, c_offlineStore);
        stores.AddVirtualMemory(online.memory, c_onlineStore);
        stores.SelectVirtualMemory(c_onlineStore);
        user.react = [this](const Text&) { Answer(u"ok"); };
    }

    static void Fill(IVirtualMemory& store, ICommonServices*, IOperations*)
    {
        CParameterFactory factory(store, nullptr);
        factory.CreateNumericParameter(7, u"level", ValueType::EUInt16);
        factory.CreateEnumParameter(8, u"mode", ValueType::EEnum8);
        factory.CreateStringParameter(9, u"text", ValueType::EAscii, 2);
    }

    Method& Add(std::uint32_t id, Method::Body body, bool usesWorkingCopy = false)
    {
        auto created = std::make_unique<Method>(environment, id, std::move(body), usesWorkingCopy);
        Method& added = *created;
        environment.GetMethodStore().AddMethod(id, std::move(created));
        return added;
    }

    // Runs the method. Without a ProgID, the method shows no start page and does not report its end.
    void Run(Method::Body body, std::u16string_view progId = {})
    {
        method.body = std::move(body);
        operations.ExecuteMethod(1, progId);
    }

    void Answer(std::u16string_view button) { operations.SetMethodResponse(Press(button)); }

    Store offline, online{u"OnlineParameters"};
    CParameters stores;
    User user;
    Device device;
    CBaseLibraryInterfaces interfaces{nullptr, &user, {}, nullptr, nullptr, nullptr, nullptr, nullptr};
    CCommandAssembler commands{online.services, stores, nullptr, true};
    std::unique_ptr<CHARTMethodEnvironment> owned =
        std::make_unique<CHARTMethodEnvironment>(device, commands, interfaces, stores, online.services, device, Fill);
    CHARTMethodEnvironment& environment = *owned;
    COperations operations{std::move(owned)};
    Method& method = Add(1, {});
};

} // namespace

TEST_F(Methods, ShowAStartPageAndReportTheirEnd)
{
    int runs = 0;
    method.body = [&](Method&) { ++runs; };
    EXPECT_TRUE(operations.ExecuteMethodByName(u"method1", u"Test.UI"));
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(user.heard, (std::vector<std::pair<Text, std::int32_t>>{{u"Test.UI", DtmNotification::MethodPage},
                                                                      {u"Test.UI", DtmNotification::MethodHasEnded}}));
    EXPECT_SAME_XML(user.pages.front(), uR"(<MethodPage>
        <UILayoutDescription><ApplicationArea><GenericView layoutManager="SingleColumnLayout" viewId="1">
          <FdtCaptionControl controlId="1" label="##title"/>
          <FdtStaticTextControl controlId="2" label="" tag="static_control">
            <OverwriteSize controlWidth="400" controlHeight="100"/></FdtStaticTextControl>
          <FdtButtonControl controlId="3" label="##METHOD_LABEL_OK" tag="ok" groupType="1"/>
          <FdtButtonControl controlId="4" label="##METHOD_LABEL_CANCEL" tag="cancel" groupType="1"/>
        </GenericView></ApplicationArea></UILayoutDescription>
        <ControlData tag="static_control" label="##help&#10;&#10;##METHOD_START_SCREEN_NOTE"/>
        <Response clicked="ok"/></MethodPage>)");

    method.SetHelp({});
    user.react = [this](const Text& page) {
        EXPECT_EQ(LabelOf(page), u"##METHOD_START_NO_HELP_AVAILABLE\n\n##METHOD_START_SCREEN_NOTE");
        Answer(u"cancel");
    };
    EXPECT_TRUE(operations.ExecuteMethod(1, u"Test.UI"));
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(user.heard.size(), 4U);

    operations.ExecuteMethod(1, {}); // Runs the method as an action.
    EXPECT_EQ(runs, 2);
    EXPECT_EQ(user.heard.size(), 4U);
    EXPECT_TRUE(operations.ExecuteMethod(2, {}));
    EXPECT_THROW(operations.ExecuteMethodByName(u"unknown", {}), CBaseException);
}

TEST_F(Methods, RunTheirAbortMethodsAfterAnyEarlyEnd)
{
    int aborts = 0;
    Method& abortMethod = Add(2, [&](Method& its) {
        ++aborts;
        EXPECT_EQ(its.GetCaller(), &method);
        EXPECT_EQ(method.GetRunningSubMethod(), &its);
        its.GetLibrary().Acknowledge(u"sorry");
    });
    const Method::Body ends[] = {
        [](Method&) { throw cancel_exception(); },
        [](Method&) { Method::MethodAbort(); },
        [](Method&) { throw std::runtime_error("failure"); },
        [](Method& its) { its.GetLibrary().ValueAssign(99, 0); },
    };
    for (const Method::Body& end : ends)
        Run(
            [&](Method& its) {
                its.AddAbortMethod(abortMethod);
                end(its);
            },
            u"Test.UI");
    EXPECT_EQ(aborts, 4);
    EXPECT_FALSE(method.HasAbortMethods());
    // An abort method shows no start page and does not report its end.
    EXPECT_EQ(user.heard.size(), 4U * 3);
    EXPECT_EQ(LabelOf(user.pages[1]), u"sorry");

    for (int i = 0; i < 20; ++i)
        EXPECT_TRUE(method.AddAbortMethod(abortMethod));
    EXPECT_FALSE(method.AddAbortMethod(abortMethod));
}

TEST_F(Methods, RunOneAtATime)
{
    const LogFile log;
    EXPECT_FALSE(operations.CancelMethod());
    EXPECT_FALSE(operations.SetMethodResponse(u"answer"));
    Add(2, [](Method&) { FAIL(); });
    Run([&](Method&) {
        EXPECT_TRUE(operations.IsMethodRunning());
        EXPECT_TRUE(operations.ExecuteMethod(2, {}));
        EXPECT_TRUE(operations.ExecuteMethod(2, u"Test.UI"));
    });
    EXPECT_FALSE(operations.IsMethodRunning());
    const std::string written = log.Records();
    for (const char* message :
         {"no method is running", "not running\nanswer", "endless recursion", "Possible Corruption"})
        EXPECT_NE(written.find(message), std::string::npos) << message;
}

TEST_F(Methods, CanBeReservedAndThenCancelled)
{
    const auto run = [&] {
        bool hasRun = false;
        Run([&](Method&) { hasRun = true; }, u"Test.UI");
        return hasRun;
    };
    for (const bool isDuringAction : {false, true}) {
        EXPECT_TRUE(operations.ReserveMethod());
        EXPECT_TRUE(operations.IsMethodRunning());
        EXPECT_FALSE(operations.ReserveMethod());
        bool isCancelled = false;
        // An action that runs before the reserved method.
        Run([&](Method&) { isCancelled = isDuringAction && operations.CancelMethod(); });
        EXPECT_TRUE(isCancelled || operations.CancelMethod());
        EXPECT_FALSE(run());
        EXPECT_EQ(std::exchange(user.heard, {}),
                  (std::vector<std::pair<Text, std::int32_t>>{{u"Test.UI", DtmNotification::MethodHasEnded}}));
    }

    EXPECT_TRUE(operations.ReserveMethod());
    operations.CancelMethod();
    operations.ReleaseMethod();
    EXPECT_TRUE(run());
}

// Pages

// The frame may close a window before the window has received its page, and open another one.
TEST_F(Methods, ShowTheirPageAgainInANewWindow)
{
    user.react = [this](const Text&) {
        if (user.window.exchange(2) == 2) Answer(u"ok");
    };
    Run([](Method&) {}, u"Test.UI");
    ASSERT_EQ(user.pages.size(), 2U);
    EXPECT_EQ(user.pages[0], user.pages[1]);
}

TEST_F(Methods, RejectInvalidEntriesForAVariable)
{
    std::vector<Text> values{u"40000", u"abc", u"3"};
    user.react = [&](const Text& page) {
        const XmlDocument answer = LoadXml(page).document;
        answer.SelectOne(u"//Value").SetAttribute(u"value", values.front());
        values.erase(values.begin());
        operations.SetMethodResponse(answer.ToXml());
    };
    Run([](Method& its) {
        CNumericParameter& count =
            *CParameterFactory(its.GetLocalVariables(), nullptr).CreateNumericParameter(5, u"count", ValueType::EInt16);
        const auto ask = [&] { return its.GetLibrary().GetLocalVarValue(u"How many?", {}, u"count"); };
        EXPECT_FALSE(ask());
        EXPECT_FALSE(ask());
        EXPECT_EQ(count.GetEngineeringValue(), u"0");
        EXPECT_TRUE(ask());
        EXPECT_EQ(count.GetEngineeringValue(), u"3");
    });
    const XmlDocument page = LoadXml(user.pages.front()).document;
    EXPECT_SAME_XML(page.SelectOne(u"//GenericView").ToXml(),
                    uR"(<GenericView layoutManager="SingleColumnLayout" viewId="1">
          <FdtCaptionControl controlId="1" label="##title"/>
          <FdtStaticTextControl controlId="2" label="How many?" tag="static_control"/>
          <FdtNumericControl controlId="3" label="count" tag="5"/>
          <FdtButtonControl controlId="4" label="##METHOD_LABEL_OK" tag="ok" groupType="1"/>
          <FdtButtonControl controlId="5" label="##METHOD_LABEL_CANCEL" tag="cancel" groupType="1"/></GenericView>)");
    EXPECT_SAME_XML(page.SelectOne(u"//Response").ToXml(),
                    u"<Response clicked='ok'><Value tag='5' value='0'/></Response>");
    const XmlNode data = page.SelectOne(u"/MethodPage/ControlData");
    const std::pair<const char16_t*, const char16_t*> expected[] = {{u"tag", u"5"},     {u"label", u""},
                                                                    {u"value", u"0"},   {u"min", u"-32768"},
                                                                    {u"max", u"32767"}, {u"modified", u"0"}};
    for (const auto& [name, value] : expected)
        EXPECT_EQ(data.AttributeValue(name), value) << ToUtf8(name);
}

TEST_F(Methods, ShowTheMeaningOfAResponseCode)
{
    auto command = std::make_unique<CHARTCommand>(41);
    command->AddResponseCode({32, ResponseCodeType{3}, u"busy"});
    commands.RegisterCommand(std::move(command), 41);
    Run([](Method& its) {
        for (const std::uint32_t code : {32, 33})
            its.GetLibrary().DisplayResponseStatus(41, code);
    });
    EXPECT_EQ(LabelOf(user.pages[0]), u"##DISPLAY_RESPONSE_STATUS: ##busy");
    EXPECT_EQ(LabelOf(user.pages[1]), u"##DISPLAY_RESPONSE_STATUS: 33");
    EXPECT_EQ(user.pages[0].find(u"cancel"), Text::npos);
}

TEST_F(Methods, InsertValuesIntoTheirMessages)
{
    online.memory.GetPrimitiveParameter(7).GetValueWrapper().SetUInt16(12);
    struct
    {
        const char16_t* message;
        const char16_t* expanded; // Null if the message is invalid.
    } const cases[] = {
        {u"Level: %{0} mm", u"Level: 12 mm"},
        {u"%d{count}%{count}", u"55"},
        {u"a%b%{count}", u"a%b5"},
        {u"100% sure", u"100% sure"},
        {u"100% sure {x", u"100% sure {x"},
        {u"100% sure {x}", nullptr},
        {u"%{1}", nullptr}, // There is only one argument.
        {u"%{99999999999}", nullptr},
        {u"", u""},
    };
    Run([&](Method& its) {
        CParameterFactory(its.GetLocalVariables(), nullptr)
            .CreateNumericParameter(0, u"count", ValueType::EUInt8)
            ->GetValueWrapper()
            .SetUInt8(5);
        const std::uint32_t arguments[] = {7};
        for (const auto& [message, expanded] : cases) {
            const MessageVariables variables{stores, its.GetLocalVariables(), arguments};
            if (expanded)
                EXPECT_EQ(ExpandMessage(message, variables), expanded);
            else
                EXPECT_THROW(ExpandMessage(message, variables), invalid_message_exception) << ToUtf8(message);
        }
    });
}

TEST_F(Methods, ShowTheRemainingSecondsOfADelay)
{
    const TestClock clock;
    user.react = nullptr;
    Run([](Method& its) {
        its.GetLibrary().Delay(0, u"");
        its.GetLibrary().Delay(3, u"Wait");
    });
    EXPECT_EQ(clock.GetSleptTime(), 3s);
    ASSERT_EQ(user.pages.size(), 4U);
    EXPECT_EQ(LabelOf(user.pages[0]), u"Delay for 0 s");
    EXPECT_EQ(LabelOf(user.pages[2]), u"Wait\nDelay for 2 s");
    EXPECT_EQ(LabelOf(user.pages[3]), u"Wait\nDelay for 1 s");
    EXPECT_SAME_XML(user.pages[1], uR"(<MethodPage>
        <UILayoutDescription><ApplicationArea><GenericView layoutManager="SingleColumnLayout" viewId="1">
          <FdtCaptionControl controlId="1" label="##title"/>
          <FdtStaticTextControl controlId="2" label="" tag="static_control">
            <OverwriteSize controlWidth="400" controlHeight="40"/></FdtStaticTextControl>
          <FdtButtonControl controlId="5" label="##METHOD_LABEL_CANCEL" tag="cancel" groupType="1"/>
        </GenericView></ApplicationArea></UILayoutDescription>
        <ControlData tag="static_control" label="Wait&#10;Delay for 3 s"/>
        <Response clicked="cancel"><Value/></Response></MethodPage>)");
}

// Aborts

TEST_F(Methods, EndImmediatelyWhenAnotherThreadAbortsOrCancelsThem)
{
    for (const bool isAbort : {true, false}) {
        Event isShown(Event::Reset::Automatic);
        user.react = [&](const Text&) { isShown.Set(); };
        Thread worker([&] {
            for (const bool isDelay : {true, false})
                Run([=](Method& its) {
                    isDelay ? its.GetLibrary().Delay(600, u"") : its.GetLibrary().Acknowledge(u"");
                    ADD_FAILURE() << isDelay;
                });
        });
        for (int page = 0; page < 2; ++page) {
            isShown.Wait();
            isAbort ? static_cast<void>(operations.CancelMethod()) : Answer(u"cancel");
        }
        worker.Join();
    }
}

TEST_F(Methods, ApplyACancelRequestToTheNextPageOfTheSameRun)
{
    const TestClock clock;
    for (const bool isAbort : {true, false}) {
        bool isNextPageAnswered = false;
        // The page of a delay is still open when the method continues, so the user can cancel between two pages.
        Run([&](Method& its) {
            isAbort ? static_cast<void>(operations.CancelMethod()) : Answer(u"cancel");
            its.GetLibrary().Acknowledge(u"");
            isNextPageAnswered = true;
        });
        EXPECT_FALSE(isNextPageAnswered);

        Run([&](Method&) { operations.CancelMethod(); }); // No page follows in this run.
        Run([&](Method& its) {
            its.GetLibrary().Delay(1, u"");
            isNextPageAnswered = true;
        });
        EXPECT_TRUE(isNextPageAnswered);
    }
}

TEST_F(Methods, ForwardAbortsAndAnswersToTheirAbortMethod)
{
    int ended = 0;
    Method& first = Add(2, [&](Method& its) {
        its.GetLibrary().Acknowledge(u"first");
        ADD_FAILURE();
    });
    Method& second = Add(3, [&](Method& its) {
        its.GetLibrary().Acknowledge(u"second");
        ++ended;
    });
    user.react = [&](const Text& page) {
        LabelOf(page) == u"first" ? static_cast<void>(operations.CancelMethod()) : Answer(u"ok");
    };
    Run([&](Method& its) {
        its.AddAbortMethod(first);
        its.AddAbortMethod(second);
        its.MethodAbort();
    });
    EXPECT_EQ(ended, 1);
}

// Values

TEST_F(Methods, TruncateNumbersToTheWidthOfTheParameter)
{
    struct
    {
        ValueType type;
        double value;
        const char16_t* expected;
    } const cases[] = {
        {ValueType::EUInt8, 300.7, u"44"},    {ValueType::EUInt16, -14592, u"50944"},
        {ValueType::EUInt24, 16777217, u"1"}, {ValueType::EUInt32, 4294967295., u"4294967295"},
        {ValueType::EInt16, -1.9, u"-1"},     {ValueType::EInt8, 200, u"-56"},
        {ValueType::EFloat, 0.5, u"0.50"},    {ValueType::EDouble, -0.25, u"-0.25"},
    };
    Run([&](Method& its) {
        std::uint32_t id = 100;
        for (const auto& [type, value, expected] : cases) {
            online.factory.CreateNumericParameter(++id, u"", type);
            EXPECT_TRUE(its.GetLibrary().ValueAssign(id, value));
            EXPECT_EQ(online.memory.GetParameter(id)->GetEngineeringValue(), expected);
        }
        EXPECT_TRUE(its.GetLibrary().ValueAssignInteger(8, 1));
        EXPECT_FALSE(its.GetLibrary().ValueAssign(9, 1));
    });
    EXPECT_EQ(online.memory.GetPrimitiveParameter(8).GetTransmitData().front(), 1);
}

TEST_F(Methods, CanUseAWorkingCopyOfTheParameters)
{
    online.memory.GetPrimitiveParameter(7).GetValueWrapper().SetUInt16(300);
    Method& copying = Add(2, {}, true);
    copying.body = [&](Method& its) { EXPECT_TRUE(its.GetLibrary().ValueAssign(7, 301)); };
    operations.ExecuteMethod(2, {});
    EXPECT_EQ(online.memory.GetParameter(7)->GetEngineeringValue(), u"300");
}

TEST_F(Methods, FindTheFirstVariableWithAName)
{
    const LogFile log;
    Run([](Method& its) {
        CParameterFactory factory(its.GetLocalVariables(), nullptr);
        const CNumericParameter* const first = factory.CreateNumericParameter(1, u"count", ValueType::EUInt8);
        // The second variable with this name is also valid, but cannot be found by its name.
        factory.CreateNumericParameter(2, u"count", ValueType::EUInt16)->SetToDefaultValue();
        const ILocalVariableAccess& variables = its.GetLocalVariables();
        EXPECT_EQ(variables.GetLocalVariable(u"count"), first);
        EXPECT_EQ(variables.GetPrimitiveLocalVariable(u"count"), first);
        EXPECT_EQ(variables.GetNumericLocalVariable(u"count"), first);
        EXPECT_EQ(variables.GetLocalVariable(u"other"), nullptr);
    });
    EXPECT_NE(log.Records().find("Local variable other does not exist"), std::string::npos);
}

// Commands

TEST_F(Methods, RetryOrAbortAccordingToTheirMasks)
{
    const TestClock clock;
    using Masks = CHARTBuiltInMasks;
    constexpr std::uint32_t command = 42, more = 48;
    const Device::Answer ok{}, hasMore{{.deviceStatus = 0x10}}, warning{{.responseCode = 2}},
        busy{{.responseCode = 32}}, malfunction{{.deviceStatus = 0x80}}, refused{{.responseCode = 16}},
        silence{.isSilent = true}, lineError{{.isCommandResponse = false, .responseCode = 0x88}};
    struct Case
    {
        const char* name;
        std::deque<Device::Answer> answers;
        std::deque<Device::Answer> moreAnswers;
        std::vector<std::pair<Masks::Mask, std::uint8_t>> masks;
        std::vector<std::uint32_t> sent;
        std::optional<AbortReason> reason;
    } const cases[] = {
        {"success", {ok}, {}, {}, {command}, {}},
        {"busy", {busy}, {}, {}, {command}, {}},
        {"refused", {refused}, {}, {}, {command}, AbortReason::AbortMaskMatched},
        {"malfunction", {malfunction}, {}, {}, {command}, AbortReason::AbortMaskMatched},
        {"abort before retry", {lineError}, {}, {}, {command}, AbortReason::AbortMaskMatched},
        {"line error", {lineError, ok}, {}, {{Masks::AbortOnCommunicationError, 0}}, {command, command}, {}},
        {"silence", {silence}, {}, {}, {command}, AbortReason::CommandFailed},
        {"retry",
         {warning},
         {},
         {{Masks::RetryOnResponseCode, 0xFF}},
         {command, command, command, command},
         AbortReason::TooManyRetries},
        {"one retry for two masks",
         {{{.deviceStatus = 1, .responseCode = 2}}, ok},
         {},
         {{Masks::RetryOnResponseCode, 0xFF}, {Masks::RetryOnDeviceStatus, 0xFF}},
         {command, command},
         {}},
        {"more status", {hasMore}, {ok}, {}, {command, more}, {}},
        {"malfunction in it", {hasMore}, {malfunction}, {}, {command, more}, AbortReason::AbortMaskMatched},
        {"retry after it",
         {hasMore},
         {{{.deviceStatus = 1}}, ok},
         {{Masks::RetryOnAdditionalStatus, 1}},
         {command, more, command, more},
         {}},
    };
    for (const Case& each : cases) {
        device.answers = {{command, each.answers}, {more, each.moreAnswers}};
        device.commands.clear();
        std::optional<AbortReason> reason;
        Run([&](Method& its) {
            for (const auto& [mask, bits] : each.masks)
                its.m_masks.SetMask(mask, bits);
            try {
                its.GetLibrary().Send({command});
            } catch (const CBuiltInAbortException& error) {
                reason = error.GetCode();
            }
        });
        EXPECT_EQ(device.commands, each.sent) << each.name;
        EXPECT_EQ(reason, each.reason) << each.name;
    }
}

TEST_F(Methods, ReadTheAdditionalStatusOnlyFromTheExpectedDevice)
{
    Text thirtyBytes;
    for (int i = 0; i < 30; ++i)
        thirtyBytes += u"AB";
    device.answers[48] = {{{.deviceStatus = 1}, thirtyBytes}, {}, {.isSilent = true}};
    Run([&](Method& its) {
        const AdditionalStatus full = its.GetLibrary().GetMoreStatus();
        EXPECT_EQ(full.status.deviceStatus, 1);
        EXPECT_EQ(full.length, 25U);
        EXPECT_EQ(full.data[24], 0xAB);
        const AdditionalStatus empty = its.GetLibrary().GetMoreStatus();
        EXPECT_EQ(empty.length, 0U);
        EXPECT_EQ(empty.data[0], 0);

        const auto fail = [&] {
            try {
                its.GetLibrary().GetMoreStatus();
                throw std::logic_error("no failure");
            } catch (const CBuiltInAbortException& error) {
                return error;
            }
        };
        EXPECT_TRUE(fail().HasNoResponse());
        device.isExpected = false;
        EXPECT_EQ(fail().GetCode(), AbortReason::WrongDevice);
        EXPECT_FALSE(fail().HasNoResponse());
    });
    EXPECT_EQ(device.commands, (std::vector<std::uint32_t>{48, 48, 48}));
}
