// Tests the pages of the online user interface. The tests act as the user, and check which commands the multiplexer
// receives.
#include "common/PackedASCII.h"
#include "fdt/DtmNotification.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/IUpdateUI.h"
#include "fdt/UserInterfaces.h"
#include "tests/ui/DtmWithMethodButtons.h"
#include "tests/ui/OnlinePages.h"
#include "ui/framework/controls/FdtImageControl.h"
#include "ui/framework/views/ApplicationViewBase.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QToolButton>
#include <QToolTip>
#include <QTreeWidgetItemIterator>

using namespace HartCommand;

// WriteRetryCounts carries both counts, so a change to one field also sends the value of the
// other. With 1 and 2 stored, entering 3 in the first field sends 0302, and the page then reads
// the configuration again.
TEST_F(OnlinePages, ShowAndChangeNumbers)
{
    OpenWithSettings({{WriteRetryCounts, {1, 2}}});
    EXPECT_TRUE(Find<QLabel>("Zorvik KX20 Multiplexer"));
    EXPECT_TRUE(Find<QLabel>("Zorvik"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<QLabel>("Connected"); }));

    SelectPage(u"conn_settings_menu");
    auto& busy = Field<QLineEdit>(u"busyretrycount");
    const auto& communication = Field<QLineEdit>(u"commretrycount");
    EXPECT_TRUE(QTest::qWaitFor([&] { return busy.text() == "1" && communication.text() == "2"; }));
    SavePicture("connection settings");
    plant.TakeExchanges();
    Enter(busy, "3");
    ExpectSent({{WriteRetryCounts, "0302"}, {ReadMuxConfiguration}});

    Click(Button("Close"));
    // The Close button only asks the frame to close the window. The widget stays alive until the
    // test deletes it.
    frame->WaitForCall(u"CloseActiveXControlRequest(window 1");
    EXPECT_FALSE(frame->CloseControl(u"window 1")); // The window has already been closed.
    delete widget;
}

TEST_F(OnlinePages, ShowPicturesListsAndCheckBoxes)
{
    // The flags 5 are 101 in binary, so the first and third check boxes must be checked and the
    // second one must not be.
    plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, 7}, .flags = 5});
    OpenWithSettings({{WriteScanCommand, {3}}});
    EXPECT_TRUE(Find<CFdtImageControl>());

    SelectPage(u"conn_settings_menu");
    auto& list = Field<QComboBox>(u"scancommand");
    EXPECT_TRUE(QTest::qWaitFor([&] { return list.currentText() == "3: loop current and all dynamic variables"; }));
    plant.TakeExchanges();
    Click(list);
    // Typing 2 in the open list moves to the entry whose text starts with that digit, and Return
    // chooses it. The digit is also the value sent, 02.
    QTest::keyClicks(list.view(), "2");
    QTest::keyClick(list.view(), Qt::Key_Return);
    ExpectSent({{WriteScanCommand, "02"}, {ReadMuxConfiguration}});

    SelectPage(u"dev_data_menu");
    const std::vector<QCheckBox*> flags = FindAll<QCheckBox>();
    const auto areShown = [&] { return flags[0]->isChecked() && !flags[1]->isChecked() && flags[2]->isChecked(); };
    ASSERT_EQ(flags.size(), 3u);
    EXPECT_TRUE(QTest::qWaitFor(areShown));
    // The check boxes only display what was read. A click on each of them must leave all three as
    // they were.
    for (QCheckBox* flag : flags)
        Click(*flag);
    EXPECT_TRUE(areShown());
    SavePicture("device data");
}

TEST_F(OnlinePages, ShowTheProgressOfTheMultiplexerChecksFirst)
{
    parent->SetCallListener([this](const PeerCall& call) { // Holds back the first response to keep the progress at 0 %.
        if (call.method == u"TransactionRequest") parent->SetResponseTiming(ResponseTiming::OnDemand);
    });
    // The listener above must be in place before this call, or the first request could be answered
    // and the progress would move on.
    GoOnline();
    OpenWindow(c_onlineControlProgId, c_onlineFunctionId);
    auto* tree = Find<CNavigationArea>();
    EXPECT_FALSE(tree->isVisible());
    EXPECT_FALSE(Find<QToolButton>()->isVisible());
    auto* text = FindVisible<QLabel>(Translate(u"ONLINE_CONSISTENCY_LOADING"));
    auto* bar = Find<QProgressBar>();
    ASSERT_TRUE(text);
    EXPECT_EQ(bar->value(), 0);
    Resize(600, 70 + 400 + 46 + 22); // The heights of the title, the view, the buttons and the status bar.
    // Handles the pending layout events. Without this, the picture and the geometry checks could
    // still see the old size.
    QTest::qWait(0);
    SavePicture("progress");
    // Both have a margin of 20 on either side, 600 - 2 * 20 = 560, and the bar starts where the
    // text ends, 170 + 20 = 190.
    EXPECT_EQ(text->geometry(), QRect(20, 170, 560, 20));
    EXPECT_EQ(bar->geometry(), QRect(20, 190, 560, 20));

    bool isTreeShownEarly = false; // The tree must stay hidden until all checks are done.
    const auto checkTree = [&] { isTreeShownEarly |= tree->isVisible() && bar->value() < 100; };
    // Looks at the tree each time the bar moves. This must be connected before the held request is
    // answered, or the first changes would be missed.
    QObject::connect(bar, &QProgressBar::valueChanged, checkTree);
    // Replace the listener before the requests continue. Otherwise the next TransactionRequest
    // would switch the timing back to OnDemand and the checks would stop again.
    parent->SetCallListener([](const PeerCall&) {});
    parent->SetResponseTiming(ResponseTiming::AfterReturn);
    EXPECT_TRUE(parent->RespondToOldestRequest());
    WaitForTree();
    EXPECT_FALSE(isTreeShownEarly);
    QTest::qWait(0);
    SavePicture("first page");

    QString entries;
    for (QTreeWidgetItemIterator item(tree); *item; ++item) {
        for (const QTreeWidgetItem* above = (*item)->parent(); above; above = above->parent())
            entries += "  ";
        entries += (*item)->text(0) + "\n";
    }
    EXPECT_EQ(entries, Translate(u"online_par_menu") + "\n  " + Translate(u"dev_data_menu") + "\n  " +
                           Translate(u"conn_settings_menu") + "\n    " + Translate(u"more_conn_settings_menu") +
                           "\n  " + Translate(u"command_48_menu") + "\n  " + Translate(u"hart_port_menu") +
                           "\nRead Event Log\n");
    EXPECT_EQ(tree->currentItem()->text(0), Translate(u"online_par_menu"));
    EXPECT_TRUE(tree->hasFocus());
    EXPECT_TRUE(FindVisible<QLabel>(Translate(u"online_par_menu")));

    const std::vector<QToolButton*> tools = FindAll<QToolButton>();
    ASSERT_EQ(tools.size(), 2u);
    EXPECT_TRUE(tools[0]->isVisible());
    Click(*tools[0]);
    EXPECT_FALSE(tree->isVisible());
    Click(*tools[0]);
    EXPECT_TRUE(tree->isVisible());
    Click(*tools[1]);
    EXPECT_NE(frame->WaitForCall(u"OnPrint(T1").arguments[1].find(u"functionId=\"3\""), Text::npos);
}

// Takes the same fields through a first read, valid and invalid entries, and a read that fails.
// The steps build on each other: values sent later contain the ones entered earlier.
TEST_F(OnlinePages, LockValuesUntilTheyAreRead)
{
    OpenWithSettings({{WriteMasterType, {1}},
                      {WriteScanMode, {1}},
                      {WriteSearchAlgorithm, {2}},
                      {WriteScanCommand, {3}},
                      {WriteRetryCounts, {3, 2}}});
    SelectPage(u"conn_settings_menu");
    auto& master = Field<QComboBox>(u"gender");
    auto& scan = Field<QComboBox>(u"scanmode");
    auto& busy = Field<QLineEdit>(u"busyretrycount");
    const auto& communication = Field<QLineEdit>(u"commretrycount");
    // Check this right after the page is selected. Once the event loop runs, the response can
    // arrive and unlock the fields.
    EXPECT_FALSE(IsUnlocked(master) || IsUnlocked(busy));
    ExpectSent({{ReadMuxConfiguration}});
    WaitUntilUnlocked(communication);
    EXPECT_EQ(master.currentText(), Translate(u"gender_1_EnumDescr"));
    EXPECT_EQ(scan.currentText(), Translate(u"scanmode_1_EnumDescr"));
    EXPECT_EQ(Field<QComboBox>(u"searchalgorithm").currentText(), Translate(u"searchalgorithm_2_EnumDescr"));
    EXPECT_EQ(Field<QComboBox>(u"scancommand").currentText(), Translate(u"scancommand_3_EnumDescr"));
    EXPECT_EQ(busy.text(), "3");
    EXPECT_EQ(communication.text(), "2");
    SavePicture("connection settings");

    Enter(busy, "4");
    EXPECT_TRUE(IsUnlocked(busy)); // The field stays usable while the DTM reads the value again.
    ExpectSent({{WriteRetryCounts, "0402"}, {ReadMuxConfiguration}});

    // The field swallows the letter, so the text stays 4. The 9 further down is treated
    // differently: it can be typed, and only its range is refused.
    Type(busy, "x");
    EXPECT_EQ(busy.text(), "4");
    // Clears any selection first, so that the one checked below can only come from Ctrl+A. The
    // shortcut must work although the field refuses letters.
    busy.deselect();
    QTest::keyClick(&busy, Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(busy.selectedText(), "4");
    Type(busy, "9"); // Invalid, so it is not sent and the old value is restored.
    EXPECT_TRUE(HasIconWithTooltip("Numeric value must be within 0 and 5"));
    QTest::keyClick(&busy, Qt::Key_Return);
    ExpectSent({{ReadMuxConfiguration}});
    EXPECT_EQ(busy.text(), "4");

    master.setFocus();
    QTest::keyClick(&master, Qt::Key_Up);
    ExpectSent({{WriteMasterType, "00"}, {ReadMuxConfiguration}});
    EXPECT_EQ(master.currentText(), Translate(u"gender_0_EnumDescr"));

    Type(busy, "2"); // Clicking elsewhere commits the value.
    // The press does two things: busy loses the focus and sends its 2 together with the unchanged
    // 2 of the other field, and the list of scan opens. Sending the value must not keep the list
    // from opening.
    QTest::mousePress(&scan, Qt::LeftButton);
    ExpectSent({{WriteRetryCounts, "0202"}, {ReadMuxConfiguration}});
    EXPECT_TRUE(scan.view()->isVisible());
    QTest::keyClick(scan.view(), Qt::Key_Escape);

    // From here on, the multiplexer answers the read with 5 and no data instead of the
    // configuration. The page reads its values when it is shown, hence the change to another page
    // and back.
    plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration, Multiplexer::Response{5, 0, {}});
    SelectPage(u"dev_data_menu");
    SelectPage(u"conn_settings_menu");
    // The list type is spelled out because the two pointers have different types, from which the
    // loop could not deduce a common one.
    for (QWidget* input : std::initializer_list<QWidget*>{&busy, &master}) {
        const auto& row = dynamic_cast<const CFdtControlBase&>(*input->parentWidget());
        EXPECT_TRUE(QTest::qWaitFor([&] { return row.GetState() == CFdtControlBase::NotAvailable; }));
        EXPECT_FALSE(IsUnlocked(*input));
    }
}

// Whenever the user enters a value, the DTM reads all values on the page again. Even if this fails, the fields must
// stay unlocked.
TEST_F(OnlinePages, StayUnlockedWhenAValueCannotBeReadAgain)
{
    OpenWithSettings({{WriteRetryCounts, {1, 2}}});
    SelectPage(u"conn_settings_menu");
    auto& communication = Field<QLineEdit>(u"commretrycount");
    const auto& row = dynamic_cast<const CFdtControlBase&>(*communication.parentWidget());
    WaitUntilUnlocked(communication);
    ExpectSent({{ReadMuxConfiguration}});
    // Set this only after the first read has succeeded. A field that has not been read yet is
    // locked, and the test needs unlocked ones.
    plant.SetResponse(Multiplexer::c_self, ReadMuxConfiguration, Multiplexer::Response{0x88}, 1);
    Enter(Field<QLineEdit>(u"busyretrycount"), "3");
    // Types without Return, so the entry is still unsent when the failing read ends. It must
    // survive: Return then sends 0304, the 3 from the first entry with this 4.
    Type(communication, "4");
    EXPECT_TRUE(QTest::qWaitFor([&] { return row.GetState() == CFdtControlBase::NotAvailable; }));
    QTest::keyClick(&communication, Qt::Key_Return);
    ExpectSent(
        {{WriteRetryCounts, "0302"}, {ReadMuxConfiguration}, {WriteRetryCounts, "0304"}, {ReadMuxConfiguration}});
}

// The input fields start 248 from the left edge, whatever their kind. On the settings page the
// rows are 40 apart: the four lists are at 48, 88, 128 and 168, and the two number fields continue
// at 208 and 248.
TEST_F(OnlinePages, HaveTheirFieldsInOneColumn)
{
    OpenWithSettings({});
    EXPECT_EQ(GeometryOnPage(*Find<CFdtImageControl>()), QRect(22, 48, 480, 320));

    SelectPage(u"conn_settings_menu");
    constexpr ParameterName c_lists[] = {u"gender", u"scanmode", u"searchalgorithm", u"scancommand"};
    for (int top = 48; const ParameterName list : c_lists) {
        EXPECT_EQ(GeometryOnPage(Field<QComboBox>(list)).topLeft(), QPoint(248, top)) << ToUtf8(list.text);
        top += 40;
    }
    EXPECT_EQ(GeometryOnPage(Field<QLineEdit>(u"busyretrycount")), QRect(248, 208, 200, 24));
    EXPECT_EQ(GeometryOnPage(Field<QLineEdit>(u"commretrycount")), QRect(248, 248, 200, 24));

    SelectPage(u"dev_data_menu");
    EXPECT_EQ(GeometryOnPage(Field<QLineEdit>(u"date")), QRect(248, 248, 150, 28));

    SelectPage(u"Read Event Log");
    EXPECT_EQ(GeometryOnPage(Button(Translate(u"RELVIEW_RESET"))).topLeft(), QPoint(243, 271));
    EXPECT_EQ(GeometryOnPage(Button(Translate(u"RELVIEW_ACKNOWLEDGE"))), QRect(377, 271, 122, 33));
}

// One command carries the tag, the descriptor and the date, so each entry must send the other two
// along unchanged. The spaces that pad the stored texts must not get in the way of typing.
TEST_F(OnlinePages, LetTheUserAppendToATextThatIsPaddedWithSpaces)
{
    // Builds the 21 bytes of the command. The text must have 24 characters, 8 for the tag and 16
    // for the descriptor. Packed ASCII puts four characters into three bytes, which makes 18, and
    // the date adds three. Its year counts from 1900, so 124 means 2024.
    const auto packed = [](std::u16string_view tagAndDescriptor) {
        Bytes bytes = EncodeToPackedASCII(tagAndDescriptor);
        bytes.insert(bytes.end(), {7, 3, 124}); // 7 March 2024.
        return bytes;
    };
    const std::string longTag = "Tank farm north                 ";
    OpenWithSettings({{WriteTagDescriptorDate, packed(u"P-7                     ")},
                      {WriteLongTag, {longTag.begin(), longTag.end()}}});
    SelectPage(u"dev_data_menu");
    auto& tag = Field<QLineEdit>(u"tag");
    auto& descriptor = Field<QLineEdit>(u"descriptor");
    WaitUntilUnlocked(descriptor);
    // The stored descriptor is nothing but spaces. The typed text must start at its first
    // character and arrive in capitals, as packed ASCII has no lowercase letters.
    Click(descriptor);
    QTest::keyClicks(&descriptor, "pump");
    QTest::keyClick(&descriptor, Qt::Key_Return);
    EXPECT_EQ(WaitForRequest(WriteTagDescriptorDate), packed(u"P-7     PUMP            "));

    WaitUntilUnlocked(tag);
    tag.setFocus();
    // End must go behind the 7 and not behind the padding. Then 12 gives P-712, with three spaces
    // left to fill the eight characters.
    QTest::keyClick(&tag, Qt::Key_End);
    QTest::keyClicks(&tag, "12");
    QTest::keyClick(&tag, Qt::Key_Return);
    EXPECT_EQ(WaitForRequest(WriteTagDescriptorDate), packed(u"P-712   PUMP            "));

    WaitUntilUnlocked(descriptor);
    descriptor.setFocus();
    descriptor.selectAll();
    QTest::keyClick(&descriptor, Qt::Key_Delete);
    QTest::keyClick(&descriptor, Qt::Key_Return);
    EXPECT_EQ(WaitForRequest(WriteTagDescriptorDate), packed(u"P-712                   "));

    auto& name = Field<QLineEdit>(u"long_tag");
    WaitUntilUnlocked(name);
    name.setFocus();
    QTest::keyClick(&name, Qt::Key_End);
    // The tag has 15 visible characters and 17 spaces. The 11 typed ones take it to 26, so six
    // spaces must remain to fill the 32 bytes.
    QTest::keyClicks(&name, ", cabinet 4");
    QTest::keyClick(&name, Qt::Key_Return);
    const Bytes sent = WaitForRequest(WriteLongTag);
    EXPECT_EQ(std::string(sent.begin(), sent.end()), "Tank farm north, cabinet 4      ");
}

// If the user changes a value back while the new value is being sent, the DTM must send the old value again.
TEST_F(OnlinePages, SendTheOldValueWhenTheUserChangesItBack)
{
    OpenWithSettings({{WriteMasterType, {1}}, {WriteRetryCounts, {3, 2}}});
    SelectPage(u"conn_settings_menu");
    auto& busy = Field<QLineEdit>(u"busyretrycount");
    auto& master = Field<QComboBox>(u"gender");
    WaitUntilUnlocked(busy);
    WaitUntilUnlocked(master);
    ExpectSent({{ReadMuxConfiguration}});
    std::function<void()> changeBack;
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        // The request of ReadMuxConfiguration has no data, so it does not trigger the change, but
        // a write does. std::exchange empties changeBack before calling it, so the write that it
        // causes does not start it again.
        if (!each.request.empty() && changeBack) std::exchange(changeBack, {})();
    });

    // Returns to 3 while the 4 is being sent. The last value read is still 3 at that moment, yet
    // the field must not treat this entry as unchanged. Both writes come before the single read.
    changeBack = [&] { Enter(busy, "3"); };
    Enter(busy, "4");
    ExpectSent({{WriteRetryCounts, "0402"}, {WriteRetryCounts, "0302"}, {ReadMuxConfiguration}});

    changeBack = [&] { QTest::keyClick(&master, Qt::Key_Down); };
    master.setFocus();
    QTest::keyClick(&master, Qt::Key_Up);
    ExpectSent({{WriteMasterType, "00"}, {WriteMasterType, "01"}, {ReadMuxConfiguration}});
    // The listener refers to local variables of this test, so it must be removed before they go
    // out of scope.
    plant.SetExchangeListener({});
}

TEST_F(OnlinePages, RejectDatesThatTheMultiplexerCannotStore)
{
    // 18 bytes for the packed tag and descriptor, which stay zero here, and three for the date.
    Bytes tagDescriptorAndDate(21);
    std::ranges::copy(Bytes{7, 3, 124}, tagDescriptorAndDate.end() - 3);
    OpenWithSettings({{WriteTagDescriptorDate, tagDescriptorAndDate}});
    SelectPage(u"dev_data_menu");
    auto& date = Field<QLineEdit>(u"date");
    WaitUntilUnlocked(date);
    EXPECT_EQ(date.text(), "7 Mar 2024");
    plant.TakeExchanges();
    // The year is stored in one byte that counts from 1900, so this is one day before the first
    // date that fits.
    Enter(date, "31.12.1899");
    EXPECT_TRUE(HasIconWithTooltip(Translate(u"DATEPARAMETER_INVALID_DATE_FORMAT")));
    SavePicture("date");

    // The DTM has rejected the date. The date and its error must stay visible when the user enters a message, even
    // though the DTM then reads all values on the page again.
    auto& message = Field<QLineEdit>(u"message");
    WaitUntilUnlocked(message);
    // Writes the long tag to the multiplexer directly, without the DTM. The new text can reach the
    // page only through another read, so it shows when that read has taken place.
    plant.Exchange({.isLong = false, .bytes = {0}}, WriteLongTag, Bytes(32, 'A'));
    Enter(message, "PUMP 7");
    // Wait for the new long tag. By the time it appears, the DTM has also read the date again.
    EXPECT_TRUE(QTest::qWaitFor([&] { return Field<QLineEdit>(u"long_tag").text().startsWith('A'); }));
    EXPECT_TRUE(HasIconWithTooltip(Translate(u"DATEPARAMETER_INVALID_DATE_FORMAT")));
    EXPECT_EQ(date.text(), "31 Dec 1899");

    Enter(date, "9.3.2024");
    std::ranges::copy(Bytes{9, 3, 124}, tagDescriptorAndDate.end() - 3);
    // This is the first date that the multiplexer receives, so the rejected date was never sent.
    EXPECT_EQ(WaitForRequest(WriteTagDescriptorDate), tagDescriptorAndDate);
    EXPECT_FALSE(HasIconWithTooltip(Translate(u"DATEPARAMETER_INVALID_DATE_FORMAT")));

    // Leaving the page drops the rejected date. The field then shows the last one that was sent.
    Enter(date, "31.12.1899");
    SelectPage(u"conn_settings_menu");
    SelectPage(u"dev_data_menu");
    EXPECT_EQ(date.text(), "9 Mar 2024");
}

TEST_F(OnlinePages, PollChangingValuesOnlyWhileTheyAreShown)
{
    const std::filesystem::path file = Settings::HomeFolder() / "installed/XML/DTMSettings.xml";
    const XmlDocument settings = LoadXmlFile(file).document;
    settings.SelectOne(u"//@TimeInterval").SetText(u"200");
    // The temporary stream closes the file at the end of the statement, so its content is complete
    // before the DTM is created and added.
    std::ofstream(file) << ToUtf8(settings.ToXml());
    frame->AddDtm({.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = parent});

    // The page shows the fourth of the 24 bytes in stx_self. The old responses are cleared first,
    // so that only the new one counts.
    const auto setFrameCount = [this](std::uint8_t messages) {
        Bytes counts(24);
        counts[3] = messages;
        plant.ClearResponses();
        plant.SetResponse(Multiplexer::c_self, ReadFrameCounts, Multiplexer::Response{0, 0, counts});
    };
    setFrameCount(7);
    OpenWithSettings({});
    SelectPage(u"hart_port_menu");
    const auto& requests = Field<QLineEdit>(u"stx_self");
    EXPECT_TRUE(QTest::qWaitFor([&] { return requests.text() == "7"; }));
    EXPECT_EQ(Field<QLineEdit>(u"burst_other").text(), "0");
    // Nothing is clicked after this. Only a repeated read can bring the 8 onto the page.
    setFrameCount(8);
    EXPECT_TRUE(QTest::qWaitFor([&] { return requests.text() == "8"; }));
    plant.TakeExchanges();
    SentCommandList sent;
    // Collects the commands on every pass, because TakeMultiplexerCommands removes what it
    // returns. The conditions can then look at everything sent so far.
    const auto waitUntil = [&](const auto& isComplete) {
        EXPECT_TRUE(QTest::qWaitFor([&] {
            std::ranges::move(TakeMultiplexerCommands(), std::back_inserter(sent));
            return isComplete();
        }));
    };
    waitUntil([&] { return sent.size() >= 2; });
    // How many reads fit into the wait depends on timing, so the expected list is made as long as
    // the actual one.
    EXPECT_EQ(sent, SentCommandList(sent.size(), {ReadFrameCounts}));

    SelectPage(u"online_par_menu"); // Hides the frame counts. The DTM must then stop reading them.
    // Wait until the last read of the frame counts has finished. The DTM handles one request at a time, so request the
    // event log and wait for the ReadEventLog command.
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->ReadEventLog(0, &isAccepted);
    waitUntil([&] { return sent.back().command == ReadEventLog; });
    QTest::qWait(500);
    EXPECT_EQ(TakeMultiplexerCommands(), SentCommandList{});
}

TEST_F(OnlinePages, ShowTheEventLog)
{
    plant.AddEvent({.number = 3, .time = 32000, .loop = 2, .text = "Pump"});
    OpenWithSettings({});
    const auto shows = [&](const QStringList& texts) {
        QStringList shown;
        for (const QLineEdit* field : FindAll<QLineEdit>())
            if (field->isVisible()) shown.append(field->text());
        return shown == texts;
    };
    SelectPage(u"Read Event Log");
    auto& reset = Button(Translate(u"RELVIEW_RESET"));
    auto& acknowledge = Button(Translate(u"RELVIEW_ACKNOWLEDGE"));
    EXPECT_FALSE(reset.isEnabled() || acknowledge.isEnabled());
    ExpectSent({{ReadEventLog, "00"}});
    WaitUntilUnlocked(acknowledge);
    // The event's number 3, its loop 2 and its text appear as they are, whereas its time of 32000
    // is shown as 1.
    EXPECT_TRUE(shows({"1", "3", "1", "2", "Pump"}));
    SavePicture("event log");
    Resize(1100, 700);
    QTest::qWait(0);
    SavePicture("event log, large");

    acknowledge.setFocus();
    QTest::keyClick(&acknowledge, Qt::Key_Space);
    EXPECT_FALSE(acknowledge.isEnabled());
    // The byte sent with ReadEventLog is 0 for a plain read. To acknowledge an event, it is the
    // event's number, here 3.
    ExpectSent({{ReadEventLog, "03"}});
    WaitUntilUnlocked(acknowledge);
    // Qt takes the focus away from a button that is disabled, so the page must give it back.
    EXPECT_TRUE(acknowledge.hasFocus());
    EXPECT_TRUE(shows({"0", "0", "", "0", ""}));

    plant.SetTaskDuration(ResetDevice, 1);
    Click(reset);
    SelectPage(u"online_par_menu"); // Hides the event log. The DTM must still read it after the reset.
    SentCommandList sent;
    const auto hasRead = [&] {
        std::ranges::move(TakeMultiplexerCommands(), std::back_inserter(sent));
        return std::ranges::find(sent, SentCommand{ReadEventLog, "00"}) != sent.end();
    };
    // Allows 20 seconds in place of Qt's default of 5, which leaves time for the reset. The
    // assertion also ensures that front() below has an element.
    ASSERT_TRUE(QTest::qWaitFor(hasRead, 20000));
    EXPECT_EQ(sent.front(), SentCommand{ResetDevice});
    SelectPage(u"Read Event Log");
    WaitUntilUnlocked(reset);
}

// The DTM rejects requests while its queue is full. The user interface must then repeat the request.
TEST_F(OnlinePages, AreReadLaterIfTheRequestQueueIsFull)
{
    OpenWithSettings({{WriteRetryCounts, {3, 2}}});
    const auto setQueueLimit = [&](std::int32_t requests) {
        VARIANT_BOOL isSet = VARIANT_FALSE;
        frame->GetEntry(u"T1").dtm.As<IDTMBaseServices>()->SetItem(Bstr(u"MaxNumberOfWorkerQueueItems").Get(),
                                                                   Variant::FromInteger(VT_INT, requests), &isSet);
        EXPECT_EQ(isSet, VARIANT_TRUE);
    };
    setQueueLimit(0);
    SelectPage(u"conn_settings_menu");
    auto& retries = Field<QLineEdit>(u"busyretrycount");
    EXPECT_FALSE(IsUnlocked(retries));
    // The page is not selected again after the limit is raised. The field can therefore only be
    // unlocked by a request that the user interface repeats by itself.
    setQueueLimit(20);
    WaitUntilUnlocked(retries);
    EXPECT_EQ(retries.text(), "3");
}

TEST_F(OnlinePages, ShowAMethodThatTheFrameStarts)
{
    GoOnline();
    OpenWindow(c_onlineControlProgId, c_onlineFunctionId);
    const auto methods = frame->GetEntry(u"T1").dtm.As<IMethodInteraction>();
    const auto start = [&] {
        VARIANT_BOOL isStarted = VARIANT_FALSE;
        methods->StartMethod(Bstr(c_onlineControlProgId).Get(), Bstr(u"write_mux_mode").Get(), &isStarted);
        EXPECT_EQ(isStarted, VARIANT_TRUE);
    };
    start(); // The OK button appears once the user interface has checked the multiplexer.
    Click(Button(Translate(u"METHOD_LABEL_OK")));
    WaitForTree();

    SelectPage(u"conn_settings_menu");
    const auto& retries = Field<QLineEdit>(u"busyretrycount");
    start();
    auto& ok = Button(Translate(u"METHOD_LABEL_OK"));
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    plant.TakeExchanges();
    Click(ok);
    EXPECT_TRUE(QTest::qWaitFor([&] { return retries.isVisible() && Find<CNavigationArea>()->isVisible(); }));
    EXPECT_EQ(TakeMultiplexerCommands().front(), (SentCommand{WriteMuxMode, "01"}));

    start();
    // The button itself is not used. Looking it up makes sure that the method is waiting for the
    // user when the window is deleted.
    Button(Translate(u"METHOD_LABEL_OK"));
    plant.TakeExchanges();
    delete widget;
    // Deleting the window must abort the method. Otherwise, the method would block the request below.
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->ReadEventLog(0, &isAccepted);
    ExpectSent({{ReadEventLog, "00"}});
}

// The 1 is typed without Return and the method is cancelled, so nothing may be written. The page
// only reads its values again, which brings back the 3.
TEST_F(OnlinePages, DiscardAnUnfinishedEntryWhenAMethodStarts)
{
    OpenWithSettings({{WriteRetryCounts, {3, 2}}});
    SelectPage(u"conn_settings_menu");
    auto& retries = Field<QLineEdit>(u"busyretrycount");
    WaitUntilUnlocked(retries);
    plant.TakeExchanges();
    Type(retries, "1");
    VARIANT_BOOL isStarted = VARIANT_FALSE;
    frame->GetEntry(u"T1").dtm.As<IMethodInteraction>()->StartMethod(Bstr(c_onlineControlProgId).Get(),
                                                                     Bstr(u"write_mux_mode").Get(), &isStarted);
    Click(Button(Translate(u"METHOD_LABEL_CANCEL")));
    ExpectSent({{ReadMuxConfiguration}});
    WaitUntilUnlocked(retries);
    EXPECT_EQ(retries.text(), "3");
}

// Opens the window with a DTM that adds buttons for two methods, and closes it after each test. A
// test must end its method itself, because the window refuses to close while one is running.
struct OnlineMethods : OnlinePages
{
    OnlineMethods()
    {
        // A reference into the frame's entry, so assigning to it changes the DTM that the frame
        // uses for the window. GoOnline must come first, while the entry still holds the real DTM.
        ComPtr<IUnknown>& frameDtm = frame->GetEntry(u"T1").dtm;
        GoOnline();
        // The window must use `dtmWithButtons`, but this DTM rejects calls from the frame application. So replace the
        // frame application's DTM only while the window opens.
        const ComPtr<IUnknown> realDtm = std::exchange(frameDtm, static_cast<IDtm*>(&dtmWithButtons));
        control = OpenWindow(c_onlineControlProgId, c_onlineFunctionId).As<IDtmActiveXControl>();
        // Put the real DTM back before waiting for the tree, since calls that the frame makes in
        // the meantime would be rejected otherwise.
        frameDtm = realDtm;
        WaitForTree();
    }
    // The body runs before the members are destroyed, so the window is gone before dtmWithButtons,
    // which it uses.
    ~OnlineMethods() override
    {
        EXPECT_TRUE(frame->CloseControl(u"window 1"));
        delete widget;
    }

    DtmWithMethodButtons dtmWithButtons{frame->GetEntry(u"T1").dtm, 50001, {u"write_mux_mode", u"rebuild_loop"}};
    ComPtr<IDtmActiveXControl> control;
};

TEST_F(OnlineMethods, HideTheNavigationAndKeepTheWindowOpenUntilTheyEnd)
{
    const QString ok = Translate(u"METHOD_LABEL_OK"), cancel = Translate(u"METHOD_LABEL_CANCEL");
    auto* tree = Find<CNavigationArea>();
    const auto& close = Button(Translate(u"BUTTON_CLOSE"));
    auto& start = Button(Translate(u"write_mux_mode_Label"));
    Click(start);
    EXPECT_TRUE(Button(ok).hasFocus());
    QTest::qWait(0);
    SavePicture("method");
    EXPECT_FALSE(tree->isVisible() || Find<QToolButton>()->isVisible() || close.isEnabled());
    const auto* title = FindVisible<QLabel>(Translate(u"write_mux_mode_Label"));
    const auto* text =
        FindVisible<QLabel>(Translate(u"write_mux_mode_Help") + "\n\n" + Translate(u"METHOD_START_SCREEN_NOTE"));
    ASSERT_TRUE(title && text);
    EXPECT_EQ(GeometryOnPage(*title).topLeft(), QPoint(22, 20));
    EXPECT_EQ(GeometryOnPage(*text), QRect(22, 48, 400, 100));
    EXPECT_EQ(GeometryOnPage(Button(ok)), QRect(22, 156, 180, 28));
    EXPECT_EQ(GeometryOnPage(Button(cancel)), QRect(224, 156, 180, 28));
    Click(Button(ok));
    ExpectSent({{WriteMuxMode, "01"}});
    // Close is locked while a method runs, so its unlocking marks the end of the method.
    WaitUntilUnlocked(close);
    EXPECT_TRUE(start.isVisible() && start.hasFocus() && tree->isVisible() && Find<QToolButton>()->isVisible());

    Click(start);
    EXPECT_TRUE(Button(ok).isEnabled());
    frame->TakeCalls();
    // Starts as true, so that the false checked below must come from the control. The call itself
    // succeeds, and the refusal is only in this value.
    VARIANT_BOOL canClose = VARIANT_TRUE;
    EXPECT_EQ(control->PrepareToRelease(&canClose), S_OK);
    EXPECT_EQ(canClose, VARIANT_FALSE);
    EXPECT_NE(ToQt(frame->WaitForCall(u"UserDialog(T1").arguments[1]).indexOf(Translate(u"ONLINEUI_CANNOT_CLOSE_UI")),
              -1);
    // Losing the connection does not end the method. Its page stays usable, and Cancel must still
    // lead back, which also lets the fixture close the window.
    parent->AbortConnection();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FindVisible<QLabel>("Connected"); }));
    EXPECT_TRUE(Button(ok).isEnabled());
    Click(Button(cancel));
    EXPECT_TRUE(QTest::qWaitFor([&] { return start.isVisible(); }));
}

TEST_F(OnlineMethods, RejectInvalidEntries)
{
    const QString ok = Translate(u"METHOD_LABEL_OK"), cancel = Translate(u"METHOD_LABEL_CANCEL");
    Click(Button(Translate(u"rebuild_loop_Label")));
    Click(Button(ok));
    ASSERT_TRUE(QTest::qWaitFor([&] { return FindVisible<QLineEdit>(); }));
    QTest::qWait(0);
    SavePicture("input");
    auto* number = FindVisible<QLineEdit>(); // The only visible field.
    EXPECT_EQ(GeometryOnPage(*number).topLeft(), QPoint(248, 76));
    EXPECT_TRUE(number->hasFocus());
    EXPECT_EQ(number->selectedText(), "1");
    EXPECT_EQ(GeometryOnPage(Button(ok)).topLeft(), QPoint(22, 116));
    plant.TakeExchanges();

    // Empties the field. OK must then keep the page open, show a tooltip and send nothing.
    QTest::keyClick(number, Qt::Key_Delete);
    Click(Button(ok));
    EXPECT_TRUE(number->hasFocus());
    EXPECT_TRUE(QToolTip::text().contains(Translate(u"UI_TEXT_22")));
    EXPECT_EQ(TakeMultiplexerCommands(), SentCommandList{});
    QTest::keyClicks(number, "3");
    Click(Button(ok));
    // The entered 3 is sent as 02, one less than the user sees.
    ExpectSent({{SearchLoopForInstruments, "0200"}});

    // A click on Cancel must work even if the page's countdown changes between press and release.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FindVisible<QLineEdit>(); }));
    auto& button = Button(cancel);
    SavePicture("delay");
    const auto remaining = [&] {
        for (const QLabel* each : FindAll<QLabel>())
            if (each->text().contains("Delay for")) return each->text();
        return QString();
    };
    const QString before = remaining();
    // Press and release are separate here because a click would leave no time for the countdown to
    // change in between.
    QTest::mousePress(&button, Qt::LeftButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return remaining() != before; }));
    QTest::mouseRelease(&button, Qt::LeftButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));
}

TEST_F(OnlinePages, LockAllFieldsIfAnotherDeviceTypeIsConnected)
{
    plant.SetIdentity({.manufacturer = 1, .type = 2, .id = {5, 6, 7}});
    GoOnline();
    frame->TakeCalls();
    OpenWindow(c_onlineControlProgId, c_onlineFunctionId);
    WaitForTree();
    SelectPage(u"conn_settings_menu");
    frame->WaitForCall(u"UserDialog(T1");
    // Gives a second dialog time to appear. The wrong device must be reported only once, even
    // though a page has been selected since.
    QTest::qWait(50);
    EXPECT_EQ(Count(frame->TakeCalls(), u"UserDialog"), 1);
    EXPECT_FALSE(IsUnlocked(Field<QComboBox>(u"gender")) || IsUnlocked(Field<QLineEdit>(u"busyretrycount")));
}

TEST_F(OnlinePages, LimitTheNumberOfCachedViews)
{
    const auto control = OpenWithSettings({}).As<IUpdateUI>();
    auto* tree = Find<CNavigationArea>();
    for (QTreeWidgetItemIterator item(tree); *item; ++item)
        tree->setCurrentItem(*item);
    const std::size_t allViews = FindAll<CApplicationViewBase>().size();
    // Uses only two pages, so that the views of the others go unused for longer and longer and
    // drop out of the cache.
    for (int i = 0; i < 10; ++i)
        for (const char16_t* page : {u"dev_data_menu", u"conn_settings_menu"})
            SelectPage(page);
    EXPECT_EQ(FindAll<CApplicationViewBase>().size(), allViews - 4); // The other four pages have been removed.
    SelectPage(u"Read Event Log");
    WaitUntilUnlocked(Button(Translate(u"RELVIEW_ACKNOWLEDGE")));

    frame->TakeCalls();
    // The progress page covers the event log until the upload ends. As it ends with an error, one
    // dialog must report this, and the page shown before must return.
    control->UpdateUI(DtmNotification::ConsistencyUploadStarts, Variant(u"").Get());
    EXPECT_TRUE(FindVisible<QLabel>(Translate(u"ONLINE_CONSISTENCY_START")));
    control->UpdateUI(DtmNotification::ConsistencyUploadHasEnded, Variant(u"error").Get());
    EXPECT_EQ(Count(frame->TakeCalls(), u"UserDialog"), 1);
    EXPECT_TRUE(tree->isVisible());
    EXPECT_TRUE(FindVisible<QPushButton>(Translate(u"RELVIEW_ACKNOWLEDGE")));
}
