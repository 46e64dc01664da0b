/*
 * Runs device methods, which are scripted dialogs with the user and the device, against simulated
 * partners. COperations starts a method and passes button presses and cancel requests to it, the
 * method shows pages through the User object, and its commands reach the Device object. The
 * fixture provides one method whose body each test replaces, so the checks inside a body run while
 * the method is active. A page that needs an answer blocks its method until a response or a cancel
 * request arrives, so a test must arrange for one beforehand or act from another thread. The tests
 * cover starting, ending early, pages, assigned values and the evaluation of command responses.
 */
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
#include "tests/DeviceModel/TestParameterStore.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/SameXml.h"

#include <atomic>
#include <deque>
#include <utility>

using namespace std::chrono_literals;

namespace {

// Simulates a device with prepared responses.
class Device final : public IHARTCommunication, public IIdentificationService
{
public:
    // The default values describe a successful answer without data.
    struct Response
    {
        HARTStatus status{};
        Text data{};
        bool isSilent = false;
    };

    // Goes through the other overload, so that both kinds of call are recorded and use the same
    // queue. The data is dropped.
    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override
    {
        HARTStatus status;
        ExecuteCommandData(identifier, status);
        return status;
    }
    void SuppressResponseCodeAnalysis(bool) override {}
    Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) override
    {
        // Recorded before the response is chosen, so a command that gets no answer is counted too.
        commands.push_back(identifier.command);
        std::deque<Response>& remaining = responses[identifier.command];
        // This must be a copy, because pop_front() below destroys the first element of the queue.
        const Response response = remaining.empty() ? Response() : remaining.front();
        // The last response stays in the queue. For example, {warning, ok} answers the first
        // request with the warning and later ones with ok.
        if (remaining.size() > 1) remaining.pop_front();
        if (response.isSilent) throw CBaseException(u"Device", u"no answer");
        status = response.status;
        return response.data;
    }

    bool IsExpectedDeviceTypeConnected() override { return isExpectedDeviceType; }
    bool IsWrongDeviceTypeConnected() const override { return !isExpectedDeviceType; }

    // The device's responses to each command, in order. The last response is used for all further requests. Commands
    // without a response succeed and return no data.
    std::map<std::uint32_t, std::deque<Response>> responses;
    std::vector<std::uint32_t> commands;
    bool isExpectedDeviceType = true;
};

// Simulates a user who responds to the pages of device methods.
class User final : public IUIManager
{
public:
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override
    {
        // Recorded for every code, so tests can check the order of pages and end notifications.
        // Only the texts of pages are stored separately.
        notifications.emplace_back(progId, code);
        if (code != DtmNotification::MethodPage) return;
        pages.emplace_back(text);
        // The page is stored first, so that the callback can already find it in `pages`. The
        // callback may respond immediately, as the fixture's default callback does.
        if (onPage) onPage(pages.back());
    }
    // The recorded ProgID "all" distinguishes these calls from those to a single control.
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override { NotifyControl(u"all", code, text); }
    std::uint32_t FindControl(std::u16string_view) const override { return windowId; }

    // Called when a device method shows a page, before it waits for the user's response. Runs on the method's thread.
    std::function<void(const Text& page)> onPage;
    // A test changes this id to simulate that the window was closed and opened again.
    std::atomic<std::uint32_t> windowId = 1;
    std::vector<Text> pages;
    std::vector<std::pair<Text, std::int32_t>> notifications;
};

Text MessageOf(const Text& page) { return LoadXml(page).document.SelectOne(u"//ControlData/@label").InnerText(); }

Text CreateResponse(std::u16string_view button)
{
    return u"<MethodPage><Response clicked='" + Text(button) + u"'/></MethodPage>";
}

// The behaviour is a function that can be replaced at any time between two runs. The name is
// derived from the id: the method with id 1 is called "method1".
class Method final : public CHARTMethodBase
{
public:
    using Body = std::function<void(Method&)>;

    Method(CHARTMethodEnvironment& environment, std::uint32_t id, Body initialBody, bool usesWorkingCopy = false)
        : CHARTMethodBase(environment, id, u"method" + NumberToText(id), u"title", u"help", usesWorkingCopy),
          body(std::move(initialBody))
    {
    }
    Text Execute(const Text&, IMethod*) override
    {
        // The body must have been set by now, because calling an empty std::function throws. The
        // methods created with {} get their body before they run.
        body(*this);
        return u"done";
    }

    using CHARTMethodBase::GetBuiltInFunctions;
    using CHARTMethodBase::GetLocalVariables;
    using CHARTMethodBase::m_masks;
    using CHARTMethodBase::MethodAbort;

    Body body;
};

// Connects the simulated user and device to the real classes for operations, commands and
// parameters. Methods with further ids can be added to the same environment as the prepared method
// 1.
struct DeviceMethods : testing::Test
{
    DeviceMethods()
    {
        CreateParameters(offline.memory, nullptr, nullptr);
        CreateParameters(online.memory, nullptr, nullptr);
        stores.AddVirtualMemory(offline.memory, c_offlineStoreId);
        stores.AddVirtualMemory(online.memory, c_onlineStoreId);
        // The online store is the selected one, so assignments by a method are checked there.
        stores.SelectVirtualMemory(c_onlineStoreId);
        // By default the user confirms every page at once, so that a method does not wait forever.
        user.onPage = [this](const Text&) { PressButton(u"ok"); };
    }

    // The environment receives this function as well, which is why it has parameters that it does
    // not use. Both stores and the environment thus share one definition of the parameters.
    static void CreateParameters(IVirtualMemory& store, ICommonServices*, IOperations*)
    {
        CParameterFactory factory(store, nullptr);
        factory.CreateNumericParameter(7, u"level", ValueType::EUInt16);
        factory.CreateEnumParameter(8, u"mode", ValueType::EEnum8);
        factory.CreateStringParameter(9, u"text", ValueType::EAscii, 2);
    }

    Method& AddMethod(std::uint32_t id, Method::Body body, bool usesWorkingCopy = false)
    {
        auto created = std::make_unique<Method>(environment, id, std::move(body), usesWorkingCopy);
        // The reference is taken before the pointer is moved into the store. Moving a unique_ptr
        // does not move the object, so the reference remains valid.
        Method& added = *created;
        environment.GetMethodStore().AddMethod(id, std::move(created));
        return added;
    }

    // Runs `body` as a device method. Without a `progId`, there is no start page and no notification at the end.
    void Run(Method::Body body, std::u16string_view progId = {})
    {
        method.body = std::move(body);
        // The call returns after the method has ended, so a body may refer to local variables of
        // the test.
        operations.ExecuteMethod(1, progId);
    }

    void PressButton(std::u16string_view button) { operations.SetMethodResponse(CreateResponse(button)); }

    TestParameterStore offline, online{u"OnlineParameters"};
    CParameters stores;
    User user;
    Device device;
    CBaseLibraryInterfaces interfaces{nullptr, &user, {}, nullptr, nullptr, nullptr, nullptr, nullptr};
    CCommandAssembler commands{online.services, stores, nullptr, true};
    // `device` is passed twice, once for the communication and once for the identification
    // service.
    std::unique_ptr<CHARTMethodEnvironment> ownedEnvironment = std::make_unique<CHARTMethodEnvironment>(
        device, commands, interfaces, stores, online.services, device, CreateParameters);
    // This reference must be taken before the next member moves the pointer away. It remains
    // usable as long as `operations` keeps the environment.
    CHARTMethodEnvironment& environment = *ownedEnvironment;
    COperations operations{std::move(ownedEnvironment)};
    Method& method = AddMethod(1, {});
};

} // namespace

TEST_F(DeviceMethods, ShowAStartPageAndNotifyTheUserInterfaceWhenDone)
{
    int runs = 0;
    method.body = [&](Method&) { ++runs; };
    EXPECT_TRUE(operations.ExecuteMethodByName(u"method1", u"Test.UI"));
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(user.notifications,
              (std::vector<std::pair<Text, std::int32_t>>{{u"Test.UI", DtmNotification::MethodPage},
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

    // Without a help text the start page shows a substitute, followed by the usual note.
    method.SetHelp({});
    user.onPage = [this](const Text& page) {
        EXPECT_EQ(MessageOf(page), u"##METHOD_START_NO_HELP_AVAILABLE\n\n##METHOD_START_SCREEN_NOTE");
        PressButton(u"cancel");
    };
    // Cancelling on the start page still counts as a successful call, although the body does not
    // run. The page and the end notification raise the count from 2 to 4.
    EXPECT_TRUE(operations.ExecuteMethod(1, u"Test.UI"));
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(user.notifications.size(), 4U);

    operations.ExecuteMethod(1, {}); // Without a ProgID, the method shows no start page and sends no notification.
    EXPECT_EQ(runs, 2);
    EXPECT_EQ(user.notifications.size(), 4U);
    // No method has id 2. An unknown id still returns true, while an unknown name throws.
    EXPECT_TRUE(operations.ExecuteMethod(2, {}));
    EXPECT_THROW(operations.ExecuteMethodByName(u"unknown", {}), CBaseException);
}

TEST_F(DeviceMethods, RunTheirAbortMethodsIfTheyEndEarly)
{
    int aborts = 0;
    // While an abort method runs, it knows the method that ended early as its caller, and that
    // method knows it as its running submethod.
    Method& abortMethod = AddMethod(2, [&](Method& self) {
        ++aborts;
        EXPECT_EQ(self.GetCaller(), &method);
        EXPECT_EQ(method.GetRunningSubMethod(), &self);
        self.GetBuiltInFunctions().Acknowledge(u"sorry");
    });
    // Four ways to end early: a cancel exception, an explicit abort, an ordinary exception, and an
    // assignment to parameter 99, which does not exist. None of the exceptions may leave
    // ExecuteMethod().
    const Method::Body ends[] = {
        [](Method&) { throw cancel_exception(); },
        [](Method&) { Method::MethodAbort(); },
        [](Method&) { throw std::runtime_error("failure"); },
        [](Method& self) { self.GetBuiltInFunctions().ValueAssign(99, 0); },
    };
    for (const Method::Body& end : ends)
        Run(
            [&](Method& self) {
                self.AddAbortMethod(abortMethod);
                end(self);
            },
            u"Test.UI");
    // The list of abort methods is emptied after each run. If the entries were kept, the four runs
    // would call the abort method 1 + 2 + 3 + 4 = 10 times.
    EXPECT_EQ(aborts, 4);
    EXPECT_FALSE(method.HasAbortMethods());
    // Each run sends three notifications: the start page, the abort method's page, and MethodHasEnded.
    EXPECT_EQ(user.notifications.size(), 4U * 3);
    // Page 0 is the start page of the first run, so page 1 belongs to the abort method.
    EXPECT_EQ(MessageOf(user.pages[1]), u"sorry");

    // The limit is 20 entries. The same method may be added repeatedly, and each entry counts.
    for (int i = 0; i < 20; ++i)
        EXPECT_TRUE(method.AddAbortMethod(abortMethod));
    EXPECT_FALSE(method.AddAbortMethod(abortMethod));
}

TEST_F(DeviceMethods, RunOneAtATime)
{
    const LogFile log;
    // Without a running method, neither a cancel request nor a response is accepted.
    EXPECT_FALSE(operations.CancelMethod());
    EXPECT_FALSE(operations.SetMethodResponse(u"answer"));
    AddMethod(2, [](Method&) { FAIL(); });
    Run([&](Method&) {
        EXPECT_TRUE(operations.IsMethodRunning());
        // The nested calls return true although method 2 does not start. The log is therefore
        // needed to show that they were refused.
        EXPECT_TRUE(operations.ExecuteMethod(2, {}));
        EXPECT_TRUE(operations.ExecuteMethod(2, u"Test.UI"));
    });
    EXPECT_FALSE(operations.IsMethodRunning());
    const std::string written = log.Records();
    for (const char* message :
         {"no method is running", "not running\nanswer", "endless recursion", "Possible Corruption"})
        EXPECT_NE(written.find(message), std::string::npos) << message;
}

TEST_F(DeviceMethods, CanBeCancelledBeforeTheyStart)
{
    // Returns whether the body was reached. The ProgID makes this the method that the reservation
    // was meant for.
    const auto run = [&] {
        bool hasRun = false;
        Run([&](Method&) { hasRun = true; }, u"Test.UI");
        return hasRun;
    };
    for (const bool cancelsWhileAnotherMethodRuns : {false, true}) {
        // A reservation already counts as a running method, and there can be only one at a time.
        EXPECT_TRUE(operations.ReserveMethod());
        EXPECT_TRUE(operations.IsMethodRunning());
        EXPECT_FALSE(operations.ReserveMethod());
        bool isCancelled = false;
        // The reserved method has not started yet. If the user cancels now, either while another method is running or
        // after that, the reserved method must not start.
        Run([&](Method&) { isCancelled = cancelsWhileAnotherMethodRuns && operations.CancelMethod(); });
        // Cancels exactly once in each round. If the body above has already done so, the second
        // call is skipped.
        EXPECT_TRUE(isCancelled || operations.CancelMethod());
        EXPECT_FALSE(run());
        // The user interface learns that the method has ended although no page was shown. The
        // exchange also empties the list for the next round.
        EXPECT_EQ(std::exchange(user.notifications, {}),
                  (std::vector<std::pair<Text, std::int32_t>>{{u"Test.UI", DtmNotification::MethodHasEnded}}));
    }

    EXPECT_TRUE(operations.ReserveMethod());
    operations.CancelMethod();
    // Releasing the reservation also discards its cancel request, so the next method runs
    // normally.
    operations.ReleaseReservation();
    EXPECT_TRUE(run());
}

// Pages

// The frame may reopen the window before the user responds. The new window must show the same page.
TEST_F(DeviceMethods, ShowTheirPageAgainInANewWindow)
{
    user.onPage = [this](const Text&) {
        // On the first page exchange() returns 1, so the user does not respond and the window id
        // becomes 2. The method then shows its page again, exchange() returns 2, and the user
        // presses OK.
        if (user.windowId.exchange(2) == 2) PressButton(u"ok");
    };
    Run([](Method&) {}, u"Test.UI");
    // A plain EXPECT would go on and read elements that may not exist.
    ASSERT_EQ(user.pages.size(), 2U);
    EXPECT_EQ(user.pages[0], user.pages[1]);
}

TEST_F(DeviceMethods, RejectInvalidValuesForALocalVariable)
{
    // One value is entered per page: 40000 exceeds the 16-bit maximum of 32767, "abc" is not a
    // number, and 3 is valid.
    std::vector<Text> values{u"40000", u"abc", u"3"};
    user.onPage = [&](const Text& page) {
        // The page already contains a response element with the OK button preselected, so the test
        // changes the value and sends the whole page back.
        const XmlDocument response = LoadXml(page).document;
        response.SelectOne(u"//Value").SetAttribute(u"value", values.front());
        values.erase(values.begin());
        operations.SetMethodResponse(response.ToXml());
    };
    Run([](Method& self) {
        CNumericParameter& count = *CParameterFactory(self.GetLocalVariables(), nullptr)
                                        .CreateNumericParameter(5, u"count", ValueType::EInt16);
        const auto askForCount = [&] {
            return self.GetBuiltInFunctions().GetLocalVarValue(u"How many?", {}, u"count");
        };
        EXPECT_FALSE(askForCount());
        EXPECT_FALSE(askForCount());
        // Rejected input must leave the variable as it was.
        EXPECT_EQ(count.GetEngineeringValue(), u"0");
        EXPECT_TRUE(askForCount());
        EXPECT_EQ(count.GetEngineeringValue(), u"3");
    });
    // The tag 5 is the id of the variable. It connects the input control, its entry in the
    // response and its control data.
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
    // No range was set for the variable, so the limits are those of a signed 16-bit number.
    const std::pair<const char16_t*, const char16_t*> expected[] = {{u"tag", u"5"},     {u"label", u""},
                                                                    {u"value", u"0"},   {u"min", u"-32768"},
                                                                    {u"max", u"32767"}, {u"modified", u"0"}};
    for (const auto& [name, value] : expected)
        EXPECT_EQ(data.AttributeValue(name), value) << ToUtf8(name);
}

TEST_F(DeviceMethods, ShowTheTextOfAResponseCode)
{
    auto command = std::make_unique<CHARTCommand>(41);
    command->AddResponseCode({32, ResponseCodeType{3}, u"busy"});
    commands.RegisterCommand(std::move(command), 41);
    Run([](Method& self) {
        // The command describes code 32 but not 33, so the second page shows the bare number.
        for (const std::uint32_t code : {32, 33})
            self.GetBuiltInFunctions().DisplayResponseStatus(41, code);
    });
    EXPECT_EQ(MessageOf(user.pages[0]), u"##DISPLAY_RESPONSE_STATUS: ##busy");
    EXPECT_EQ(MessageOf(user.pages[1]), u"##DISPLAY_RESPONSE_STATUS: 33");
    // This kind of page offers no way to cancel.
    EXPECT_EQ(user.pages[0].find(u"cancel"), Text::npos);
}

TEST_F(DeviceMethods, InsertValuesIntoTheirMessages)
{
    // The message refers to this parameter by position: %{0} is the first element of `arguments`,
    // which contains the id 7.
    online.memory.GetPrimitiveParameter(7).GetValueWrapper().SetUInt16(12);
    // A placeholder is a percent sign, an optional format and a number or name in braces. A number
    // selects an argument and a name selects a local variable. Without a complete pair of braces
    // the percent sign is ordinary text, so "100% sure {x" stays unchanged. Once the brace is
    // closed, " sure " is taken as a format and the message is invalid.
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
        {u"%{1}", nullptr}, // Invalid: index 1 means the second argument, which is missing.
        {u"%{99999999999}", nullptr},
        {u"", u""},
    };
    Run([&](Method& self) {
        CParameterFactory(self.GetLocalVariables(), nullptr)
            .CreateNumericParameter(0, u"count", ValueType::EUInt8)
            ->GetValueWrapper()
            .SetUInt8(5);
        const std::uint32_t arguments[] = {7};
        for (const auto& [message, expanded] : cases) {
            const MessageVariables variables{stores, self.GetLocalVariables(), arguments};
            if (expanded)
                EXPECT_EQ(ExpandMessage(message, variables), expanded);
            else
                EXPECT_THROW(ExpandMessage(message, variables), invalid_message_exception) << ToUtf8(message);
        }
    });
}

TEST_F(DeviceMethods, ShowTheRemainingSecondsOfADelay)
{
    // The test clock lets the delays pass without real waiting and adds up the time that was
    // slept.
    const TestClock clock;
    // Nobody responds, because a delay ends by itself.
    user.onPage = nullptr;
    Run([](Method& self) {
        // Even a delay of zero seconds shows a page. With an empty message, the line break before
        // the remaining time is omitted.
        self.GetBuiltInFunctions().Delay(0, u"");
        self.GetBuiltInFunctions().Delay(3, u"Wait");
    });
    EXPECT_EQ(clock.GetSleptTime(), 3s);
    // The first delay shows one page, and the second shows three, with 3, 2 and 1 seconds left.
    ASSERT_EQ(user.pages.size(), 4U);
    EXPECT_EQ(MessageOf(user.pages[0]), u"Delay for 0 s");
    EXPECT_EQ(MessageOf(user.pages[2]), u"Wait\nDelay for 2 s");
    EXPECT_EQ(MessageOf(user.pages[3]), u"Wait\nDelay for 1 s");
    // A delay page has no OK button, so its only control for a response is Cancel.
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

TEST_F(DeviceMethods, EndImmediatelyWhenAnotherThreadAbortsOrCancelsThem)
{
    for (const bool callsCancelMethod : {true, false}) {
        // The event resets itself, so each Wait() stands for exactly one page.
        Event isShown(Event::Reset::Automatic);
        user.onPage = [&](const Text&) { isShown.Set(); };
        // Run() blocks until the method ends, so the methods run on a second thread while this one
        // cancels them.
        Thread worker([&] {
            for (const bool isDelay : {true, false})
                Run([=](Method& self) {
                    // There is no test clock here. If cancelling did not interrupt the delay, the
                    // test would take ten real minutes.
                    isDelay ? self.GetBuiltInFunctions().Delay(600, u"") : self.GetBuiltInFunctions().Acknowledge(u"");
                    // Reached only if the built-in function returns normally instead of ending the
                    // method.
                    ADD_FAILURE() << isDelay;
                });
        });
        for (int page = 0; page < 2; ++page) {
            // Waits for the page, so that the request meets a running method. The callback runs
            // before the method starts to wait, so a request that arrives in between must not be
            // lost.
            isShown.Wait();
            callsCancelMethod ? static_cast<void>(operations.CancelMethod()) : PressButton(u"cancel");
        }
        // The worker uses `isShown` and the callback, so it must finish before they go out of
        // scope.
        worker.Join();
    }
}

TEST_F(DeviceMethods, EndAtTheNextPageIfTheyWereCancelledBetweenPages)
{
    const TestClock clock;
    for (const bool callsCancelMethod : {true, false}) {
        bool hasContinued = false;
        // The page of a finished Delay() stays open until the next page appears, so the user can still press Cancel.
        Run([&](Method& self) {
            // The request arrives while no page is waiting for an answer. It has to be remembered
            // until Acknowledge() opens the next one.
            callsCancelMethod ? static_cast<void>(operations.CancelMethod()) : PressButton(u"cancel");
            self.GetBuiltInFunctions().Acknowledge(u"");
            hasContinued = true;
        });
        EXPECT_FALSE(hasContinued);

        // The first run ends before the cancel request takes effect. This request must not cancel the second run.
        Run([&](Method&) { operations.CancelMethod(); });
        Run([&](Method& self) {
            // If the request from the previous run were still pending, this page would end the
            // method and `hasContinued` would stay false.
            self.GetBuiltInFunctions().Delay(1, u"");
            hasContinued = true;
        });
        EXPECT_TRUE(hasContinued);
    }
}

TEST_F(DeviceMethods, PassCancelRequestsAndResponsesToTheRunningAbortMethod)
{
    int ended = 0;
    // The first abort method is cancelled on its own page, so the line after Acknowledge() must
    // not be reached.
    Method& first = AddMethod(2, [&](Method& self) {
        self.GetBuiltInFunctions().Acknowledge(u"first");
        ADD_FAILURE();
    });
    // Cancelling one abort method does not prevent the next one from running.
    Method& second = AddMethod(3, [&](Method& self) {
        self.GetBuiltInFunctions().Acknowledge(u"second");
        ++ended;
    });
    user.onPage = [&](const Text& page) {
        // The user cancels on the page "first" and confirms on the other, which shows that both
        // actions reach the abort method that is running at that moment.
        MessageOf(page) == u"first" ? static_cast<void>(operations.CancelMethod()) : PressButton(u"ok");
    };
    Run([&](Method& self) {
        self.AddAbortMethod(first);
        self.AddAbortMethod(second);
        self.MethodAbort();
    });
    EXPECT_EQ(ended, 1);
}

// Values

TEST_F(DeviceMethods, ConvertAssignedNumbersToTheTypeOfTheParameter)
{
    // Fractions are cut off towards zero, and integers then wrap around at the width of the type:
    // 300.7 becomes 300 and 300 - 256 = 44, -14592 + 65536 = 50944, and 200 - 256 = -56.
    // Floating-point types keep the fraction.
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
    Run([&](Method& self) {
        // The new ids start at 101 and do not collide with the parameters 7 to 9 of the fixture.
        std::uint32_t id = 100;
        for (const auto& [type, value, expected] : cases) {
            online.factory.CreateNumericParameter(++id, u"", type);
            EXPECT_TRUE(self.GetBuiltInFunctions().ValueAssign(id, value));
            EXPECT_EQ(online.memory.GetParameter(id)->GetEngineeringValue(), expected);
        }
        EXPECT_TRUE(self.GetBuiltInFunctions().ValueAssignInteger(8, 1));
        // Parameter 9 is a string. Assigning a number to it is refused without ending the method.
        EXPECT_FALSE(self.GetBuiltInFunctions().ValueAssign(9, 1));
    });
    EXPECT_EQ(online.memory.GetPrimitiveParameter(8).GetTransmitData().front(), 1);
}

TEST_F(DeviceMethods, CanWorkOnACopyOfTheParameterValues)
{
    online.memory.GetPrimitiveParameter(7).GetValueWrapper().SetUInt16(300);
    // The last argument requests the working copy. The body is set afterwards, before the first
    // run.
    Method& copying = AddMethod(2, {}, true);
    copying.body = [&](Method& self) { EXPECT_TRUE(self.GetBuiltInFunctions().ValueAssign(7, 301)); };
    operations.ExecuteMethod(2, {});
    // The assignment of 301 succeeded, but it went to the copy. The online store keeps its 300.
    EXPECT_EQ(online.memory.GetParameter(7)->GetEngineeringValue(), u"300");
}

TEST_F(DeviceMethods, FindTheFirstOfTwoVariablesWithTheSameName)
{
    const LogFile log;
    Run([](Method& self) {
        CParameterFactory factory(self.GetLocalVariables(), nullptr);
        const CNumericParameter* const first = factory.CreateNumericParameter(1, u"count", ValueType::EUInt8);
        // Two variables may have the same name. A search by name returns the first one.
        factory.CreateNumericParameter(2, u"count", ValueType::EUInt16)->SetToDefaultValue();
        const ILocalVariableAccess& variables = self.GetLocalVariables();
        EXPECT_EQ(variables.GetLocalVariable(u"count"), first);
        EXPECT_EQ(variables.GetPrimitiveLocalVariable(u"count"), first);
        EXPECT_EQ(variables.GetNumericLocalVariable(u"count"), first);
        // An unknown name gives a null pointer and a log entry, not an exception.
        EXPECT_EQ(variables.GetLocalVariable(u"other"), nullptr);
    });
    EXPECT_NE(log.Records().find("Local variable other does not exist"), std::string::npos);
}

// Commands

TEST_F(DeviceMethods, CheckEachResponseAgainstTheirRetryAndAbortMasks)
{
    const TestClock clock;
    using Masks = CHARTBuiltInMasks;
    // Command 48 reads the additional status. Send() issues it by itself when the device status of
    // a response contains the bit 0x10.
    constexpr std::uint32_t command = 42, moreStatusCommand = 48;
    // In `lineError` the code 0x88 describes a failed transmission, as isCommandResponse is false.
    // `noResponse` makes the simulated device throw.
    const Device::Response ok{}, hasMore{{.deviceStatus = 0x10}}, warning{{.responseCode = 2}},
        busy{{.responseCode = 32}}, malfunction{{.deviceStatus = 0x80}}, rejected{{.responseCode = 16}},
        noResponse{.isSilent = true}, lineError{{.isCommandResponse = false, .responseCode = 0x88}};
    // One call of Send(). The cases show that abort masks are checked before retry masks, that a
    // response matching two retry masks causes one repetition, and that a retry after the
    // additional status starts again with the original command. A command is repeated at most
    // three times, so a persistent warning leads to four requests and then to TooManyRetries.
    struct Case
    {
        const char* name;
        std::deque<Device::Response> responses;
        std::deque<Device::Response> moreStatusResponses;
        // Masks that differ from the defaults. By default a line error aborts the method. With
        // that abort mask set to 0, it leads to a retry instead.
        std::vector<std::pair<Masks::Mask, std::uint8_t>> masks;
        std::vector<std::uint32_t> sent;
        // Empty if Send() is expected to return normally.
        std::optional<AbortReason> reason;
    } const cases[] = {
        {"success", {ok}, {}, {}, {command}, {}},
        {"busy", {busy}, {}, {}, {command}, {}},
        {"refused", {rejected}, {}, {}, {command}, AbortReason::AbortMaskMatched},
        {"malfunction", {malfunction}, {}, {}, {command}, AbortReason::AbortMaskMatched},
        {"abort before retry", {lineError}, {}, {}, {command}, AbortReason::AbortMaskMatched},
        {"line error", {lineError, ok}, {}, {{Masks::AbortOnCommunicationError, 0}}, {command, command}, {}},
        {"silence", {noResponse}, {}, {}, {command}, AbortReason::CommandFailed},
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
        {"additional status", {hasMore}, {ok}, {}, {command, moreStatusCommand}, {}},
        {"malfunction in the additional status",
         {hasMore},
         {malfunction},
         {},
         {command, moreStatusCommand},
         AbortReason::AbortMaskMatched},
        {"retry after the additional status",
         {hasMore},
         {{{.deviceStatus = 1}}, ok},
         {{Masks::RetryOnAdditionalStatus, 1}},
         {command, moreStatusCommand, command, moreStatusCommand},
         {}},
    };
    for (const Case& each : cases) {
        // The assignment replaces the whole map, so no responses are left over from the previous
        // case.
        device.responses = {{command, each.responses}, {moreStatusCommand, each.moreStatusResponses}};
        device.commands.clear();
        std::optional<AbortReason> reason;
        Run([&](Method& self) {
            for (const auto& [mask, bits] : each.masks)
                self.m_masks.SetMask(mask, bits);
            // The exception is caught inside the body, because ExecuteMethod() would not pass it
            // on to the test.
            try {
                self.GetBuiltInFunctions().Send({command});
            } catch (const CBuiltInAbortException& error) {
                reason = error.GetCode();
            }
        });
        EXPECT_EQ(device.commands, each.sent) << each.name;
        EXPECT_EQ(reason, each.reason) << each.name;
    }
}

TEST_F(DeviceMethods, ReadTheAdditionalStatusOnlyFromTheExpectedDeviceType)
{
    Text thirtyBytes;
    for (int i = 0; i < 30; ++i)
        thirtyBytes += u"AB";
    // The first response has data, the second is empty, and the third remains in the queue as a
    // permanent silence.
    device.responses[48] = {{{.deviceStatus = 1}, thirtyBytes}, {}, {.isSilent = true}};
    Run([&](Method& self) {
        const AdditionalDeviceStatus full = self.GetBuiltInFunctions().GetMoreStatus();
        EXPECT_EQ(full.responseStatus.deviceStatus, 1);
        // The device sends 30 bytes, but the result holds 25. The rest is cut off, and index 24 is
        // the last valid one.
        EXPECT_EQ(full.length, 25U);
        EXPECT_EQ(full.data[24], 0xAB);
        const AdditionalDeviceStatus empty = self.GetBuiltInFunctions().GetMoreStatus();
        EXPECT_EQ(empty.length, 0U);
        // Without data the buffer contains zeros and nothing from the previous call.
        EXPECT_EQ(empty.data[0], 0);

        // Returns the exception for closer inspection. If GetMoreStatus() unexpectedly succeeds,
        // the logic_error is not caught by this handler and ends the body.
        const auto catchAbort = [&] {
            try {
                self.GetBuiltInFunctions().GetMoreStatus();
                throw std::logic_error("no failure");
            } catch (const CBuiltInAbortException& error) {
                return error;
            }
        };
        EXPECT_TRUE(catchAbort().HasNoResponse());
        device.isExpectedDeviceType = false;
        // With the wrong device type the call fails before anything is sent, which is a different
        // reason than a missing response.
        EXPECT_EQ(catchAbort().GetCode(), AbortReason::WrongDevice);
        EXPECT_FALSE(catchAbort().HasNoResponse());
    });
    // GetMoreStatus() was called five times, but the two calls for the wrong device type sent no
    // command.
    EXPECT_EQ(device.commands, (std::vector<std::uint32_t>{48, 48, 48}));
}
