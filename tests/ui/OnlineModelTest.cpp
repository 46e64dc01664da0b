// Tests how the online user interface handles the responses and notifications of its DTM.
#include "fdt/DtmNotification.h"
#include "platform/MessageLoop.h"
#include "tests/ui/OnlineControl.h"
#include "ui/framework/NavigationArea.h"

#include <QCheckBox>
#include <QPushButton>

// Returns a page of a device method. The fields reuse parameter tags, but editing them must not change the parameters.
static Text MethodPage(const Text& value)
{
    return u"<MethodPage><UILayoutDescription><ApplicationArea><GenericView viewId='1'>"
           u"<FdtTextControl tag='19'/><FdtDatePickerControl tag='90'/><FdtButtonControl tag='ok' "
           u"label='OK'/></GenericView></ApplicationArea>"
           u"</UILayoutDescription><ControlData tag='19' value='" +
           value + u"'/><Response clicked='ok'><Value tag='19' value='" + value +
           u"'/><Value tag='90' value=''/></Response></MethodPage>";
}

TEST_F(OnlineControl, SendsNoRequestsAfterARejectedEntry)
{
    Open();
    auto& edit = Field<QLineEdit>(u"busyretrycount");
    Notify({{DtmNotification::ValueReceived, u"19"}});
    dtm->entryError = u"Too high";
    dtm->editRequests.clear();
    Enter(edit, "5");
    EXPECT_EQ(edit.text(), "5");
    EXPECT_EQ(dtm->editRequests, std::vector<EditRequestKind>{});

    auto& close = Button("##BUTTON_CLOSE");
    Click(close);
    EXPECT_EQ(dtm->closeRequests, std::vector<Text>{u"window 1"});
    EXPECT_FALSE(close.isEnabled());
    dtm->entryError.clear();
    // Clicking Close disabled the button, but the frame application left the window open. The user's next entry must
    // enable the button again.
    Enter(edit, "7");
    EXPECT_TRUE(close.isEnabled());
    EXPECT_EQ(dtm->editRequests, (std::vector{EditRequestKind::WriteParameter, EditRequestKind::RunPostEditAction,
                                              EditRequestKind::RunPreEditActions, EditRequestKind::ReadParameter}));
}

TEST_F(OnlineControl, KeepsThePageOfADeviceMethodUntilTheMethodEnds)
{
    dtm->controlsXml += u"<FdtButtonControl tag='go' label='Go'/>";
    Open();
    Click(Button("Go"));
    // The DTM checks the multiplexer's identity before the device method shows its page.
    Notify({{DtmNotification::IdentityCheckStarts, u""},
            {DtmNotification::IdentityCheckHasEnded, u"1"},
            {DtmNotification::MethodPage, MethodPage(u"7")}});
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    auto& edit = Field<QLineEdit>(u"busyretrycount");
    EXPECT_EQ(edit.text(), "7");
    Enter(edit, "8");
    Enter(Field<QLineEdit>(u"date"), "9.3.2024");
    EXPECT_TRUE(dtm->entries.empty());
    dtm->pageName = u"Zeile";
    Notify({{DtmNotification::ValueReceived, u"19"},
            {DtmNotification::ObservedValueChanged, u"19"},
            {DtmNotification::LayoutChanged, u""},
            {DtmNotification::DownloadHasEnded, u""},
            {DtmNotification::DtmInfoChanged, u"<DTMInfo languageChanged='1' state='Aborted'/>"}});
    ASSERT_EQ(&Field<QLineEdit>(u"busyretrycount"), &edit);
    EXPECT_EQ(edit.text(), "8");
    EXPECT_TRUE(Button("OK").isEnabled());
    EXPECT_FALSE(PrepareToRelease());
    Click(Button("OK"));
    EXPECT_NE(dtm->methodResponse.find(u"<Value tag=\"19\" value=\"8\"/><Value tag=\"90\" value=\"2024-03-09\"/>"),
              Text::npos);
    EXPECT_FALSE(Button("OK").isEnabled());

    auto* search = new QLineEdit(window.get()); // The frame's own field, which must keep the focus.
    search->show();
    search->setFocus();
    Notify({{DtmNotification::MethodHasEnded, u""}});
    EXPECT_EQ(Field<QLineEdit>(u"busyretrycount").text(), "3");
    EXPECT_EQ(Find<CNavigationArea>()->topLevelItem(0)->text(0), "Zeile");
    dtm->pageName = u"Ligne";
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo languageChanged='1'/>"}});
    EXPECT_EQ(Find<CNavigationArea>()->topLevelItem(0)->text(0), "Ligne");
    Notify({{DtmNotification::LayoutChanged, u""},
            {DtmNotification::IdentityCheckStarts, u""},
            {DtmNotification::IdentityCheckHasEnded, u"2"}});
    EXPECT_TRUE(search->hasFocus());

    Click(Button("Go")); // Moves the focus to this button.
    Notify({{DtmNotification::MethodPage, MethodPage(u"7")}});
    search->setFocus();
    Notify({{DtmNotification::MethodHasEnded, u""}});
    EXPECT_TRUE(search->hasFocus());
}

TEST_F(OnlineControl, DiscardsUnfinishedEntriesWhenAMethodEnds)
{
    dtm->controlsXml += u"<FdtButtonControl tag='go' label='Go'/>";
    Open();
    Click(Button("Go"));
    Notify({{DtmNotification::MethodPage, MethodPage(u"7")}});
    Type(Field<QLineEdit>(u"busyretrycount"), "8");
    Notify({{DtmNotification::MethodHasEnded, u""}});
    EXPECT_EQ(Field<QLineEdit>(u"busyretrycount").text(), "3");
    EXPECT_EQ(dtm->entries, std::vector<Text>{}); // The unfinished entry was not written to the parameter.
}

TEST_F(OnlineControl, ToleratesAMethodPageWithoutAView)
{
    Open();
    Type(Field<QLineEdit>(u"busyretrycount"), "8");
    // The method page has no view, so the user interface requests a view from the DTM. The DTM returns invalid XML.
    dtm->controlsXml = u"<";
    Notify({{DtmNotification::MethodPage, u"<MethodPage><UILayoutDescription/></MethodPage>"}});
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    Notify({{DtmNotification::MethodHasEnded, u""}});
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());
}

// An edit action is a device method that runs before the user edits a parameter. Until the action ends, its page
// replaces the parameter page.
TEST_F(OnlineControl, ShowsThePageOfAnEditAction)
{
    dtm->acceptedEditRequest = EditRequestKind::RunPreEditActions;
    Open();
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    Notify({{DtmNotification::EditActionPage, MethodPage(u"Wait")}});
    EXPECT_EQ(Field<QLineEdit>(u"busyretrycount").text(), "Wait");
    dtm->editRequests.clear();
    Notify({{DtmNotification::EditActionHasEnded, u""}});
    EXPECT_EQ(Field<QLineEdit>(u"busyretrycount").text(), "3");
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());
    // The parameter page is shown again. It must not request RunPreEditActions, because the edit action has just run.
    EXPECT_EQ(dtm->editRequests, (std::vector{EditRequestKind::DropQueuedReads, EditRequestKind::ReadParameter}));

    // After an identity check, the edit action must run again. The navigation area stays hidden until the action ends.
    Notify({{DtmNotification::IdentityCheckStarts, u""}, {DtmNotification::IdentityCheckHasEnded, u"1"}});
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    Notify({{DtmNotification::EditActionHasEnded, u""}});
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());
}

TEST_F(OnlineControl, ShowsTheProgressPageUntilTheDeviceChecksEnd)
{
    dtm->items[u"IsIdentityCheckNeeded"] = Variant(u"1");
    dtm->acceptedEditRequest = EditRequestKind::BeginEditSession;
    Open();
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='GoingOnline'/>"}});
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='CommunicationSet'/>"}}); // Connecting failed.
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());

    // After the identity check, the DTM should read all values. If no read starts, the progress page must close.
    dtm->items[u"IsConsistencyUploadNeeded"] = Variant(u"1");
    Notify({{DtmNotification::IdentityCheckStarts, u""}, {DtmNotification::IdentityCheckHasEnded, u"1"}});
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));

    dtm->acceptedEditRequest.reset(); // The DTM rejects the checks, so the progress page must close right away.
    for (const char16_t* state : {u"CommunicationSet", u"Online"})
        Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='" + Text(state) + u"'/>"}});
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());
}

TEST_F(OnlineControl, ReadsValuesAndEventLogWhenTheDtmConnects)
{
    const auto hasRequestedReads = [this] {
        return std::ranges::count(std::exchange(dtm->editRequests, {}), EditRequestKind::ReadParameter) > 0;
    };
    dtm->eventLogType = 1;
    dtm->info = u"<DTMInfo state='CommunicationSet'/>";
    Open();
    hasRequestedReads(); // Discards the requests sent while opening.
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>"}});
    EXPECT_TRUE(hasRequestedReads());
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>"}});
    EXPECT_FALSE(hasRequestedReads()); // The DTM was already online, so nothing is read again.

    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Aborted'/>"}});
    auto* tree = Find<CNavigationArea>();
    tree->setCurrentItem(tree->topLevelItem(1));
    EXPECT_EQ(dtm->logRequests, u"");
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>"}});
    EXPECT_EQ(std::exchange(dtm->logRequests, {}), u"0 ");

    dtm->items[u"IsIdentityCheckNeeded"] = Variant(u"1"); // Reading the event log must wait for this check.
    dtm->acceptedEditRequest = EditRequestKind::BeginEditSession;
    dtm->info = u"<DTMInfo state='Online'/>";
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Aborted'/>"}});
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>"}});
    EXPECT_EQ(dtm->logRequests, u"");
    Notify({{DtmNotification::IdentityCheckStarts, u""}, {DtmNotification::IdentityCheckHasEnded, u"1"}});
    EXPECT_EQ(dtm->logRequests, u"0 ");
}

// If a value is old, the DTM reports it as unavailable. The check box must nevertheless stay checked until the DTM has
// tried to read the value again.
TEST_F(OnlineControl, KeepsCheckBoxesCheckedUntilTheValueIsReadAgain)
{
    dtm->controlsXml +=
        u"<FdtBitEnumeratedControl tag='94'><BitEnumerator value='4' label='Busy'/></FdtBitEnumeratedControl>";
    dtm->values[u"94"] = u"value='4' available='0'";
    Open();
    const QCheckBox& box = *Find<QCheckBox>();
    EXPECT_FALSE(box.isChecked());
    dtm->values[u"94"] = u"value='4'";
    Notify({{DtmNotification::ValueReceived, u"94"}, {DtmNotification::ValueReceived, u"19"}});
    EXPECT_TRUE(box.isChecked());

    dtm->values[u"94"] = u"value='4' available='0'";
    Enter(Field<QLineEdit>(u"busyretrycount"), "7");
    EXPECT_TRUE(box.isChecked());
    Notify({{DtmNotification::ValueReceived, u"94"}}); // The read failed.
    EXPECT_FALSE(box.isChecked());
}

// Timers send these requests: one reads values that change on their own, the other repeats rejected requests.
TEST_F(OnlineControl, CanBeNotifiedOrClosedDuringPeriodicReads)
{
    dtm->items[u"CyclicTimeInterval"] = 10;
    const auto runDuringNextRead = [this](const std::function<void()>& work) {
        bool hasRun = false;
        dtm->onCall = [&] {
            if (!std::exchange(hasRun, true)) work();
        };
        EXPECT_TRUE(QTest::qWaitFor([&] { return hasRun; }));
        dtm->onCall = [] {};
    };
    for (const bool acceptsReads : {true, false}) {
        dtm->acceptsReads = acceptsReads;
        dtm->values[u"19"] = dtm->values[u"20"] = acceptsReads ? u"value='3' refreshing='1'" : u"value='3'";
        Open();
        runDuringNextRead(
            [this] { control.As<IUpdateUI>()->UpdateUI(DtmNotification::UploadHasEnded, Variant(u"").Get()); });
        runDuringNextRead([this] {
            Close();
            MessageLoop::DispatchPendingMessages(); // Releases the DTM's reference to the control.
        });
    }
}

TEST_F(OnlineControl, CanBeClosedDuringARequestOfTheEventLog)
{
    dtm->eventLogType = 2;
    Open();
    auto* tree = Find<CNavigationArea>();
    tree->setCurrentItem(tree->topLevelItem(1));
    Notify({{DtmNotification::EventLogRead, u"<EventLog logEventNumber='5'/>"}});
    const QPointer<QWidget> page = tree;
    dtm->onCall = [this] { delete widget; };
    Click(Button("Acknowledge"));
    dtm->onCall = [] {};
    EXPECT_TRUE(QTest::qWaitFor([&] { return !page; }));
}

TEST_F(OnlineControl, ShowsTheEventLogWithThreeButtons)
{
    dtm->eventLogType = 2;
    Open();
    auto* tree = Find<CNavigationArea>();
    tree->setCurrentItem(tree->topLevelItem(1));
    const char* const c_names[] = {"Reset", "Acknowledge", "Clear All"};
    for (int i = 0; i < 3; ++i) {
        const auto& button = Button(c_names[i]);
        EXPECT_EQ(GeometryOnPage(button), QRect(109 + 134 * i, 271, 122, 33));
        EXPECT_FALSE(button.isEnabled());
    }
    const auto fields = [&] {
        QString texts;
        for (const QLineEdit* field : FindAll<QLineEdit>())
            if (field->isVisible()) texts += field->text() + "|";
        return texts;
    };
    Notify({{DtmNotification::EventLogRead,
             u"<EventLog logEventNumber='5' numberOfEvents='2' time='1' loopNumber='3' logText='Pump'/>"}});
    EXPECT_EQ(fields(), "2|5|1|3|Pump|");
    Click(Button("Acknowledge"));
    // A click disables the buttons until the DTM responds. Even an invalid response must enable the buttons again.
    for (const char16_t* answer : {u"", u"<EventLog logEventNumber='256' numberOfEvents='9'/>", u"<EventLog/>"}) {
        EXPECT_FALSE(Button("Clear All").isEnabled());
        Notify({{DtmNotification::EventLogRead, answer}});
        EXPECT_EQ(fields(), "2|5|1|3|Pump|");
        EXPECT_TRUE(Button("Clear All").isEnabled());
        Click(Button("Clear All"));
    }
    EXPECT_EQ(dtm->logRequests, u"0 5 17 17 17 ");

    dtm->acceptsLogRequests = false; // A rejected request must not disable the buttons.
    // The event log must be requested again after a reset, but not after a value changes.
    Notify({{DtmNotification::ResetHasEnded, u""}, {DtmNotification::ObservedValueChanged, u""}});
    EXPECT_EQ(dtm->logRequests, u"0 5 17 17 17 0 ");
    EXPECT_TRUE(Button("Clear All").isEnabled());
}
