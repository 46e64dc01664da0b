#include "fdt/DtmNotification.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "platform/Numbers.h"
#include "tests/core/InstalledDtm.h"
#include "tests/framework/SameXml.h"

#include <functional>
#include <map>

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

// Runs device methods in an open window. The methods show pages with messages and questions, and this class responds as
// a user would.
class DeviceMethods : public InstalledDtm
{
protected:
    DeviceMethods()
    {
        const XmlDocument texts = LoadXmlFile(Settings::HomeFolder() / "installed/NLS/Language.xml").document;
        for (const XmlNode& english : texts.Select(u"//text/locale[@code='en']"))
            m_keys.emplace(english.InnerText(), *english.Parent().AttributeValue(u"key"));
        GoOnline();
        window = frame->OpenControl(u"T1", c_onlineControlProgId, u"window");
        window->SetCallListener([this](const PeerCall& call) {
            if (call.method == u"UpdateUI")
                HandleNotification(ParseNumber<std::int32_t>(call.arguments[0]), call.arguments[1]);
        });
        methods = frame->GetEntry(u"T1").dtm.As<IMethodInteraction>();
    }
    ~DeviceMethods() override
    {
        // Remove the listener, because the window may receive notifications after this object's members are destroyed.
        if (window) window->SetCallListener(nullptr);
        methods = nullptr;
    }

    bool Start(std::u16string_view method, std::u16string_view progId = c_onlineControlProgId)
    {
        VARIANT_BOOL isStarted = VARIANT_FALSE;
        EXPECT_EQ(methods->StartMethod(Bstr(progId).Get(), Bstr(method).Get(), &isStarted), S_OK);
        return isStarted == VARIANT_TRUE;
    }

    // Starts a device method and waits until it ends.
    void Run(std::u16string_view method)
    {
        shownPages.clear();
        ASSERT_TRUE(Start(method));
        ASSERT_TRUE(WaitForObjectPumpingMessages(hasEnded, 1min)) << shownPages;
    }

    // Sends the user's response to the DTM. `page` is the page's XML, with the clicked button and the entered value
    // filled in.
    void RespondWithPage(const Text& page)
    {
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        EXPECT_EQ(methods->SetMethodResponse(Bstr(page).Get(), &isAccepted), S_OK);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
    }

    Text GetEnglishText(std::u16string_view key) const
    {
        for (const auto& [text, textKey] : m_keys)
            if (textKey == key) return text;
        return u"no text";
    }

    ComPtr<WindowlessControl> window;
    ComPtr<IMethodInteraction> methods;
    std::function<void(const Text& page)> onPage; // Replaces the default response to each page.
    std::deque<Text> entries;                     // The user's answers to the pages that ask for a value.

    // The pages shown so far, each followed by "|". For example:
    //
    //     rebuild_loop_6\nDelay for 1 s|rebuild_loop_9!|
    //
    // "rebuild_loop_6" is the text's key in the language file. "!" stands for the text METHOD_END_NOTE.
    std::string shownPages;
    Event hasEnded{Event::Reset::Automatic};

private:
    void HandleNotification(std::int32_t code, const Text& xml)
    {
        if (code == DtmNotification::MethodHasEnded) {
            EXPECT_EQ(xml, u"");
            return hasEnded.Set();
        }
        if (code != DtmNotification::MethodPage) return;
        const XmlDocument page = LoadXml(xml).document;
        const XmlNode value = page.SelectOne(u"//Response/Value/@value");
        Text text =
            page.SelectOne(value ? u"//FdtStaticTextControl/@label" : u"/MethodPage/ControlData/@label").InnerText();
        const std::size_t length = std::min(text.find(u'\n'), text.size());
        const auto key = m_keys.find(text.substr(0, length));
        Text rest = text.substr(length);
        if (rest == u"\n\n" + GetEnglishText(u"METHOD_END_NOTE")) rest = u"!";
        shownPages += (key == m_keys.end() ? "?" : ToUtf8(key->second)) + ToUtf8(rest) + "|";
        if (onPage) return onPage(xml);

        if (value) {
            value.SetText(entries.front());
            entries.pop_front();
        }
        if (page.SelectOne(u"//FdtButtonControl[@tag='ok']")) RespondWithPage(page.ToXml());
    }

    std::map<Text, Text> m_keys; // English text -> key in the language file.
};

std::string Repeat(int times, const std::string& text)
{
    std::string all;
    while (times-- > 0)
        all += text;
    return all;
}

} // namespace

TEST_F(DeviceMethods, SwitchTheMultiplexerToAMSModeUnlessCancelled)
{
    for (const bool isCancelled : {false, true}) {
        onPage = [&](const Text& page) {
            EXPECT_SAME_XML(page, uR"(<MethodPage>
              <UILayoutDescription><ApplicationArea><GenericView layoutManager="SingleColumnLayout" viewId="1">
                <FdtCaptionControl controlId="1" label=")" +
                                      GetEnglishText(u"write_mux_mode_Label") + uR"("/>
                <FdtStaticTextControl controlId="2" label="" tag="static_control">
                  <OverwriteSize controlWidth="400" controlHeight="100"/></FdtStaticTextControl>
                <FdtButtonControl controlId="3" label="OK" tag="ok" groupType="1"/>
                <FdtButtonControl controlId="4" label="Cancel" tag="cancel" groupType="1"/>
              </GenericView></ApplicationArea></UILayoutDescription>
              <ControlData tag="static_control" label=")" +
                                      GetEnglishText(u"write_mux_mode_Help") + u"&#10;&#10;" +
                                      GetEnglishText(u"METHOD_START_SCREEN_NOTE") + uR"("/>
              <Response clicked="ok"/></MethodPage>)");
            plant.TakeExchanges();
            const XmlDocument answer = LoadXml(page).document;
            if (isCancelled) answer.SelectOne(u"//Response").SetAttribute(u"clicked", u"cancel");
            RespondWithPage(answer.ToXml());
        };
        Run(u"write_mux_mode");
        EXPECT_EQ(TakeMultiplexerCommands(), (isCancelled ? SentCommandList{} : SentCommandList{{WriteMuxMode, "01"}}));
    }
}

TEST_F(DeviceMethods, AskForTheLoopAgainAfterAnInvalidEntry)
{
    plant.SetTaskDuration(SearchLoopForInstruments, 2);
    entries = {u"0", u"256", u"abc", u"3"};
    Run(u"rebuild_loop");
    const std::string wrongEntry = "rebuild_loop_1|rebuild_loop_3|";
    const std::string delay = "rebuild_loop_6\nDelay for 2 s|rebuild_loop_6\nDelay for 1 s|";
    EXPECT_EQ(shownPages, "rebuild_loop_Help\n\n" + ToUtf8(GetEnglishText(u"METHOD_START_SCREEN_NOTE")) + "|" +
                              Repeat(3, wrongEntry) + "rebuild_loop_1|" + Repeat(3, delay) + "rebuild_loop_9!|");
    EXPECT_TRUE(EndsWith(TakeMultiplexerCommands(), {{SearchLoopForInstruments, "0200"},
                                                     {ReadIdentity},
                                                     {ReadAdditionalStatus},
                                                     {ReadIdentity},
                                                     {ReadAdditionalStatus},
                                                     {ReadIdentity},
                                                     {ReadAdditionalStatus}}));
}

TEST_F(DeviceMethods, PollTheMultiplexerUntilItsTaskHasEnded)
{
    struct
    {
        const char16_t* method;
        std::uint8_t command;
        int durationInPolls; // How many responses report that the task is still running.
        int ignoredPolls;    // How many polls the multiplexer ignores before it first responds.
        int expectedPolls;
        const char* lastPage;
    } const cases[] = {
        {u"self_test_method", SelfTest, 2, 0, 3, "|self_test_method_4!|"},
        {u"self_test_method", SelfTest, 9, 0, 5, "|self_test_method_2!|"},
        {u"reset_method", ResetDevice, 0, 0, 1, "|reset_method_3!|"},
        {u"reset_method", ResetDevice, 1, 3, 5, "|reset_method_3!|"},
        {u"reset_method", ResetDevice, 99, 0, 60, "|reset_method_2!|"},
    };
    plant.SetSelfTestResult(0x40);
    for (const auto& [method, command, durationInPolls, ignoredPolls, expectedPolls, lastPage] : cases) {
        plant.SetTaskDuration(command, durationInPolls);
        plant.ClearResponses();
        if (ignoredPolls > 0)
            plant.SetResponse(Multiplexer::c_self, ReadIdentity, Multiplexer::c_silence, ignoredPolls);
        const auto slept = clock->GetSleptTime();
        Run(method);
        EXPECT_TRUE(shownPages.ends_with(lastPage)) << shownPages;
        EXPECT_GE(clock->GetSleptTime() - slept, expectedPolls * (command == SelfTest ? 2s : 5s));
        SentCommandList expected = {{command}};
        for (int poll = 0; poll < expectedPolls; ++poll) {
            expected.push_back({ReadIdentity});
            if (poll >= ignoredPolls) expected.push_back({ReadAdditionalStatus});
        }
        if (std::string_view(lastPage) == "|reset_method_3!|") expected.push_back({WriteMuxMode, "01"});
        EXPECT_TRUE(EndsWith(TakeMultiplexerCommands(), expected));
    }
}

TEST_F(DeviceMethods, KeepInstrumentsReachableAfterAReset)
{
    constexpr std::uint8_t c_parityError = 0xC0;
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    const std::pair<std::optional<Multiplexer::Response>, int> disturbances[] = {
        {Multiplexer::c_silence, 1},
        {Multiplexer::Response{c_parityError}, 1},
        // After 12 "busy" responses, the command fails. The method must then send the command again.
        {Multiplexer::Response{HartResponse::Busy}, 12},
    };
    for (const auto& [reply, times] : disturbances) {
        plant.SetResponse(Multiplexer::c_self, WriteMuxMode, reply, times);
        Run(u"reset_method");
        EXPECT_TRUE(shownPages.ends_with("|reset_method_3!|")) << shownPages;
        frame->TakeCalls();
        ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
        frame->WaitForCall(u"child.OnTransactionResponse(t1");
        EXPECT_TRUE(EndsWith(TakeSentCommands(plant), {{ReadMeasurements, "", 4}}));
    }
}

TEST_F(DeviceMethods, RepeatAStatusRequestThatFailed)
{
    constexpr std::uint8_t parityError = 0xC0;
    const struct
    {
        std::uint8_t command;
        std::optional<Multiplexer::Response> reply;
    } cases[] = {
        {ReadAdditionalStatus, Multiplexer::Response{}},
        {ReadAdditionalStatus, Multiplexer::Response{32}},
        {ReadAdditionalStatus, Multiplexer::Response{parityError}},
        {ReadAdditionalStatus, Multiplexer::c_silence},
        {ReadIdentity, Multiplexer::Response{parityError}},
    };
    for (const auto& [command, reply] : cases) {
        plant.SetResponse(Multiplexer::c_self, command, reply, 1);
        entries = {u"1"};
        Run(u"rebuild_loop");
        EXPECT_TRUE(shownPages.ends_with("|rebuild_loop_9!|")) << shownPages;
        EXPECT_EQ(Count(FromUtf8(shownPages), u"Delay for 2 s"), 2) << shownPages;

        plant.SetResponse(Multiplexer::c_self, command, reply, 1);
        Run(u"self_test_method");
        EXPECT_TRUE(shownPages.ends_with("|self_test_method_5!|")) << shownPages;
        EXPECT_EQ(Count(FromUtf8(shownPages), u"Delay for 2 s"), 2) << shownPages;
    }
}

TEST_F(DeviceMethods, ReportTheResultOfTheSelfTest)
{
    const std::pair<std::uint8_t, const char*> results[] = {
        {0x60, "|self_test_method_3!|"}, {0x40, "|self_test_method_4!|"}, {0x9F, "|self_test_method_5!|"}};
    for (const auto& [bits, lastPage] : results) {
        plant.SetSelfTestResult(bits);
        Run(u"self_test_method");
        EXPECT_TRUE(shownPages.ends_with(lastPage)) << shownPages;
    }
}

TEST_F(DeviceMethods, EndWhenTheMultiplexerRejectsTheirCommand)
{
    struct
    {
        std::uint8_t command;
        const char* lastPages;
    } const cases[] = {
        {SearchLoopForInstruments, "rebuild_loop_5\nDelay for 2 s|rebuild_loop_5\nDelay for 1 s|"},
        {ReadAdditionalStatus, "rebuild_loop_7\nDelay for 2 s|rebuild_loop_7\nDelay for 1 s|"},
    };
    for (const auto& [command, lastPages] : cases) {
        plant.ClearResponses();
        plant.SetResponse(Multiplexer::c_self, command, Multiplexer::Response{7});
        entries = {u"1"};
        Run(u"rebuild_loop");
        EXPECT_TRUE(shownPages.ends_with(lastPages)) << shownPages;
    }
    plant.ClearResponses();
    plant.SetTaskDuration(SearchLoopForInstruments, 99);
    entries = {u"255"};
    Run(u"rebuild_loop");
    EXPECT_TRUE(shownPages.ends_with("|rebuild_loop_8!|")) << shownPages;
    const SentCommandList sent = TakeMultiplexerCommands();
    EXPECT_NE(std::ranges::find(sent, SentCommand{SearchLoopForInstruments, "FE00"}), sent.end());

    // After the restart, the multiplexer rejects WriteMuxMode. The method must end at once instead of retrying for five
    // minutes.
    plant.SetResponse(Multiplexer::c_self, WriteMuxMode, Multiplexer::Response{7});
    Run(u"reset_method");
    EXPECT_TRUE(shownPages.ends_with("|reset_method_3!|")) << shownPages;
    EXPECT_EQ(Count(FromUtf8(shownPages), u"Delay for 5 s"), 1);
}

TEST_F(DeviceMethods, EndWhenAnotherMultiplexerRespondsAfterAReset)
{
    const HartIdentity otherDevice{.manufacturer = 0x11, .type = 0x22, .id = {1, 2, 3}};
    plant.SetResponse(Multiplexer::c_self, ReadIdentity,
                      Multiplexer::Response{0, 0, otherDevice.GetCommand0Response()});
    Run(u"reset_method");
    EXPECT_TRUE(shownPages.ends_with("reset_method_1\nDelay for 1 s|")) << shownPages;
    EXPECT_EQ(Count(FromUtf8(shownPages), u"Delay for 5 s"), 1) << shownPages;
}

TEST_F(DeviceMethods, ContinueAfterTheConnectionIsLostDuringAReset)
{
    plant.SetTaskDuration(ResetDevice, 3);
    bool isLost = false;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& exchanged) {
        if (exchanged.command != ReadAdditionalStatus || std::exchange(isLost, true)) return;
        parent->AbortConnection();
    });
    Run(u"reset_method");
    EXPECT_TRUE(shownPages.ends_with("|reset_method_3!|")) << shownPages;
    plant.SetExchangeListener(nullptr);
}

// A device method must end when it is aborted or the DTM goes offline, even if it is waiting for the user.
TEST_F(DeviceMethods, EndWhenAbortedOrWhenTheDtmGoesOffline)
{
    Event isShown(Event::Reset::Automatic);
    onPage = [&](const Text&) { isShown.Set(); };
    const auto startAndWait = [&] {
        EXPECT_TRUE(Start(u"write_mux_mode"));
        EXPECT_TRUE(WaitForObjectPumpingMessages(isShown, 1min));
    };
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    startAndWait();
    // The device method is still running, so the DTM cannot send this command until the method has ended.
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    ExpectedCall answered(*frame->Log(), u"child.OnTransactionResponse(t1");
    VARIANT_BOOL isAborted = VARIANT_FALSE;
    EXPECT_EQ(methods->AbortMethod(nullptr, &isAborted), S_OK);
    EXPECT_EQ(isAborted, VARIANT_TRUE);
    EXPECT_TRUE(WaitForObjectPumpingMessages(hasEnded, 1min));
    answered.Wait();

    startAndWait();
    frame->TakeCalls();
    ExpectedCall prepared(*frame->Log(), u"OnPreparedToReleaseCommunication(T1)");
    VARIANT_BOOL answer = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<IDtm>()->PrepareToReleaseCommunication(&answer);
    EXPECT_TRUE(WaitForObjectPumpingMessages(hasEnded, 1min));
    prepared.Wait();
    // The DTM must close both connections properly. If the method still blocked the command worker, the DTM would abort
    // the connections instead.
    EXPECT_EQ(Count(frame->TakeCalls(), u"parent.DisconnectRequest"), 2);
    EXPECT_FALSE(Start(u"reset_method"));
}

// While one method shows a page, the DTM must not start another.
TEST_F(DeviceMethods, CannotRunAtTheSameTime)
{
    onPage = [&](const Text& page) {
        EXPECT_FALSE(Start(u"reset_method"));
        RespondWithPage(page);
    };
    for (int i = 0; i < 20; ++i) {
        // Once the window has been notified that a method ended, the next method must start at once.
        Run(u"write_mux_mode");
        EXPECT_EQ(TakeMultiplexerCommands().back(), (SentCommand{WriteMuxMode, "01"}));
    }
}

// An abort request must end the method even if the command worker has not started it yet.
TEST_F(DeviceMethods, CanBeAbortedImmediately)
{
    onPage = [](const Text&) {}; // The user does not respond.
    for (int i = 0; i < 1000; ++i) {
        ASSERT_TRUE(Start(u"write_mux_mode"));
        VARIANT_BOOL isAborted = VARIANT_FALSE;
        EXPECT_EQ(methods->AbortMethod(nullptr, &isAborted), S_OK);
        ASSERT_TRUE(WaitForObjectPumpingMessages(hasEnded, 1min)) << i;
    }
}

// reset_method restarts the multiplexer, which then no longer forwards commands to instruments. The DTM must turn
// forwarding on again, even if the user cancels the method during the restart.
TEST_F(DeviceMethods, KeepInstrumentsReachableWhenARestartIsCancelled)
{
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    plant.SetTaskDuration(ResetDevice, 3);
    onPage = [&](const Text& page) {
        const XmlDocument answer = LoadXml(page).document;
        const bool isStartPage = static_cast<bool>(answer.SelectOne(u"//FdtButtonControl[@tag='ok']"));
        if (!isStartPage) answer.SelectOne(u"//Response").SetAttribute(u"clicked", u"cancel");
        RespondWithPage(answer.ToXml());
    };
    Run(u"reset_method");
    frame->TakeCalls();
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnTransactionResponse(t1");
    EXPECT_TRUE(
        EndsWith(TakeSentCommands(plant), {{ReadAdditionalStatus}, {WriteMuxMode, "01"}, {ReadMeasurements, "", 4}}));
}

// The frame application reconnects the DTM without calling PrepareToReleaseCommunication() first. A method that is
// waiting for the user must still end.
TEST_F(DeviceMethods, EndWhenTheFrameReconnectsTheDtm)
{
    Event isShown(Event::Reset::Automatic);
    onPage = [&](const Text&) { isShown.Set(); };
    EXPECT_TRUE(Start(u"write_mux_mode"));
    EXPECT_TRUE(WaitForObjectPumpingMessages(isShown, 1min));
    ExpectedCall lost(*frame->Log(), u"OnStateTransition");
    parent->AbortConnection();
    lost.Wait();

    const auto dtm = frame->GetEntry(u"T1").dtm.As<IDtm>();
    VARIANT_BOOL answer = VARIANT_FALSE;
    EXPECT_EQ(dtm->ReleaseCommunication(&answer), S_OK);
    EXPECT_EQ(answer, VARIANT_TRUE);
    EXPECT_EQ(dtm->SetCommunication(parent.Get(), &answer), S_OK);
    EXPECT_EQ(answer, VARIANT_TRUE);
    EXPECT_TRUE(WaitForObjectPumpingMessages(hasEnded, 1min));
}

TEST_F(DeviceMethods, DoNotKeepAReleasedDtmAlive)
{
    Event isShown(Event::Reset::Automatic);
    onPage = [&](const Text&) { isShown.Set(); };
    EXPECT_TRUE(Start(u"reset_method"));
    EXPECT_TRUE(WaitForObjectPumpingMessages(isShown, 1min));
    methods = nullptr;
    window = nullptr;
    frame->DiscardDtm(u"T1");
    parent->ReleaseDtmReferences();
    EXPECT_TRUE(WaitUntilUnloadable());
}

// While the frame application is printing, the user cannot respond to the method's page, so the DTM must reject the
// print request instead of waiting.
TEST_F(DeviceMethods, DoNotBlockAFrameThatPrints)
{
    onPage = [&](const Text& page) {
        const Bstr online(
            u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'>"
            u"<FDTFunctionCall func:functionId='3'/></FDT>");
        EXPECT_EQ(GetText(&IDtmDocumentation::GetDocumentation, online.Get()), u"");
        RespondWithPage(page);
    };
    Run(u"write_mux_mode");
    EXPECT_EQ(Count(frame->TakeCalls(), u"OnErrorMessage(T1, " + GetEnglishText(u"ERROR_PRINT_DURING_METHOD")), 1);
    EXPECT_TRUE(EndsWith(TakeMultiplexerCommands(), {{WriteMuxMode, "01"}}));
}

// The user starts a scan during a device method. The scan waits for the method to end, but the scan's progress dialog
// covers the method's page. The user cannot finish the method, so they must be able to cancel the scan.
TEST_F(DeviceMethods, DoNotPreventTheCancellationOfAScan)
{
    frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    onPage = [&](const Text&) {
        const auto access = frame->GetEntry(u"T1").dtm.As<ITavrelAccess>();
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        access->RefreshInstrumentList(&isAccepted);
        EXPECT_EQ(isAccepted, VARIANT_TRUE);
        access->CancelRefreshInstrumentList(&isAccepted);
    };
    ASSERT_TRUE(Start(u"self_test_method"));
    frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::InstrumentListCancelled));
}

// The abort request arrives too late to stop the first run of the method. It must not stop the second run instead.
TEST_F(DeviceMethods, AreNotAbortedByARequestForAnEarlierRun)
{
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& exchanged) {
        if (exchanged.command != WriteMuxMode) return;
        VARIANT_BOOL isAborted = VARIANT_FALSE;
        methods->AbortMethod(nullptr, &isAborted);
    });
    Run(u"write_mux_mode");
    plant.SetExchangeListener(nullptr);
    plant.TakeExchanges();
    Run(u"write_mux_mode");
    EXPECT_EQ(TakeMultiplexerCommands(), (SentCommandList{{WriteMuxMode, "01"}}));
}

TEST_F(DeviceMethods, EndWhenTheFrameClosesTheirWindow)
{
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    for (const bool waitsForPage : {true, false}) {
        Event isShown(Event::Reset::Automatic);
        onPage = [&](const Text&) { isShown.Set(); };
        if (!waitsForPage) window = frame->OpenControl(u"T1", c_onlineControlProgId, u"window");
        EXPECT_TRUE(Start(u"write_mux_mode"));
        if (waitsForPage) WaitForObjectPumpingMessages(isShown, 1min);
        EXPECT_TRUE(frame->CloseControl(u"window"));
        ExpectedCall answered(*frame->Log(), u"child.OnTransactionResponse(t1");
        ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
        answered.Wait();
    }
}

TEST_F(DeviceMethods, AreRejectedIfUnknownOrWithoutAnOpenWindow)
{
    EXPECT_FALSE(Start(u"unknown_method"));
    EXPECT_FALSE(Start(u"busyretrycount")); // A parameter, not a method.
    EXPECT_FALSE(Start(u"write_mux_mode", c_offlineControlProgId));
    Run(u"write_mux_mode"); // Still works after the rejected calls.
}
