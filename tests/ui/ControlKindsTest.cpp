// Tests controls of the user interface, such as lists, check boxes and buttons.
#include "fdt/DtmNotification.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/UIController.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QPushButton>
#include <QRegularExpression>

namespace {

// Tests describe controls as XML, feed them with data, operate the real widgets and compare the
// events they send as text. ShowPage() puts the controls into view 9, and TakeEvents() relies on
// that number to shorten the events. SetControl() reaches only controls with the tag "a".
struct ControlKinds : ControlTest
{
    void ShowPage(const Text& controls)
    {
        Open(u"<L><NavigationArea><Entry assignedApplicationViewId='9'/></NavigationArea><ApplicationArea>"
             u"<GenericView viewId='9' layoutManager='SingleColumnLayout'>" +
             controls + u"</GenericView></ApplicationArea></L>");
        // Drops the events sent while opening, so that a test sees only those it causes itself.
        model->TakeEvents();
    }
    // Sets the attributes of the control with the tag "a".
    void SetControl(std::u16string_view attributes)
    {
        SetData(u"<V><ControlData tag='a' " + Text(attributes) + u"/></V>");
    }
    // Returns all events except state changes. Removes the view and control ids: "bits 9 1 a=3" becomes "bits a=3".
    Text TakeEvents() const
    {
        QString events = ToQt(model->TakeEvents());
        // The pattern needs a second number after the 9, so "active 9" is left as it is. Taking
        // the events also empties the record, so each call returns only what is new.
        return FromQt(events.remove("state of 9\n").replace(QRegularExpression("(\\w+) 9 \\d+ "), "\\1 "));
    }

    QComboBox& List() const { return *Find<QComboBox>(); }
    // Selects an entry as a user does with the keyboard: opens the list, types the beginning of
    // the caption and confirms. With no letters, the current entry is confirmed.
    void Pick(const char* letters) const
    {
        Click(List());
        QTest::keyClicks(List().view(), letters);
        QTest::keyClick(List().view(), Qt::Key_Return);
    }
    QCheckBox& Box(int index) const { return *Find<QCheckBox>(index); }
    // Returns one digit for each box in the order of the page, so "10" means that only the first
    // of two boxes is checked.
    Text BoxStates() const
    {
        Text states;
        for (const QCheckBox* box : FindAll<QCheckBox>())
            states += box->isChecked() ? u'1' : u'0';
        return states;
    }
    static QRect RowGeometry(const QWidget& part)
    {
        const QWidget* row = &part;
        // Climbs to the control that encloses the label, field and icon. The part must lie inside
        // such a control, because the loop ends only there.
        while (!dynamic_cast<const CFdtControlBase*>(row))
            row = row->parentWidget();
        return GeometryOnPage(*row);
    }
};

// A page with many kinds of controls and known data, so that tests can check layout, input and
// locking without building their own. The data follows in a second step, because the choices of
// the list are part of the data and not of the layout.
struct ControlPage : ControlKinds
{
    ControlPage()
    {
        // The picture is created here so that its size of 60 by 40 is known when the layout is
        // checked.
        const QString path = qEnvironmentVariable("DTM_HOME") + "/picture.png";
        QPixmap picture(60, 40);
        picture.fill(Qt::darkCyan);
        EXPECT_TRUE(picture.save(path));
        ShowPage(uR"(
<FdtCaptionControl label="Connection"/>
<FdtComboBoxControl tag="16" label="Scan command"/>
<FdtBitEnumeratedControl tag="94" label="Status">
  <BitEnumeratorList><BitEnumerator value="1" label="Cold start"/><BitEnumerator value="6" label="P&amp;ID"/></BitEnumeratorList>
</FdtBitEnumeratedControl>
<FdtPackedAsciiControl tag="88" label="Message"/>
<FdtStaticTextControl tag="info"/>
<FdtButtonControl tag="a" label="One" groupType="1"/><FdtButtonControl tag="b" label="Two" groupType="1"/>
<FdtImageControl actionId="7" imagePath=")" +
                 FromQt(path) + u"\"/>");
        SetData(uR"(<V>
<ControlData tag="16" value="2" modified="1"><ChoiceCollection>
  <Choice caption="Command 1" tag="1"/><Choice caption="Command 2" tag="2"/><Choice caption="Command 3" tag="3"/>
</ChoiceCollection></ControlData>
<ControlData tag="94" value="5"/><ControlData tag="88" value="PUMP"/><ControlData tag="info" label="Ready"/></V>)");
    }
    // The picture is a button without text, so it is found by the empty text.
    QPushButton& Picture() const { return *Find<QPushButton>(""); }
};

} // namespace

TEST_F(ControlPage, ArrangesItsControlsInOneColumn)
{
    EXPECT_EQ(RowGeometry(*Find<QLabel>("Connection")), QRect(22, 20, 450, 20));
    // Rows are 8 apart: the caption ends at 20 + 20 = 40, so the list starts at 48 and ends at 80,
    // and the boxes start at 88. A change to the height of one row moves all the rows below it.
    EXPECT_EQ(RowGeometry(List()), QRect(22, 48, 486, 32));
    EXPECT_EQ(GeometryOnPage(List()), QRect(248, 48, 200, 24));
    EXPECT_EQ(RowGeometry(Box(0)), QRect(22, 88, 386, 42));
    EXPECT_EQ(GeometryOnPage(Box(0)), QRect(248, 88, 160, 16));
    EXPECT_EQ(GeometryOnPage(Box(1)), QRect(248, 114, 160, 16));
    EXPECT_EQ(RowGeometry(*Find<QLineEdit>()), QRect(22, 138, 506, 32));
    EXPECT_EQ(GeometryOnPage(*Find<QLabel>("Ready")), QRect(22, 178, 400, 20));
    EXPECT_EQ(GeometryOnPage(Button("One")), QRect(22, 206, 180, 28));
    // Both buttons have the same group type and share a row. The second starts at 22 + 180 + 22 =
    // 224.
    EXPECT_EQ(GeometryOnPage(Button("Two")), QRect(224, 206, 180, 28));
    EXPECT_EQ(GeometryOnPage(Picture()), QRect(22, 242, 60, 40));
    EXPECT_EQ(Find<QLabel>("Connection")->parentWidget()->parentWidget()->size(), QSize(528, 318));
    SavePicture("kinds");
}

TEST_F(ControlPage, ShowsItsDataAndSendsUserInput)
{
    EXPECT_EQ(List().currentText(), "Command 2");
    EXPECT_EQ(IconAndTooltipOf(List()), u"31");
    // A box is checked only if all bits of its mask are set. The value 5 contains the mask 1, but
    // of the mask 6 it has only the bit 4, so the second box is not checked.
    EXPECT_EQ(BoxStates(), u"10");
    // The ampersand is doubled because Qt would otherwise turn it into a shortcut mark.
    EXPECT_EQ(Box(1).text(), "P&&ID");
    EXPECT_EQ(Find<QLineEdit>()->text(), "PUMP");
    // Showing data must not look like user input, so nothing has been sent so far.
    EXPECT_EQ(TakeEvents(), u"");

    Click(Box(1));
    Click(Box(1));
    // Checking the box sets all bits of the mask 6, so 5 becomes 7. Unchecking clears them all,
    // which gives 1 and not the original 5.
    EXPECT_EQ(TakeEvents(), u"bits 94=7\nbits 94=1\n");

    // The handler answers the event with an error. The list must show it but keep the entry that
    // the user selected.
    model->onEvent = [](CUIEventBase& event) { event.SetErrorText(u"busy"); };
    Pick("Command 3");
    EXPECT_EQ(TakeEvents(), u"choice 16=3 at 2\n");
    EXPECT_EQ(IconAndTooltipOf(List()), u"30 busy");
    EXPECT_EQ(List().currentText(), "Command 3");
    model->onEvent = [](CUIEventBase&) {};
    // A refused choice can be sent again, although the list already shows it.
    Pick("Command 3");
    EXPECT_EQ(TakeEvents(), u"choice 16=3 at 2\n");

    Enter(*Find<QLineEdit>(), "ti`c-{1~}_");
    // Packed ASCII has only capital letters and no backtick, braces or tilde. Letters are
    // converted and the other characters are dropped, while the underscore is allowed.
    EXPECT_EQ(Find<QLineEdit>()->text(), "TIC-1_");
    EXPECT_EQ(TakeEvents(), u"text 88=TIC-1_\n");

    QTest::keyClick(Find<QLineEdit>(), Qt::Key_Tab);
    QTest::keyClick(&Button("One"), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), &Button("Two"));
    QTest::keyClick(&Button("Two"), Qt::Key_Return);
    // Return and Space must both press the button, so two commands are expected.
    QTest::keyClick(&Button("Two"), Qt::Key_Space);
    EXPECT_EQ(TakeEvents(), u"command b=\ncommand b=\n");

    Click(Picture());
    QTest::mousePress(&Picture(), Qt::LeftButton);
    // The mouse is released at x = 200, outside the picture, which is 60 wide. This cancels the
    // click, so only the first click sends an action.
    QTest::mouseRelease(&Picture(), Qt::LeftButton, {}, {200, 20});
    EXPECT_EQ(TakeEvents(), u"action 7 2\n");

    SetData(u"<V><ControlData tag='94' value='5' available='0'/></V>");
    EXPECT_EQ(IconAndTooltipOf(Box(0)), u"29");
    Click(Box(0));
    // A value that is not available must not look like a real one. The boxes are cleared although
    // the data still says 5, and clicks send nothing.
    EXPECT_EQ(BoxStates(), u"00");
    EXPECT_EQ(TakeEvents(), u"");
}

TEST_F(ControlPage, IsLockedForUsersWithObserverRights)
{
    dtm->Notify(DtmNotification::DtmInfoChanged, u"<DTMInfo userLevel='observer'/>");
    // The notification takes effect asynchronously, so clicking at once could still reach unlocked
    // controls.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !List().isEnabled(); }));
    for (QWidget* part : std::initializer_list<QWidget*>{&Box(0), static_cast<QWidget*>(&Button("One")), &Picture()})
        Click(*part);
    EXPECT_EQ(BoxStates(), u"10");
    EXPECT_EQ(TakeEvents(), u"");
    model->GetUIController()->LoadLayout(model->layout); // Replaces the controls. The new controls must be locked, too.
    for (QWidget* part : std::initializer_list<QWidget*>{&List(), static_cast<QWidget*>(&Button("One")), &Picture()})
        EXPECT_FALSE(part->isEnabled());
    SavePicture("locked");
}

// An event can replace the page. The control that sent the event must stay alive until the event handler returns.
TEST_F(ControlPage, CanBeReplacedWhileOneOfItsControlsSendsAnEvent)
{
    model->onEvent = [this](CUIEventBase&) { model->GetUIController()->LoadLayout(model->layout); };
    // Becomes null when the list is deleted, which shows that the replaced page does not stay in
    // memory.
    const QPointer<QComboBox> list = &List();
    SetData(u"<V><ControlData tag='94' value='1'/></V>");
    Pick("Command 3");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !list; }));
    Click(Box(1));
    Click(Button("One"));
    Click(Picture());
    Enter(*Find<QLineEdit>(), "A");
    // Each event is followed by "active 9" from loading the page again. The bits are 6 and not 1 +
    // 6 = 7, because the new page no longer has the value that was set before.
    EXPECT_EQ(TakeEvents(), u"choice 16=3 at 2\nactive 9\nbits 94=6\nactive 9\ncommand a=\nactive 9\n"
                            u"action 7 2\nactive 9\ntext 88=A\nactive 9\n");
}

TEST_F(ControlKinds, AListSendsAnEventOnlyWhenTheUserSelectsAnEntry)
{
    Text choices;
    // The first three letters serve as the tag, so "Bentix" has the tag "Ben". Tag and caption
    // differ, which shows whether events carry the right one.
    for (const char* maker : {"Adrovy", "Beltaro", "Bentix", "Corvane", "Delmor", "Estrin", "Folvane", "Gantor"})
        choices += u"<Choice caption='" + FromUtf8(maker) + u"' tag='" + FromUtf8(maker).substr(0, 3) + u"'/>";
    ShowPage(u"<FdtComboBoxControl tag='a' unit='m'>" + choices + u"</FdtComboBoxControl>");
    // Without a value, no entry is selected. Showing the first one would pretend that it is the
    // value.
    EXPECT_EQ(List().currentIndex(), -1);
    SetControl(u"value='Ben' available='0'");
    EXPECT_EQ(List().currentText(), "Bentix");
    EXPECT_EQ(IconAndTooltipOf(List()), u"29");

    const QPointF place(5, 5);
    QWheelEvent wheel(place, List().mapToGlobal(place), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&List(), &wheel);
    EXPECT_EQ(List().currentText(), "Bentix");
    EXPECT_FALSE(wheel.isAccepted()); // The page can use the event to scroll.

    Pick("");
    // Confirming the entry that the data has selected is not a change, so nothing is sent.
    EXPECT_EQ(TakeEvents(), u"");
    Pick("F");
    EXPECT_EQ(TakeEvents(), u"choice a=Fol at 6\n");
    List().showPopup();
    // The list has eight entries, but its height is limited to about 7 * 24 = 168.
    EXPECT_NEAR(List().view()->height(), 7 * 24, 4);
    List().hidePopup();

    // Each case starts from the selection of the one before. An unknown tag and a missing value
    // both follow a valid entry, so -1 shows that the old selection is really cleared.
    const struct
    {
        std::u16string_view data;
        int index;
    } cases[] = {{u"value='Est'", 5}, {u"value='?'", -1}, {u"value='Adr'", 0}, {u"", -1}};
    for (const auto& [data, index] : cases) {
        SetControl(data);
        EXPECT_EQ(List().currentIndex(), index) << ToUtf8(data);
    }
    SetControl(u"visible='0'");
    EXPECT_FALSE(List().isVisible());
    // A text that is not a valid flag is reported as an error and not silently taken as false.
    EXPECT_THROW(SetControl(u"visible='yes'"), std::runtime_error);
    EXPECT_EQ(TakeEvents(), u"");
}

TEST_F(ControlKinds, CheckBoxesChangeTheBitsOfTheirMasks)
{
    // The masks 1 and 3 overlap, so a click on one box can affect the meaning of another. The last
    // mask is the highest of 32 bits and does not fit into a signed 32-bit number.
    ShowPage(u"<FdtBitEnumeratedControl tag='a'><BitEnumerator value='1' label='One' tooltip='The first'/>"
             u"<BitEnumerator value='3' label='Both'/><BitEnumerator value='2147483648' label='Last'/>"
             u"</FdtBitEnumeratedControl>");
    EXPECT_EQ(QTextDocumentFragment::fromHtml(Box(0).toolTip()).toPlainText(), "The first");
    SetControl(u"value='1'");
    EXPECT_EQ(BoxStates(), u"100");
    Click(Box(1));
    Click(Box(1));
    // The first click turns 1 into 1 | 3 = 3. The second clears both bits, including the one that
    // was set before.
    EXPECT_EQ(TakeEvents(), u"bits a=3\nbits a=0\n");
    EXPECT_EQ(BoxStates(), u"100"); // The value is now 0, but the box "One" stays checked until new data arrives.

    SetData(u"<V><ControlData tag='a' value='0' valueType='EUInt32'><Validator type='numericRange' min='0' "
            u"max='4294967294'/></ControlData></V>");
    Click(Box(2));
    EXPECT_EQ(IconAndTooltipOf(Box(0)), u"34");
    EXPECT_EQ(TakeEvents(), u"bits a=2147483648\n");
    // The limit of 2 is below the mask 3, so checking "Both" gives a value out of range. The event
    // is still sent, but marked as not valid, and the control shows the reason.
    SetData(u"<V><ControlData tag='a' value='0'><Validator type='numericRange' min='0' max='2'/></ControlData></V>");
    Click(Box(1));
    EXPECT_EQ(IconAndTooltipOf(Box(0)), u"30 Numeric value must be within 0 and 2");
    EXPECT_EQ(TakeEvents(), u"bits a=3 (not valid)\n");

    EXPECT_THROW(SetControl(u"value='0x1'"), std::runtime_error);
    // The rejected data has changed nothing: "Both" is still checked from the click above.
    EXPECT_EQ(BoxStates(), u"010");
    SetControl(u"value='1' inconsistentFlag='odd'");
    EXPECT_EQ(IconAndTooltipOf(Box(0)), u"30 odd");
    SetControl(u"semanticError='x'");
    EXPECT_EQ(IconAndTooltipOf(Box(0)), u"34");
    EXPECT_EQ(BoxStates(), u"100"); // Without a value attribute, the old value is kept.
}

// Check boxes are locked until the value is known, because a click sends all bits and would clear the unknown ones.
TEST_F(ControlKinds, CheckBoxesAreDisabledUntilTheirValueIsKnown)
{
    ShowPage(u"<FdtBitEnumeratedControl tag='a'><BitEnumerator value='1'/></FdtBitEnumeratedControl>");
    // The cases run on the same page one after another, so the last one also shows that an earlier
    // enabled='0' does not persist. An unavailable value locks the box, except when the handling
    // is only Write or None, neither of which includes reading.
    const struct
    {
        std::u16string_view data;
        bool isEnabled;
    } cases[] = {
        {u"value='1'", true},
        {u"available='0'", false},
        {u"available='0' handling='ParameterHandlingReadAndWrite'", false},
        {u"available='0' handling='ParameterHandlingWrite'", true},
        {u"available='0' handling='ParameterHandlingNone'", true},
        {u"enabled='0'", false},
        {u"", true},
    };
    for (const auto& [data, isEnabled] : cases) {
        SetControl(data);
        EXPECT_EQ(Box(0).isEnabled(), isEnabled) << ToUtf8(data);
    }
}

TEST_F(ControlKinds, CheckBoxesCanBeDefinedByBitNumbersInsteadOfMasks)
{
    ShowPage(u"<FdtBitEnumControl tag='a'><Bit value='0'/><Bit value='3' label='Three'/><Bit value='32'/>"
             u"</FdtBitEnumControl><FdtBitEnumControl tag='b' enabled='0'><Bit value='1'/></FdtBitEnumControl>"
             u"<FdtBitEnumControl label='None'/>");
    SetData(u"<V><ControlData tag='a' value='5'/><ControlData tag='b' value='2' enabled='1'/></V>");
    // The value 5 has the bits 0 and 2, so only the box for bit 0 is checked in the first control.
    // The value 2 has bit 1, which checks the box of the second control.
    EXPECT_EQ(BoxStates(), u"1001");
    EXPECT_FALSE(Box(2).isEnabled()); // This box is for bit 32, but the highest bit is 31.
    // The layout disables this control, and enabled='1' in the data does not lift that.
    EXPECT_FALSE(Box(3).isEnabled());
    Click(Box(1));
    Click(Box(1));
    // Bit 3 is worth 8, so 5 becomes 13 and then 5 again. Bit 2 has no box, but it must survive
    // both clicks.
    EXPECT_EQ(TakeEvents(), u"bits a=13\nbits a=5\n");
    // A control without any bits still takes up a row of normal height.
    EXPECT_EQ(RowGeometry(*Find<QLabel>("None")).size(), QSize(216, 32));
}

TEST_F(ControlKinds, AButtonIsEnabledUnlessItsDataDisablesIt)
{
    ShowPage(u"<FdtButtonControl tag='a' label='P&amp;ID' enabled='0'/>");
    QPushButton& button = *Find<QPushButton>("P&&ID");
    EXPECT_FALSE(button.isEnabled());
    // Data without the attribute enables the button, although the layout has disabled it.
    SetControl(u"");
    EXPECT_TRUE(button.isEnabled());
    SetControl(u"enabled='false'");
    EXPECT_FALSE(button.isEnabled());
}

// If labels and choices arrive after the page has been laid out, the controls must grow to fit them.
TEST_F(ControlKinds, LongTextsAreNotCutOff)
{
    ShowPage(u"<FdtButtonControl tag='button' groupType='1'/><FdtButtonControl tag='next' groupType='1'/>"
             u"<FdtStaticTextControl tag='text'/><FdtComboBoxControl tag='list' unit='per minute and instrument'/>"
             u"<FdtBitEnumeratedControl tag='bits'><BitEnumerator label='Environmental conditions out of range'/>"
             u"</FdtBitEnumeratedControl><FdtCaptionControl tag='heading'/>");
    // The line breaks are written as character references, because XML turns a plain line break in
    // an attribute into a space.
    SetData(
        u"<V><ControlData tag='button' label='Search again for instruments'/><ControlData tag='next' label='Next'/>"
        u"<ControlData tag='text' label='All instruments are searched for, on all loops and at all addresses.&#10;"
        u"This takes a while.&#10;Go on?'/><ControlData tag='list' value='3'><ChoiceCollection>"
        u"<Choice tag='3' caption='3: loop current and all dynamic variables'/></ChoiceCollection></ControlData>"
        u"<ControlData tag='heading' label='A heading that is too long for its place, which ends long before it does'/>"
        u"</V>");
    SavePicture("long");
    const auto* button = Find<QPushButton>("Search again for instruments");
    EXPECT_GE(button->width(), button->sizeHint().width());
    // The neighbour must move along with the wider button and keep the gap of 22.
    EXPECT_EQ(GeometryOnPage(*Find<QPushButton>("Next")).x(), 22 + button->width() + 22);
    EXPECT_GE(List().width(), List().sizeHint().width());
    EXPECT_GT(Find<QLabel>("per minute and instrument")->x(), List().geometry().right());
    EXPECT_GE(Box(0).width(), Box(0).sizeHint().width());
    const auto labelWith = [&](const QString& part) {
        const std::vector<QLabel*> labels = FindAll<QLabel>();
        // Searches for a part of the text, because the shown text may be shortened. A label with
        // that part must exist, since the result is used without a check.
        return *std::ranges::find_if(labels, [&](const QLabel* each) { return each->text().contains(part); });
    };
    const QLabel* text = labelWith("Go on?");
    // The text keeps its width of 400 and grows in height instead.
    EXPECT_GE(text->height(), text->heightForWidth(400));
    // The row below must move down by the added height and keep the usual gap of 8.
    EXPECT_EQ(RowGeometry(List()).y(), GeometryOnPage(*text).y() + text->height() + 8);
    // The page must widen as well, or it would cut off the end of the longest row.
    EXPECT_GE(List().parentWidget()->parentWidget()->width(), RowGeometry(List()).x() + RowGeometry(List()).width());
    // The heading is the exception: it does not grow, but is shortened and ends with an ellipsis.
    EXPECT_TRUE(labelWith("A heading")->text().endsWith(u'\u2026'));
}
