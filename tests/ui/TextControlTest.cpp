// Tests how text fields and drop-down lists exchange values with the edit model.
#include "fdt/DtmNotification.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/IApplicationView.h"

#include <QAccessible>
#include <QClipboard>
#include <QComboBox>
#include <QInputMethodEvent>
#include <QMenu>
#include <QMimeData>

using TextControl = ControlTest;

TEST_F(TextControl, PlacesFieldUnitAndIconInOneRow)
{
    Open(c_twoPages);
    SetData(u"<V><ControlData tag='19' value='3'/></V>");
    const QLineEdit& edit = *Find<QLineEdit>();
    const QLabel& unit = *Find<QLabel>("times");
    EXPECT_EQ(GeometryOnPage(edit), QRect(248, 20, 200, 24));
    EXPECT_EQ(GeometryOnPage(unit), QRect(458, 20, 70, 24));
    EXPECT_EQ(GeometryOnPage(*edit.parentWidget()), QRect(22, 20, 506, 32));
    EXPECT_EQ(GeometryOnPage(*Find<QLineEdit>(1)->parentWidget()), QRect(22, 60, 506, 32));
    EXPECT_EQ(edit.parentWidget()->parentWidget()->size(), QSize(528, 92));
    EXPECT_EQ(GeometryOnPage(*edit.parentWidget()->childAt(208, 8)), QRect(222, 20, 16, 16)); // The icon.
    SavePicture("text");
}

TEST_F(TextControl, SendsChangedTextAndShowsErrorsAndStates)
{
    Open(c_twoPages);
    SetData(u"<V><ControlData tag='19' value='3'/></V>");
    QLineEdit& edit = *Find<QLineEdit>();
    EXPECT_EQ(edit.text(), "3");
    EXPECT_EQ(IconAndTooltipOf(edit), u"34");
    EXPECT_EQ(model->TakeEvents(), u"active 5\n");
    SetData(u"<V><ControlData tag='19' value='3' available='0'/></V>"); // The value can no longer be read.
    EXPECT_EQ(model->TakeEvents(), u"state of 5\n");

    const IApplicationView& view = *model->GetUIController()->GetView(5);
    model->onEvent = [](CUIEventBase& event) { event.SetErrorText(u"Too high"); };
    Enter(edit, "9");
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=9\nstate of 5\n");
    EXPECT_EQ(IconAndTooltipOf(edit), u"30 Too high");
    EXPECT_EQ(edit.text(), "9");
    EXPECT_EQ(view.GetViewState(), 2);
    QTest::keyClick(&edit, Qt::Key_Return);
    QTest::keyClick(&edit, Qt::Key_Tab);
    EXPECT_EQ(model->TakeEvents(), u"");
    EXPECT_EQ(QApplication::focusWidget(), Find<QLineEdit>(1));

    model->onEvent = [](CUIEventBase&) {};
    Type(edit, "4");
    QTest::keyClick(&edit, Qt::Key_Tab);
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=4\n");

    struct
    {
        std::u16string_view data, state, events;
    } const cases[] = {
        {u"value='4' modified='1'", u"31 This value is modified!", u"state of 5\n"},
        {u"value='5' modified='1'", u"31 This value is modified!", u""},
        {u"modified='1' refreshing='1'", u"16 This value is read from device periodically!", u"state of 5\n"},
        {u"available='0' semanticError='x'", u"29 Value is not available!", u"state of 5\n"},
        {u"available='false' modified='true' refreshing='true'", u"34", u"state of 5\n"},
        {u"semanticError=''", u"30", u"state of 5\n"},
        {u"", u"34", u"state of 5\n"},
    };
    for (const auto& [data, state, events] : cases) {
        SetData(u"<V><ControlData tag='19' " + Text(data) + u"/></V>");
        EXPECT_EQ(IconAndTooltipOf(edit), state) << ToUtf8(data);
        EXPECT_EQ(model->TakeEvents(), events) << ToUtf8(data);
    }
    EXPECT_EQ(edit.text(), "5");
}

// New values can arrive while the user is typing, because the DTM reads all values again after each entry.
TEST_F(TextControl, KeepsAnUnfinishedEntryWhenNewDataArrives)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    const auto setValue = [&](std::u16string_view value) {
        SetData(u"<V><ControlData tag='19' value='" + Text(value) + u"'/></V>");
    };
    Type(edit, "1");
    setValue(u"700");
    QTest::keyClicks(&edit, "2");
    EXPECT_EQ(edit.text(), "12");
    QTest::keyClick(&edit, Qt::Key_Return);
    setValue(u"700");
    EXPECT_EQ(edit.text(), "700");

    edit.setCursorPosition(1);
    setValue(u"700");
    EXPECT_EQ(edit.cursorPosition(), 1);
    QTest::keyClicks(&edit, "5");
    model->GetUIController()->SetUserLevel(u"observer");
    EXPECT_EQ(edit.text(), "700"); // Observers cannot edit, so the unfinished entry is discarded.

    model->GetUIController()->SetUserLevel(u"maintenance");
    Type(edit, "9");
    SetData(u"<V><ControlData tag='19' visible='0'/></V>"); // The field disappears while the user is typing.
    setValue(u"700");
    EXPECT_EQ(edit.text(), "700");
}

// The user may switch to another window to look something up, and then finish the entry.
TEST_F(TextControl, KeepsAnUnfinishedEntryWhileAnotherWindowIsActive)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    Type(edit, "1");
    model->TakeEvents();

    QWidget other;
    other.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    SetData(u"<V><ControlData tag='19' value='700'/></V>");
    window->setEnabled(false); // A busy frame application disables its window.
    SetData(u"<V><ControlData tag='19' value='900'/></V>");
    window->setEnabled(true);
    window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(window.get()));
    QTest::keyClicks(&edit, "5");

    QMenu menu(window.get());
    menu.popup({});
    menu.close();
    window->setEnabled(false); // A busy frame application disables its window.
    SetData(u"<V><ControlData tag='19' value='800'/></V>");
    window->setEnabled(true);
    EXPECT_TRUE(edit.hasFocus());
    QTest::keyClicks(&edit, "0");
    EXPECT_EQ(model->TakeEvents(), u"");
    QTest::keyClick(&edit, Qt::Key_Tab);
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=150\n");

    edit.setFocus(Qt::TabFocusReason); // Selects the whole text, so that typing replaces it.
    window->setEnabled(false);
    window->setEnabled(true);
    QTest::keyClicks(&edit, "7\r");
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=7\n");
}

// A text field sends the typed text when it loses the focus. While the user interface is disabled, the field waits,
// because the frame application may return the focus afterwards. If the focus does not return, the field must still
// send the text.
TEST_F(TextControl, SendsTheEntryIfTheFocusDoesNotReturn)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    QLineEdit search(window.get());
    search.show();
    const auto moveFocusWhileDisabled = [&] {
        widget->setEnabled(false);
        search.setFocus();
        widget->setEnabled(true);
    };
    Type(edit, "1");
    model->TakeEvents();
    moveFocusWhileDisabled();
    edit.setFocus(); // The frame application returns the focus to the field, so the user can continue typing.
    QTest::qWait(0);
    EXPECT_EQ(model->TakeEvents(), u"");
    moveFocusWhileDisabled();
    QTest::qWait(0);
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=1\n");
    EXPECT_TRUE(search.hasFocus());
}

// The page changes while the user is typing, which hides the field. The field must still send the typed text, but must
// not take the focus back.
TEST_F(TextControl, SendsTheEntryWhenAnotherPageIsShown)
{
    Open(c_twoPages);
    Type(*Find<QLineEdit>(), "1");
    window->setEnabled(false);
    model->GetUIController()->ActivateView(6);
    model->TakeEvents();
    window->setEnabled(true);
    EXPECT_EQ(window->focusWidget(), nullptr);
    QTest::qWait(0);
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=1\n");
}

// A locked field must keep the color of the page, even if the desktop switches to dark colors.
TEST_F(TextControl, HasTheColorOfThePageWhileLocked)
{
    Open(c_twoPages);
    SetData(u"<V><ControlData tag='19' value='' enabled='0'/></V>");
    for (const QColor color : {QColor(0x303030), QColor(0xf0f0f0)}) {
        QApplication::setPalette(color);
        QCoreApplication::processEvents();
        const QImage page = Find<QLineEdit>()->parentWidget()->grab().toImage();
        EXPECT_EQ(page.pixelColor(Find<QLineEdit>()->geometry().center()), page.pixelColor(page.width() - 1, 0));
    }
}

// The user types "1234" into a locked field. The DTM unlocks the field after "12", but the field must also ignore "34".
TEST_F(TextControl, IgnoresTextThatTheUserStartedToTypeWhileLocked)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    SetData(u"<V><ControlData tag='19' value='700' enabled='0'/></V>");
    model->TakeEvents();
    Type(edit, "12");
    SetData(u"<V><ControlData tag='19' value='600' enabled='1'/></V>");
    QTest::keyClicks(&edit, "34\r");
    EXPECT_EQ(edit.text(), "600");
    // `enabled='1'` takes effect once the user stops typing.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !edit.isReadOnly(); }));
    Enter(edit, "1234");
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=1234\n");
}

// The user enters "05", and the device returns "5". The cursor must stay at the end.
TEST_F(TextControl, KeepsTheCursorPositionWhenNewDataArrives)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    const auto setValue = [&](std::u16string_view value) {
        SetData(u"<V><ControlData tag='19' stringLength='4' value='" + Text(value) + u"'/></V>");
    };
    setValue(u"7   ");
    Enter(edit, "05");
    window->setEnabled(false); // A busy frame application disables its window.
    setValue(u"5   ");
    window->setEnabled(true);
    QTest::keyClick(&edit, Qt::Key_Backspace);
    QTest::keyClicks(&edit, "61\r");
    EXPECT_EQ(model->TakeEvents(), u"active 5\ntext 5 7 19=05  \ntext 5 7 19=61  \n"); // Padded with spaces.

    edit.selectAll();
    setValue(u"");
    setValue(u"8");
    QTest::keyClicks(&edit, "9\r");
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=9\n");
}

// A field can briefly lose the focus while the user is typing, e.g. when the frame application shows a message.
TEST_F(TextControl, RestoresTheCursorPositionWhenTheFocusReturns)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    Type(edit, "345");
    QTest::keyClick(&edit, Qt::Key_Left);
    Find<QLineEdit>(1)->setFocus();
    SetData(u"<V><ControlData tag='19' value='12'/></V>");
    edit.setFocus();
    QTest::keyClicks(&edit, "6");
    EXPECT_EQ(edit.text(), "162");

    edit.selectAll();
    Find<QLineEdit>(1)->setFocus();
    edit.setFocus();
    QTest::keyClicks(&edit, "7");
    EXPECT_EQ(edit.text(), "7");
}

// After an undo, QLineEdit may report newly typed text as unmodified. The field must send this text anyway.
TEST_F(TextControl, SendsTextTypedAfterAnUndo)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    const auto setValue = [&](std::u16string_view value) {
        SetData(u"<V><ControlData tag='19' value='" + Text(value) + u"'/></V>");
    };
    setValue(u"1");
    Enter(edit, "3");
    setValue(u"3");
    model->TakeEvents();
    QTest::keySequence(&edit, QKeySequence::Undo);
    QTest::keyClicks(&edit, "4");
    setValue(u"3");
    QTest::keyClick(&edit, Qt::Key_Return);
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=4\n");
}

// A composed letter, such as an e with an accent, does not arrive as a key press. The field must still reject it.
TEST_F(TextControl, RejectsComposedCharactersThatTheDeviceDoesNotSupport)
{
    Open(u"<L><NavigationArea><Entry assignedApplicationViewId='5'/></NavigationArea><ApplicationArea>"
         u"<GenericView viewId='5'><FdtPackedAsciiControl controlId='1' tag='a'/></GenericView></ApplicationArea></L>");
    QLineEdit& edit = *Find<QLineEdit>();
    edit.setFocus();
    for (const char16_t* text : {u"a", u"\u00e9", u"b"}) {
        QInputMethodEvent composed;
        composed.setCommitString(QString::fromUtf16(text));
        QApplication::sendEvent(&edit, &composed);
    }
    EXPECT_EQ(edit.text(), "AB");
}

// If another host changes the value while the user is typing, undoing the entry must show the new value.
TEST_F(TextControl, DoesNotSendAnUndoneEntry)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    const auto setValue = [&](std::u16string_view value) {
        SetData(u"<V><ControlData tag='19' value='" + Text(value) + u"'/></V>");
    };
    for (const QKeySequence& back : {QKeySequence(Qt::Key_Backspace), QKeySequence(QKeySequence::Undo)}) {
        setValue(u"700");
        edit.setFocus();
        edit.end(false);
        QTest::keyClicks(&edit, "1");
        setValue(u"800");
        model->TakeEvents();
        QTest::keySequence(&edit, back);
        QTest::keyClick(&edit, Qt::Key_Tab);
        EXPECT_EQ(model->TakeEvents(), u"");
        EXPECT_EQ(edit.text(), "800");
    }
    Type(edit, "9");
    setValue(u"700");
    QTest::keyClicks(&edit, "00\r");
    Enter(edit, "800"); // Must be sent, even though the field has shown this value before.
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=900\ntext 5 7 19=800\n");
}

struct TwoEntryList : TextControl
{
    TwoEntryList()
    {
        Open(u"<L><ApplicationArea><GenericView viewId='5' layoutManager='SingleColumnLayout'>"
             u"<FdtComboBoxControl tag='a'><ChoiceCollection><Choice tag='0' caption='Off'/>"
             u"<Choice tag='1' caption='On'/></ChoiceCollection></FdtComboBoxControl><FdtTextControl tag='b'/>"
             u"</GenericView></ApplicationArea></L>");
        model->GetUIController()->ActivateView(5);
        SetDeviceValueToOff();
        model->TakeEvents();
    }
    void SetDeviceValueToOff() { SetData(u"<V><ControlData tag='a' value='0'/></V>"); }
};

// When the user types to find an entry in the list, each letter can select a different entry. The list must send only
// the entry that is selected when the user has finished typing.
TEST_F(TwoEntryList, SendsOnlyTheFinalSelection)
{
    auto& list = *Find<QComboBox>();
    QApplication::setKeyboardInputInterval(60000);
    const std::pair<const char*, std::u16string_view> cases[] = {
        {"Off\r", u""},   {"on\roff\r", u"1 0 "}, {"o\b\r", u""},   {"o\bO\r", u"1 "},
        {"oo\r", u""},    {"ooo\t", u"1 "},       {"x\r", u""},     {"O^FF\r", u""},
        {"o\033\r", u""}, {"offon\r", u"1 "},     {"onoff\r", u""}, {"ony\b\r", u"1 "},
    };
    for (const auto& [keys, entries] : cases) {
        SetDeviceValueToOff();
        list.setFocus();
        Text entered;
        model->onEvent = [&](CUIEventBase& event) {
            entered += dynamic_cast<CComboBoxSetEvent&>(event).GetChoice().GetTag() + u" ";
        };
        for (const char key : std::string_view(keys)) {
            key == '^' ? QTest::keyClick(&list, Qt::Key_Shift) : QTest::keyClick(&list, key);
            if (key == 'f') SetData(u"<V><ControlData tag='b'/></V>");           // Another control receives a value.
            if (key == 'x') SetData(u"<V><ControlData tag='a' value='1'/></V>"); // The list receives a new value.
        }
        EXPECT_EQ(entered, entries) << keys;
    }
}

TEST_F(TwoEntryList, SendsTheMatchWhenTheUserStopsTyping)
{
    auto& list = *Find<QComboBox>();
    list.setFocus();
    QElapsedTimer pause;
    pause.start();
    QTest::keyClicks(&list, "O");
    EXPECT_EQ(model->TakeEvents(), u"");
    EXPECT_TRUE(QTest::qWaitFor([&] { return model->TakeEvents().ends_with(u" a=1 at 1\n"); }));
    EXPECT_GE(pause.elapsed(), 1000); // The list must wait at least one second for the next letter.
}

// If the device value changes while the user is typing, Escape must show the new value.
TEST_F(TwoEntryList, RestoresTheDeviceValueWhenTheEntryIsAbandoned)
{
    auto& list = *Find<QComboBox>();
    list.setFocus();
    QTest::keyClicks(&list, "o");
    SetData(u"<V><ControlData tag='a' value='1'/></V>");
    QTest::keyClick(&list, Qt::Key_Escape);
    EXPECT_EQ(list.currentText(), "On");
}

TEST_F(TwoEntryList, FindsTheLastEntryByTypingIfNoneIsSelected)
{
    SetData(u"<V><ControlData tag='a'/></V>");
    auto& list = *Find<QComboBox>();
    list.setFocus();
    QTest::keyClicks(&list, "on\r");
    EXPECT_TRUE(model->TakeEvents().ends_with(u" a=1 at 1\n"));
}

// The mouse wheel must not move the focus, because a field that loses the focus sends its unfinished entry.
TEST_F(TwoEntryList, DoesNotTakeTheFocusOnMouseWheel)
{
    for (const QWidget* each : FindAll<QWidget>())
        EXPECT_NE(each->focusPolicy(), Qt::WheelFocus) << each->metaObject()->className();
}

// Cells copied from a table contain tabs and line breaks, which must become spaces.
TEST_F(TextControl, AcceptsPastedTableCells)
{
    Open(c_twoPages);
    QLineEdit& edit = *Find<QLineEdit>();
    edit.setFocus();
    QApplication::clipboard()->setText("12\t3\n4\r\n");
    model->TakeEvents();
    edit.paste();
    QTest::keyClick(&edit, Qt::Key_Return);
    edit.home(false);
    edit.paste();
    QTest::keyClicks(&edit, "5\r"); // The cursor is after the pasted text.
    EXPECT_EQ(model->TakeEvents(), u"text 5 7 19=12 3 4\ntext 5 7 19=12 3 4512 3 4\n");
}

// Fields must reject dropped text: a field that does not have the focus would show the text, but never send it.
TEST_F(TextControl, RejectsDroppedText)
{
    Open(c_twoPages);
    const QLineEdit& edit = *Find<QLineEdit>();
    QMimeData text;
    text.setText("5");
    const QPoint place = GeometryInWindow(edit).center();
    QDragEnterEvent enter(place, Qt::CopyAction, &text, Qt::LeftButton, {});
    QApplication::sendEvent(window->windowHandle(), &enter);
    QDropEvent drop(place, Qt::CopyAction, &text, Qt::LeftButton, {});
    QApplication::sendEvent(window->windowHandle(), &drop);
    EXPECT_EQ(edit.text(), "");
}

TEST_F(TextControl, HasALabelForScreenReaders)
{
    Open(u"<L><ApplicationArea><GenericView viewId='5' layoutManager='SingleColumnLayout'>"
         u"<FdtComboBoxControl tag='a' label='In &amp; out'/></GenericView></ApplicationArea></L>");
    const auto relations = QAccessible::queryAccessibleInterface(Find<QComboBox>())->relations(QAccessible::Label);
    ASSERT_EQ(relations.size(), 1);
    EXPECT_EQ(relations[0].first->text(QAccessible::Name), "In & out");
}

// A value from the DTM can lock or unlock a field, but a field that is locked in the layout stays locked.
TEST_F(TextControl, CanBeLockedByValueLayoutOrUserLevel)
{
    Open(u"<L><ApplicationArea><GenericView viewId='5' layoutManager='SingleColumnLayout'>"
         u"<FdtTextControl tag='a'/><FdtTextControl tag='b' enabled='0'/></GenericView></ApplicationArea></L>");
    model->GetUIController()->ActivateView(5);
    const auto canEdit = [&] {
        return std::pair(!Find<QLineEdit>(0)->isReadOnly(), !Find<QLineEdit>(1)->isReadOnly());
    };
    const auto setData = [&](std::u16string_view enabled) {
        SetData(u"<V><ControlData tag='a' " + Text(enabled) + u"/><ControlData tag='b' enabled='1'/></V>");
    };
    EXPECT_EQ(canEdit(), std::pair(true, false));
    setData(u"enabled='0'");
    EXPECT_EQ(canEdit(), std::pair(false, false));
    setData(u"");
    EXPECT_EQ(canEdit(), std::pair(true, false));
    dtm->Notify(DtmNotification::DtmInfoChanged, u"<DTMInfo userLevel='observer'/>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return canEdit() == std::pair(false, false); }));
    setData(u"enabled='1'");
    EXPECT_EQ(canEdit(), std::pair(false, false));
    // Loading the layout creates new fields. They must be locked too, because the user level is still "observer".
    model->GetUIController()->LoadLayout(model->layout);
    EXPECT_EQ(canEdit(), std::pair(false, false));
}

namespace {

struct TextControlWithValidator : TextControl
{
    TextControlWithValidator()
    {
        Open(u"<L><NavigationArea><Entry assignedApplicationViewId='5'/></NavigationArea><ApplicationArea>"
             u"<GenericView viewId='5'><FdtTextControl controlId='1' tag='a' stringLength='3'>"
             u"<Validator type='numericRange' min='0' max='5'/></FdtTextControl></GenericView></ApplicationArea></L>");
        model->TakeEvents();
    }
};

} // namespace

TEST_F(TextControlWithValidator, ValidatesTheTextWhileTheUserTypes)
{
    QLineEdit& edit = *Find<QLineEdit>();
    constexpr std::u16string_view message = u"30 Numeric value must be within 0 and 5";
    Type(edit, "9");
    EXPECT_EQ(IconAndTooltipOf(edit), message);
    QTest::keyClick(&edit, Qt::Key_Return);
    EXPECT_EQ(model->TakeEvents(), u"state of 5\ntext 5 1 a=9 (not valid)\n");
    Enter(edit, "5");
    EXPECT_EQ(IconAndTooltipOf(edit), u"34");
    EXPECT_EQ(model->TakeEvents(), u"state of 5\ntext 5 1 a=5\n");

    // New data replaces or removes the validator.
    SetData(u"<V><ControlData tag='a' value='9'><Validator type='numericRange' max='8'/></ControlData></V>");
    EXPECT_TRUE(IconAndTooltipOf(edit).ends_with(u" and 8"));
    SetData(u"<V><ControlData tag='a'/></V>");
    EXPECT_EQ(IconAndTooltipOf(edit), u"34");
}

TEST_F(TextControlWithValidator, LimitsTypedTextButNotTheDeviceValue)
{
    QLineEdit& edit = *Find<QLineEdit>();
    Enter(edit, "1234");
    EXPECT_EQ(edit.text(), "123");
    edit.clearFocus();
    EXPECT_EQ(edit.cursorPosition(), 0);
    SetData(u"<V><ControlData tag='a' value='abcde'/></V>");
    EXPECT_EQ(edit.text(), "abcde");
    EXPECT_EQ(edit.cursorPosition(), 0);
    model->TakeEvents();
    edit.setFocus();
    edit.setCursorPosition(2);
    QTest::keyClick(&edit, Qt::Key_Backspace);
    QTest::keyClicks(&edit, "xy");
    EXPECT_EQ(edit.text(), "acde"); // The new letters are ignored, because the text is still too long.
    QTest::keyClick(&edit, Qt::Key_Backspace);
    QTest::keyClick(&edit, Qt::Key_Delete);
    QTest::keyClicks(&edit, "xyz");
    EXPECT_EQ(edit.text(), "xde");
    QTest::keyClick(&edit, Qt::Key_Return);
    EXPECT_EQ(model->TakeEvents(), u"text 5 1 a=xde\n");

    SetData(u"<V><ControlData tag='a' value='abcde' stringLength='2'/></V>");
    EXPECT_EQ(edit.text(), "ab");
    // With an invalid stringLength, the new text is shown, but the icon and the visibility do not change.
    SetData(u"<V><ControlData tag='a' value='c' stringLength='two' modified='1' visible='0'/></V>");
    EXPECT_EQ(edit.text(), "c");
    EXPECT_EQ(IconAndTooltipOf(edit), u"34");
    EXPECT_TRUE(edit.isVisible());
}
