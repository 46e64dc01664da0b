// Tests radio buttons and IP address fields.
#include "tests/ui/ControlTest.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/IApplicationView.h"

#include <QClipboard>
#include <QContextMenuEvent>
#include <QMenu>
#include <QRadioButton>
#include <QTabBar>

namespace {

// Drives a group of radio buttons and an IP address field by mouse, keyboard, clipboard and
// simulated device data, and checks what the page shows and which events the model records. The
// fixture opens this layout, so its ids and tags reappear in the expected events: choosing Scan in
// control 2 of view 21 gives "option 21 2 mode=1". The tests find inputs by position, so a new
// text field or option in the layout can shift the indexes. TakeEvents() also empties the record,
// so each check covers only what happened since the previous call.
constexpr std::u16string_view c_pages = uR"(<L><NavigationArea><Entry assignedApplicationViewId="20"/></NavigationArea>
<ApplicationArea><TabbedContainer viewId="20">
  <GenericView viewId="21" label="Mode" layoutManager="SingleColumnLayout">
    <FdtTextControl tag="name" label="Name" controlId="1"/>
    <FdtOptionControl tag="mode" label="Mode" controlId="2">
      <Choice caption="Off" tag="0"/><Choice caption="Scan" tag="1"/><Choice caption="Pass on" tag="2"/></FdtOptionControl>
  </GenericView>
  <GenericView viewId="22" label="Network" layoutManager="SingleColumnLayout">
    <FdtIPAddressControl tag="ip" label="Address" value="10.0.0.254" controlId="3"/>
    <FdtIPAddressControl tag="hidden" label="Hidden" visible="0" controlId="4"/></GenericView>
</TabbedContainer></ApplicationArea></L>)";

struct OptionAndAddressControls : ControlTest
{
    // Opening the pages already records events, so a test must take or discard them before it
    // checks the events of its own input.
    OptionAndAddressControls() : ControlTest(c_instrumentListLayoutOptions) { Open(c_pages); }

    QRadioButton& Option(int index) const { return *Find<QRadioButton>(index); }
    QLineEdit& Number(int index) const { return *Find<QLineEdit>(index + 1); } // The first field is the name.
    // Gives one digit per option in layout order: 010 means that Scan is selected, 000 that no
    // option is.
    Text SelectedOptions() const
    {
        Text options;
        for (const QRadioButton* option : FindAll<QRadioButton>())
            options += option->isChecked() ? u'1' : u'0';
        return options;
    }
    // An emptied number leaves nothing between its periods, as in 255..0.254, which distinguishes
    // it from 0.
    Text Address() const
    {
        QStringList numbers;
        for (int i = 0; i < 4; ++i)
            numbers << Number(i).text();
        return FromQt(numbers.join('.'));
    }
    void ShowNetwork() const
    {
        auto& tabs = *Find<QTabBar>();
        QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.tabRect(1).center());
    }
    // Looks up the focused widget once per call, so all characters go to that widget even if one
    // of them moves the focus.
    static void Press(const char* text) { QTest::keyClicks(QApplication::focusWidget(), text); }
    static void PressKey(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }
};

} // namespace

TEST_F(OptionAndAddressControls, AcceptInputByMouseAndKeyboard)
{
    EXPECT_EQ(model->TakeEvents(), u"active 21\nactive 20\n");
    // The layout gives the mode no value, so the first option is selected.
    EXPECT_EQ(SelectedOptions(), u"100");
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(GeometryOnPage(Option(i)), QRect(248, 60 + 26 * i, 160, 16));
    SavePicture("options");

    Click(Option(1));
    Type(*Find<QLineEdit>(), "P");
    ShowNetwork();
    // The name must be reported before the new page becomes active.
    EXPECT_EQ(model->TakeEvents(), u"option 21 2 mode=1\ntext 21 1 name=P\nactive 22\n");
    EXPECT_EQ(GeometryOnPage(*Number(0).parentWidget()), QRect(248, 20, 150, 24));
    EXPECT_EQ(QApplication::focusWidget(), &Number(0));
    // View 20 lists the controls of its active page, 22, including the invisible one.
    EXPECT_EQ(model->GetUIController()->GetView(20)->GetControlsXml(),
              u"<ListOfControls id=\"22\"><Control tag=\"ip\"/><Control tag=\"hidden\"/></ListOfControls>");
    EXPECT_FALSE(Find<QLabel>("Hidden")->isVisible());
    SavePicture("address");

    EXPECT_EQ(Address(), u"10.0.0.254");
    // Four tabs pass through all four numbers. Without a change, this must not send the address.
    for (int i = 0; i < 4; ++i)
        PressKey(Qt::Key_Tab);
    EXPECT_EQ(model->TakeEvents(), u"");

    Number(0).setFocus(Qt::TabFocusReason);
    for (const char* number : {"192", "168", "1", "20"}) {
        // Moving between the numbers of one address must not send a partly typed address. Only the
        // Tab after the fourth number does.
        EXPECT_EQ(model->TakeEvents(), u"");
        Press(number);
        PressKey(Qt::Key_Tab);
    }
    EXPECT_EQ(model->TakeEvents(), u"text 22 3 ip=192.168.1.20\n");
    Number(0).setFocus(Qt::TabFocusReason);
    // A period moves the focus to the next number, so each character needs its own Press() to
    // reach the right one.
    for (const char character : std::string("10.0.0.5"))
        Press(std::string(1, character).c_str());
    PressKey(Qt::Key_Tab);
    EXPECT_EQ(model->TakeEvents(), u"text 22 3 ip=10.0.0.5\n");

    // If the user changes one number and leaves the address field, the whole address must be sent.
    Type(Number(0), "11");
    PressKey(Qt::Key_Tab);
    Find<QTabBar>()->setFocus();
    EXPECT_EQ(model->TakeEvents(), u"text 22 3 ip=11.0.0.5\n");
}

TEST_F(OptionAndAddressControls, OptionsShowTheDeviceValue)
{
    // Each case stands alone: data without a value selects the first option again, even after
    // value='7' selected none.
    const struct
    {
        std::u16string_view data, selected, state;
    } cases[] = {
        {u"value='2' modified='1'", u"001", u"31"},
        {u"value='7' refreshing='1'", u"000", u"34"}, // No option has this value.
        {u"available='0'", u"100", u"29"},
        {u"value='1' semanticError='odd'", u"010", u"30 odd"},
    };
    for (const auto& [data, selected, state] : cases) {
        SetData(u"<V><ControlData tag='mode' " + Text(data) + u"/></V>");
        EXPECT_EQ(SelectedOptions(), selected) << ToUtf8(data);
        // The state belongs to the whole group, so it is read at the first option whichever one is
        // selected.
        EXPECT_EQ(IconAndTooltipOf(Option(0)), state) << ToUtf8(data);
    }
    model->TakeEvents();
    Find<QLineEdit>()->setFocus();
    PressKey(Qt::Key_Tab);
    // The last case selected option 1, so Tab must enter the group there and not at the first
    // option.
    EXPECT_EQ(QApplication::focusWidget(), &Option(1));
    // Clicking the option that is already selected is no change and sends nothing.
    Click(Option(1));
    EXPECT_EQ(model->TakeEvents(), u"");
    // From here on the model answers every event with an error. The group shows the error but
    // keeps the user's choice.
    model->onEvent = [](CUIEventBase& event) { event.SetErrorText(u"busy"); };
    PressKey(Qt::Key_Down);
    EXPECT_EQ(model->TakeEvents(), u"option 21 2 mode=2\n");
    EXPECT_EQ(IconAndTooltipOf(Option(0)), u"30 busy");
    EXPECT_EQ(SelectedOptions(), u"001");

    SetData(u"<V><ControlData tag='mode' enabled='0'/></V>");
    Click(Option(2));
    EXPECT_EQ(SelectedOptions(), u"100");
    EXPECT_EQ(model->TakeEvents(), u"state of 21\n");
    SavePicture("locked options");
}

TEST_F(OptionAndAddressControls, AnAddressFieldAcceptsOnlyAddresses)
{
    ShowNetwork();
    model->TakeEvents();
    const auto setAddress = [&](std::u16string_view attributes) {
        SetData(u"<V><ControlData tag='ip' " + Text(attributes) + u"/></V>");
    };
    Number(0).setFocus(Qt::TabFocusReason);
    // The letter is rejected and 999 is limited to 255. The next two keys leave the second number
    // empty.
    Press("a.999");
    PressKey(Qt::Key_Right);
    PressKey(Qt::Key_Delete);
    setAddress(u"value='1.2.3.4'"); // Must not overwrite what the user is typing.
    window->setEnabled(false);      // A busy frame disables its window.
    setAddress(u"value='1.2.3.4'");
    window->setEnabled(true);
    EXPECT_EQ(Address(), u"255..0.254");
    // The empty number is sent as 0. The second Return sends nothing, because the address has not
    // changed since the first.
    PressKey(Qt::Key_Return);
    PressKey(Qt::Key_Return);
    EXPECT_EQ(model->TakeEvents(), u"text 22 3 ip=255.0.0.254\n");

    QApplication::clipboard()->setText(" 172.16.0.9\n");
    // Pasting replaces all four numbers, not just the one with the cursor, and ignores the
    // surrounding white space.
    PressKey(Qt::Key_End);
    QTest::keySequence(QApplication::focusWidget(), QKeySequence::Paste);
    EXPECT_EQ(Address(), u"172.16.0.9");
    PressKey(Qt::Key_Return);
    EXPECT_EQ(model->TakeEvents(), u"text 22 3 ip=172.16.0.9\n");

    const auto pasteFromMenu = [&](const char* text) {
        QApplication::clipboard()->setText(text);
        QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, Number(1).mapToGlobal(QPoint(5, 5)));
        QApplication::sendEvent(&Number(1), &click);
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        // The action's text can continue with its shortcut, so only the beginning is compared.
        for (QAction* action : menu->actions())
            if (action->text().startsWith("&Paste")) action->trigger();
        // Triggering an action from code does not close the menu, and an open one would get in the
        // way of the next paste.
        menu->close();
    };
    // A number above 255, a missing number, a sign or a port makes the whole text invalid, and the
    // old address stays.
    for (const char* text : {"1.2.3.400", "1.2.3", "pump", "-1", "10.0.0.7:80"}) {
        pasteFromMenu(text);
        EXPECT_EQ(Address(), u"172.16.0.9") << text;
    }
    pasteFromMenu("10.0.0.7");
    // A pasted address is sent only when the focus leaves the field.
    EXPECT_EQ(model->TakeEvents(), u"");
    Find<QTabBar>()->setFocus();
    EXPECT_EQ(model->TakeEvents(), u"text 22 3 ip=10.0.0.7\n");

    setAddress(u"value='1.2.3.4'");
    Number(3).setFocus(Qt::TabFocusReason);
    Press("5");
    setAddress(u"value='9.9.9.9'"); // Another host changes the address.
    Press("\b4");                   // The user changes 5 back to 4.
    Find<QTabBar>()->setFocus();
    EXPECT_EQ(Address(), u"9.9.9.9");
    EXPECT_EQ(model->TakeEvents(), u"");

    // An invalid address from the device is shown as 0.0.0.0. Tabbing through the field must not send 0.0.0.0.
    for (const char16_t* address : {u"256.1.1.1", u"1.2.3", u"", u"1.2.3.x"}) {
        setAddress(u"value='" + Text(address) + u"'");
        EXPECT_EQ(Address(), u"0.0.0.0");
        Number(0).setFocus(Qt::TabFocusReason);
        Find<QTabBar>()->setFocus();
    }
    EXPECT_EQ(model->TakeEvents(), u"");

    setAddress(u"value='1.2.3.4' enabled='0' modified='1'");
    Number(3).setFocus(Qt::TabFocusReason);
    Press("9");
    EXPECT_EQ(Address(), u"1.2.3.4");
    EXPECT_EQ(IconAndTooltipOf(Number(0)), u"31");
    SavePicture("locked address");
    // An attribute value that cannot be interpreted must raise an error instead of being ignored.
    EXPECT_THROW(setAddress(u"visible='maybe'"), std::runtime_error);
}
