// Tests the list of instruments connected to the multiplexer.
#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "tests/ui/InstalledControl.h"
#include "tests/ui/LibraryControl.h"

#include <QHeaderView>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QTreeWidget>

namespace {

// Returns the text of each row from top to bottom, for example "5 TEST1234 Brelm".
std::vector<std::string> RowsOf(const QTreeWidget& list, int columns = 3)
{
    std::vector<std::string> rows;
    for (int i = 0; i < list.topLevelItemCount(); ++i) {
        QStringList texts;
        for (int column = 0; column < columns; ++column)
            texts.push_back(list.topLevelItem(i)->text(column));
        rows.push_back(texts.join(' ').toStdString());
    }
    return rows;
}

// Tests the list together with the installed DTM and the simulated multiplexer, whereas
// InstrumentListControl opens the control with an InstrumentDtm whose answers the test chooses.
struct InstrumentList : InstalledControl
{
    InstrumentList() { clock.emplace(); } // With simulated time, the tests do not wait for the multiplexer.

    void OpenList()
    {
        GoOnline();
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        // Allows dialogs before the window opens. Without this permission, a refresh would not
        // show the progress dialog that these tests use.
        frame->GetEntry(u"T1").dtm.As<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isAccepted);
        Resize(639, 423);
        OpenWindow(c_instrumentListControlProgId, c_instrumentListFunctionId);
        EXPECT_EQ(widget->sizeHint(), window->size());
        list = Find<QTreeWidget>(1); // The first tree is the navigation area.
        refreshButton = Find<QPushButton>("Refresh");
    }

    // Both pointers are set by OpenList and refer to parts of the widget, so they must not be used
    // after the widget has been deleted.
    QTreeWidget* list = nullptr;
    QPushButton* refreshButton = nullptr;
};

// A DTM with three instruments. Tests can make it reject a refresh.
class InstrumentDtm final : public SmallDtm<ITavrelAccess>
{
public:
    // The values tell the sort orders apart. As numbers the channels sort as 1, 2, 10, but as text
    // they would sort as 1, 10, 2. The tags and manufacturers mix upper and lower case, so a sort
    // by character codes would put B before a.
    Text instruments = u"<InstrumentList><Instrument Channel='2' TAG='c' Manufacturer='M1'/>"
                       u"<Instrument Channel='10' TAG='B' Manufacturer='m0'/>"
                       u"<Instrument Channel='1' TAG='a' Manufacturer='M2'/></InstrumentList>";
    // The control asks for this again when a refresh starts, so a test may change it while the
    // window is open.
    bool hasDialogs = true;
    bool acceptsRefresh = true;
    int cancelCount = 0;

private:
    HRESULT OpenOnlineHelp(BSTR) override { return S_OK; }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* answer) override { return Answer(hasDialogs, answer); }
    HRESULT GetCachedInstrumentList(BSTR* list) override { return Answer(instruments, list); }
    HRESULT RefreshInstrumentList(VARIANT_BOOL* answer) override { return Answer(acceptsRefresh, answer); }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL* answer) override
    {
        ++cancelCount;
        return Answer(true, answer);
    }

    HRESULT SetDTMShortAddress(std::int16_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDTMShortAddress(std::int16_t*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ReadEventLog(std::uint8_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ResetMuxDevice(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsMuxKX10(VARIANT_BOOL*) override { return E_NOTIMPL; }
};

struct InstrumentListControl : LibraryControl
{
    // Fields of dtm that the window must see as it opens, such as info, have to be set before this
    // call.
    void OpenList()
    {
        ASSERT_EQ(Open(u"Pimbra.so", c_instrumentListControlProgId, dtm), S_OK);
        list = Find<QTreeWidget>(1);
        refreshButton = Find<QPushButton>("Refresh");
    }

    // The test holds its own reference, so the counters can still be read after the window has
    // been deleted.
    const ComPtr<InstrumentDtm> dtm = MakeObject<InstrumentDtm>();
    QTreeWidget* list = nullptr;
    QPushButton* refreshButton = nullptr;
};

} // namespace

TEST_F(InstrumentList, ShowsFoundInstrumentsAndKeepsThemAfterACancel)
{
    OpenList();
    EXPECT_EQ(RowsOf(*list), std::vector<std::string>());
    EXPECT_EQ(GeometryOnPage(*list).topLeft(), QPoint(11, 11));
    EXPECT_TRUE(list->hasFocus());
    // Each button is 100 wide and followed by a gap of 10: 309 + 100 + 10 = 419, then 529. The
    // last one ends at 629, which is 10 before the edge of the window of width 639.
    const std::pair<const char*, int> buttons[] = {{"Help", 309}, {"Refresh", 419}, {"Close", 529}};
    for (const auto& [text, left] : buttons)
        EXPECT_EQ(Find<QPushButton>(text)->geometry(), QRect(left, 9, 100, 28)) << text;

    std::vector<int> progress;
    // The function runs while the dialog is open, and the call returns once the dialog has closed.
    // The list of progress values is therefore complete when it is checked below.
    ClickAndUseDialog(*refreshButton, [&](QDialog& dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Refresh the Instrument List");
        QObject::connect(dialog.findChild<QProgressBar*>(), &QProgressBar::valueChanged, &dialog,
                         [&](int percent) { progress.push_back(percent); });
    });
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    // A single value would always count as sorted, so there must be at least two.
    EXPECT_GT(progress.size(), 1u);
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->topLevelItemCount() == 1; }));
    EXPECT_EQ(RowsOf(*list), std::vector<std::string>{"5 TEST1234 Brelm"});
    EXPECT_TRUE(refreshButton->isEnabled());
    EXPECT_EQ(window->focusWidget(), list);
    QTest::keyClick(list, Qt::Key_Down);
    EXPECT_TRUE(list->topLevelItem(0)->isSelected()); // The Down key must select the row even if it is the only one.
    SavePicture("instrument list");

    ClickAndUseDialog(*refreshButton, [&](QDialog& dialog) {
        // The user may still be holding down the Return key that opened the dialog. The key must not trigger the Cancel
        // button.
        QKeyEvent held(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
        // Sends the event directly because QTest::keyClick cannot mark a key press as an automatic
        // repeat.
        QApplication::sendEvent(dialog.findChild<QPushButton*>(), &held);
        EXPECT_NE(dialog.findChild<QLabel*>()->text(), "Canceling...");
        QTest::keyClick(&dialog, Qt::Key_Escape);
        EXPECT_EQ(dialog.findChild<QLabel*>()->text(), "Canceling...");
        EXPECT_FALSE(dialog.findChild<QPushButton*>()->isEnabled());
    });
    EXPECT_EQ(RowsOf(*list), std::vector<std::string>{"5 TEST1234 Brelm"});
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}

TEST_F(InstrumentList, ClosesItsDialogWhenTheCommunicationEnds)
{
    OpenList();
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    parent->SetResponseTiming(ResponseTiming::OnDemand);
    // This command stays unanswered, so the DTM still has work to finish when the frame asks it to
    // release the communication.
    ASSERT_TRUE(child->SendCommand(u"t1", HartCommand::ReadMeasurements));
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const auto dtm = frame->GetEntry(u"T1").dtm.As<IDtm>();
    ClickAndUseDialog(*refreshButton, [&](QDialog&) { dtm->PrepareToReleaseCommunication(&isAccepted); });
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    // Change the timing before answering the held request, so that any later one is answered
    // without help. The DTM can then finish its work and report that it is prepared.
    parent->SetResponseTiming(ResponseTiming::AfterReturn);
    parent->RespondToOldestRequest();
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    dtm->ReleaseCommunication(&isAccepted);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !refreshButton->isEnabled(); }));
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}

TEST_F(InstrumentList, CanBeClosedWhileItsDialogIsOpen)
{
    OpenList();
    // A QPointer becomes null when its object is destroyed, so the test can check for the deletion
    // without touching freed memory.
    const QPointer<QWidget> page = list;
    QPointer<QDialog> open;
    ClickAndUseDialog(*refreshButton, [&](QDialog& dialog) {
        open = &dialog;
        EXPECT_TRUE(frame->CloseControl(u"window 1"));
        EXPECT_FALSE(dialog.isVisible()); // The dialog closes before the window is deleted.
        delete widget;
    });
    EXPECT_FALSE(open);
    // The dialog is already gone here, but the list may be deleted a little later, so the test
    // waits for it.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !page; }));
    frame->ShutDownDtm(u"T1");
}

TEST_F(InstrumentListControl, IsSortedByTheColumnThatWasClicked)
{
    OpenList();
    const auto click = [&](int column) {
        const QHeaderView& header = *list->header();
        // Clicks 10 pixels to the right of the column's left edge and halfway down. The viewport
        // is the widget that receives the mouse events of a header.
        QTest::mouseClick(header.viewport(), Qt::LeftButton, {},
                          {header.sectionViewportPosition(column) + 10, header.height() / 2});
    };
    using Rows = std::vector<std::string>;
    enum Column : int
    {
        Channel,
        Tag,
        Manufacturer
    };
    EXPECT_EQ(RowsOf(*list, 1), (Rows{"2", "10", "1"}));

    // An up arrow must mark ascending order. Qt draws the up arrow for Qt::DescendingOrder.
    const struct
    {
        Column click;
        Rows channels;
        Qt::SortOrder arrow;
    } steps[] = {
        {Channel, {"1", "2", "10"}, Qt::DescendingOrder}, {Channel, {"10", "2", "1"}, Qt::AscendingOrder},
        {Tag, {"1", "10", "2"}, Qt::DescendingOrder},     {Manufacturer, {"10", "2", "1"}, Qt::DescendingOrder},
        {Channel, {"1", "2", "10"}, Qt::DescendingOrder},
    };
    // The first click on a column sorts it in ascending order, and a second one reverses this.
    // Returning to Channel after other columns starts with ascending order again.
    for (const auto& step : steps) {
        click(step.click);
        EXPECT_EQ(RowsOf(*list, 1), step.channels);
        EXPECT_EQ(list->header()->sortIndicatorSection(), step.click);
        EXPECT_EQ(list->header()->sortIndicatorOrder(), step.arrow);
    }
    SavePicture("sorted instruments");

    dtm->Notify(DtmNotification::NewInstrumentList, dtm->instruments);
    EXPECT_TRUE(QTest::qWaitFor([&] { return RowsOf(*list, 1) == Rows{"2", "10", "1"}; }));
    EXPECT_EQ(list->header()->sortIndicatorSection(), -1); // The new list is shown in the DTM's order.

    Text many =
        u"<InstrumentList><Instrument Channel='none' Manufacturer='Somebody with quite a long name, and Sons'/>";
    // Adds 256 rows, which makes 257 with the one above. The numbers in the tags go from 999 down
    // to 744 and have three digits throughout, so each tag has exactly 32 characters.
    for (int i = 1; i <= 256; ++i)
        many += u"<Instrument Channel='" + NumberToText(i) + u"' TAG='PUMP-" + NumberToText(1000 - i) +
                u" WITH ITS LONG TAG IN 32' Manufacturer='Brelm'/>";
    dtm->Notify(DtmNotification::NewInstrumentList, many + u"</InstrumentList>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->topLevelItemCount() == 257; }));
    // Clicks twice to see both ends. A channel that is not a number comes before the numbers in
    // ascending order and after them in descending order.
    click(Channel);
    EXPECT_EQ(RowsOf(*list, 1).front(), "none");
    click(Channel);
    EXPECT_EQ(RowsOf(*list, 1).back(), "none");
    SavePicture("many instruments");
    Resize(1000, 900);
    // The list keeps a margin of 11 on the left and on the right.
    EXPECT_EQ(list->width(), 1000 - 22);
    SavePicture("many instruments in a large window");
    Resize(300, 200);
    SavePicture("many instruments in a small window");
    Close();
}

TEST_F(InstrumentListControl, CanBeRefreshedAgainAfterARejectedRefresh)
{
    dtm->acceptsRefresh = false;
    OpenList();
    // A rejected refresh leaves the dialog open with its error until the user closes it.
    ClickAndUseDialog(*refreshButton, [&](QDialog& dialog) {
        EXPECT_EQ(dialog.findChild<QProgressBar*>()->value(), 99);
        EXPECT_EQ(dialog.findChild<QLabel*>()->text(), "Failed to refresh the Instrument List!");
        SavePicture("refused", &dialog);
        QTest::keyClick(&dialog, Qt::Key_Escape);
        EXPECT_FALSE(dialog.isVisible());
    });
    EXPECT_TRUE(refreshButton->isEnabled());

    dtm->hasDialogs = false;
    // With no dialog to show the error, the button must be usable right after the rejection.
    // Neither refresh was accepted, so there is nothing to cancel.
    Click(*refreshButton);
    EXPECT_TRUE(refreshButton->isEnabled());
    EXPECT_EQ(dtm->cancelCount, 0);
    Close();
}

TEST_F(InstrumentListControl, IsRefreshedWithoutADialogIfTheFrameForbidsDialogs)
{
    dtm->hasDialogs = false;
    OpenList();
    EXPECT_FALSE(Find<QPushButton>("Help")->isEnabled());
    Click(*refreshButton);
    EXPECT_FALSE(refreshButton->isEnabled());
    // Closing the window during a refresh must cancel the refresh as well as ask for the window to
    // be closed.
    Click(*Find<QPushButton>("Close"));
    EXPECT_EQ(dtm->cancelCount, 1);
    EXPECT_EQ(dtm->closeRequests.size(), 1u);
    // The refresh was cancelled, so the empty list in this notification must not replace the old list.
    dtm->Notify(DtmNotification::NewInstrumentList, u"");
    EXPECT_TRUE(QTest::qWaitFor([&] { return refreshButton->isEnabled(); }));
    EXPECT_EQ(list->topLevelItemCount(), 3);

    dtm->Notify(DtmNotification::DtmInfoChanged, u"<DTMInfo state='Running'/>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !refreshButton->isEnabled(); }));
    dtm->Notify(DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return refreshButton->isEnabled(); }));
    Click(*refreshButton);
    // This refresh is not cancelled, so the same empty notification now does replace the list. The
    // state changes without a notification of its own, so the control must ask the DTM for it
    // before it decides whether to unlock the button.
    dtm->info = u"<DTMInfo state='Running'/>";
    dtm->Notify(DtmNotification::NewInstrumentList, u"");
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->topLevelItemCount() == 0; }));
    EXPECT_FALSE(refreshButton->isEnabled());
    Close();
}

TEST_F(InstrumentListControl, CannotBeRefreshedWithObserverRights)
{
    dtm->info = u"<DTMInfo state='Online' userLevel='observer'/>";
    OpenList();
    EXPECT_FALSE(refreshButton->isEnabled());
    // The arrival of a new list must not unlock the button for an observer either.
    dtm->Notify(DtmNotification::NewInstrumentList, u"");
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->topLevelItemCount() == 0; }));
    EXPECT_FALSE(refreshButton->isEnabled());
    Close();
}

TEST_F(InstrumentListControl, CanBeRefreshedWhileTheDtmCanReachItsDevice)
{
    OpenList();
    const auto notify = [&](std::int32_t code, std::u16string_view text) {
        // Calls the control directly instead of through the DTM, so the checks below need no
        // waiting.
        control.As<IUpdateUI>()->UpdateUI(code, Variant(text).Get());
    };
    notify(DtmNotification::DtmInfoChanged, u"<DTMInfo state='Configured'/>");
    EXPECT_FALSE(refreshButton->isEnabled());
    // These two notifications do not change the state of the DTM, so they must not unlock the
    // button.
    notify(DtmNotification::ValueReceived, u"19");
    notify(DtmNotification::InstrumentListProgress, u"5");
    EXPECT_FALSE(refreshButton->isEnabled());
    notify(DtmNotification::DtmInfoChanged, u"<DTMInfo state='Aborted'/>");
    EXPECT_TRUE(refreshButton->isEnabled()); // The DTM can reconnect, so a refresh is possible.
    Close();
}

TEST_F(InstrumentListControl, CancelsTheRefreshWhenTheUserClicksCancelOrTheFrameDeletesIt)
{
    OpenList();
    ClickAndUseDialog(*refreshButton, [&](QDialog& dialog) {
        Click(*dialog.findChild<QPushButton*>());
        // Takes the count and sets it back to 0, so that the second part of the test can again
        // expect exactly one cancellation.
        EXPECT_EQ(std::exchange(dtm->cancelCount, 0), 1);
        // Cancel only passes the wish on to the DTM. This notification is the DTM's answer, after
        // which the dialog can close.
        dtm->Notify(DtmNotification::InstrumentListCancelled, u"");
    });
    ClickAndUseDialog(*refreshButton, [&](QDialog&) { delete widget; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return !dtm->HasOpenControls(); }));
    EXPECT_EQ(dtm->cancelCount, 1);
}

TEST_F(InstrumentListControl, FailsToOpenIfTheFunctionCallIsNotXml)
{
    constexpr std::pair<std::u16string_view, std::u16string_view> c_controls[] = {
        {u"Pimbra.so", c_instrumentListControlProgId}, {u"Quenlo.so", c_configurationControlProgId}};
    for (const auto& [library, progId] : c_controls) {
        EXPECT_EQ(RegisterLibrary(library, LIBRARY_FOLDER), S_OK);
        const auto opened = ClassRegistry::Create(progId).As<IDtmActiveXControl>();
        VARIANT_BOOL isOpen = VARIANT_FALSE;
        // Both calls use the same control, so a failed Init must leave it in a state in which it
        // can still be opened.
        EXPECT_EQ(opened->Init(nullptr, Bstr(u"51").Get(), dtm.Get(), &isOpen), E_FAIL);
        // Any XML document is accepted, even one without a function call.
        EXPECT_EQ(opened->Init(nullptr, Bstr(u"<FDT/>").Get(), dtm.Get(), &isOpen), S_OK);
    }
}
