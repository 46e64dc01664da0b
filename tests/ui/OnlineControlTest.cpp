// Tests the online user interface and its special controls, such as the date field.
#include "tests/ui/OnlineControl.h"
#include "fdt/DtmNotification.h"
#include "platform/Clock.h"
#include "ui/framework/NavigationArea.h"

#include <QCalendarWidget>
#include <QClipboard>
#include <QLabel>
#include <QPushButton>
#include <QToolButton>

TEST_F(OnlineControl, ShowsValuesAndWritesThem)
{
    Open();
    auto& edit = Field<QLineEdit>(u"busyretrycount");
    EXPECT_EQ(edit.text(), "3");
    Enter(edit, "4");
    EXPECT_EQ(dtm->values[u"19"], u"value='4'");
    dtm->entryError = u"The device is <b>busy</b>";
    Enter(edit, "5");
    EXPECT_EQ(edit.text(), "5");
    EXPECT_EQ(dtm->values[u"19"], u"value='4'");
    const auto hasTip = [](QLabel* label) { return label->toolTip().contains("&lt;b&gt;busy"); };
    EXPECT_TRUE(std::ranges::any_of(FindAll<QLabel>(), hasTip));
    dtm->values[u"19"] = u"value='6'";
    Notify({{DtmNotification::ValueReceived, u"19"}});
    EXPECT_EQ(edit.text(), "5"); // A rejected entry stays until the user enters another value.
    EXPECT_TRUE(std::ranges::any_of(FindAll<QLabel>(), hasTip));
    dtm->entryError.clear();
    Enter(edit, "7");
    EXPECT_FALSE(std::ranges::any_of(FindAll<QLabel>(), hasTip));
    dtm->values[u"19"] = u"value='6'";
    Notify({{DtmNotification::ValueReceived, u"19"}});
    EXPECT_EQ(edit.text(), "6");

    // After a reconnect, a rejected entry must disappear, because the DTM may now be connected to another multiplexer.
    dtm->entryError = u"busy";
    Enter(edit, "5");
    for (const char16_t* state : {u"Configured", u"Online"})
        Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='" + Text(state) + u"'/>"}});
    EXPECT_EQ(edit.text(), "6");

    Click(Button("##BUTTON_CLOSE"));
    EXPECT_EQ(dtm->closeRequests, std::vector<Text>{u"window 1"});
    Close();
    EXPECT_TRUE(QTest::qWaitFor(CanUnloadLibrary));
}

// Another window makes the DTM check the multiplexer while this window opens. If the DTM runs on another thread, its
// notifications can arrive during each call to the DTM.
TEST_F(OnlineControl, ReceivesNotificationsWhileItOpens)
{
    bool isNotifying = false;
    dtm->onCall = [&] {
        const auto receiver = control.As<IUpdateUI>();
        if (!receiver || std::exchange(isNotifying, true)) return;
        for (const auto code : {DtmNotification::IdentityCheckStarts, DtmNotification::IdentityCheckHasEnded})
            EXPECT_EQ(receiver->UpdateUI(code, Variant(u"1").Get()), S_OK);
        isNotifying = false;
    };
    Open();
    dtm->onCall = [] {};
    EXPECT_EQ(Field<QLineEdit>(u"busyretrycount").text(), "3");
}

TEST_F(OnlineControl, AcceptsOnlyNumbersOfTheRightType)
{
    const struct
    {
        std::u16string_view type, format;
        const char *keys, *text;
    } cases[] = {
        {u"EUInt8", u"", "2565", "255"},
        {u"EUInt16", u"", "-1.e 2", "12"},
        {u"EInt8", u"", "-1298", "-128"},
        {u"EInt16", u"%3d", "-1234", "-123"},
        {u"EFloat", u"%.2f", "-3.141e-2e", "-3.14e-2"},
        {u"EFloat", u"%3.1f", "1234.56", "123.5"},
        {u"EFloat", u"%u", "1234.56e39", "1234.56e3"},
        {u"EDouble", u"", "1e999", "1e99"},
        {u"", u"", "1-e", ""}, // A field with an unknown type accepts nothing.
    };
    dtm->controlsXml.clear();
    dtm->values.clear();
    for (std::uint32_t tag = 1; const auto& [type, format, keys, text] : cases) {
        const Text number = NumberToText(tag++);
        dtm->controlsXml += u"<FdtNumericControl tag='" + number + u"' editFormat='" + Text(format) + u"'/>";
        dtm->values[number] = u"valueType='" + Text(type) + u"'";
    }
    Open();
    for (int index = 0; const auto& [type, format, keys, text] : cases) {
        QLineEdit& edit = *Find<QLineEdit>(index++);
        edit.setFocus();
        QTest::keyClicks(&edit, keys);
        EXPECT_EQ(edit.text(), text);
    }
}

TEST_F(OnlineControl, RejectsKeysThatWouldMakeTheNumberTooLarge)
{
    dtm->controlsXml =
        u"<FdtNumericControl tag='19' label='Busy retries'><Location x='90' y='90'/>"
        u"<OverwriteSize controlWidth='50'/></FdtNumericControl><FdtNumericControl tag='20' enabled='true'/>";
    dtm->values = {{u"19", u"value=' 42 ' valueType='EUInt8' unit='times'"}, {u"20", u"value='7' valueType='EUInt8'"}};
    Open();
    auto& edit = Field<QLineEdit>(u"busyretrycount");
    EXPECT_EQ(GeometryOnPage(edit), QRect(248, 20, 200, 24));
    EXPECT_EQ(edit.text(), "42");
    edit.setFocus();
    edit.setSelection(0, 1);
    QTest::keyClicks(&edit, "25"); // Replaces the 4 in 42.
    EXPECT_EQ(edit.text(), "252");
    edit.setCursorPosition(0);
    QTest::keyClicks(&edit, "1");
    EXPECT_EQ(edit.text(), "252");
    QTest::keyClick(&edit, Qt::Key_Delete);
    QTest::keyClicks(&edit, "1");
    QTest::keyClick(&edit, Qt::Key_Return);
    EXPECT_EQ(dtm->values[u"19"], u"value='152'");

    // The layout contains enabled='true' for this field. Only '1' means enabled, so the field is locked.
    auto& locked = Field<QLineEdit>(u"commretrycount");
    Type(locked, "8");
    EXPECT_EQ(locked.text(), "7");
    dtm->values = {{u"19", u""}};
    dtm->Notify(DtmNotification::ValueReceived, u"19");
    EXPECT_TRUE(QTest::qWaitFor([&] { return edit.text().isEmpty(); }));
    SavePicture("numbers");
}

// Losing the connection locks the focused button. If the user is still typing when the DTM reconnects, a space must not
// press the button.
TEST_F(OnlineControl, RestoresTheFocusOfALockedButton)
{
    dtm->controlsXml = u"<FdtButtonControl tag='self_test_method' label='Self test'/>";
    Open();
    QPushButton& button = Button("Self test");
    button.setFocus();
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Configured'/>"}});
    EXPECT_FALSE(button.isEnabled());
    QTest::keyClicks(window->focusWidget(), "a");
    Notify({{DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>"}});
    QTest::keyClicks(window->focusWidget(), " b");
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());
    QTest::qWait(1100); // The button stays locked for one second after the last key press.
    Notify({{DtmNotification::ValueReceived, u"19"}});
    EXPECT_TRUE(button.isEnabled() && button.hasFocus());
}

// Opens the online user interface with a date field and a text field.
struct OnlineDate : OnlineControl
{
    OnlineDate()
    {
        dtm->controlsXml = u"<FdtDatePickerControl tag='90' label='Date'/><FdtTextControl tag='19'/>";
        // Do not add an 'enabled' attribute here, otherwise the date field would be locked until the DTM has read the
        // date.
        SetData(u"value='2024-03-07'");
        dtm->entryAttributes = u" enabled='1'";
        Open();
    }
    void SetData(std::u16string_view attributes) { dtm->values[u"90"] = attributes; }
    void Update(std::u16string_view attributes)
    {
        SetData(attributes);
        dtm->values[u"19"] = u"value='" + NumberToText(++m_updates) + u"'";
        for (const char16_t* tag : {u"90", u"19"})
            dtm->Notify(DtmNotification::ValueReceived, tag);
        const auto& field = Field<QLineEdit>(u"busyretrycount");
        EXPECT_TRUE(QTest::qWaitFor([&] { return field.text() == QString::number(m_updates); }));
    }
    QLineEdit& Date() const { return Field<QLineEdit>(u"date"); }
    std::vector<Text> TakeEntries() const { return std::exchange(dtm->entries, {}); }
    void Press(Qt::Key key) const { QTest::keyClick(&Date(), key); }

private:
    int m_updates = 100;
};

TEST_F(OnlineDate, IsSentWhenTheUserHasEnteredIt)
{
    EXPECT_EQ(GeometryOnPage(Date()), QRect(248, 20, 150, 28));
    EXPECT_EQ(Date().text(), "7 Mar 2024");
    SavePicture("date");
    Date().setFocus();
    Press(Qt::Key_Return);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});

    QTest::keyClicks(&Date(), "9");
    Press(Qt::Key_Return);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2024-03-09"});
    Update(u"value='2024-03-09' enabled='1'");
    EXPECT_EQ(Date().text(), "9 Mar 2024");

    // A rejected date stays in the field and can be sent again.
    dtm->entryError = u"busy";
    Press(Qt::Key_Up);
    Press(Qt::Key_Tab);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2024-03-10"});
    EXPECT_EQ(Date().text(), "10 Mar 2024");
    EXPECT_EQ(IconAndTooltipOf(Date()), u"30 busy");
    EXPECT_FALSE(Date().hasFocus());
    Date().setFocus();
    Press(Qt::Key_Return);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2024-03-10"});

    // New data from the device must not replace a rejected date.
    Update(u"value='2024-03-09' enabled='1'");
    EXPECT_EQ(Date().text(), "10 Mar 2024");
    dtm->entryError.clear();
    QTest::keyClicks(&Date(), "9\r");
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2024-03-09"});
    EXPECT_EQ(IconAndTooltipOf(Date()), u"34");
    Press(Qt::Key_Tab);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});

    dtm->validatorXml = u"<Validator type='numericRange'/>";
    Update(u"value='2024-03-09'");
    Date().setFocus();
    Press(Qt::Key_Down);
    Press(Qt::Key_Return);
    EXPECT_EQ(IconAndTooltipOf(Date()), u"30 Input is not a valid whole number");
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});
}

namespace {

struct TypedTexts
{
    const char* locale;
    std::vector<const char*> texts; // Ways to type 24 December 2025.

    friend void PrintTo(const TypedTexts& typed, std::ostream* output) { *output << typed.locale; }
};

struct TypedDate : testing::WithParamInterface<TypedTexts>
{
    TypedDate() { SetLocale(QLocale(GetParam().locale)); }
    ~TypedDate() { SetLocale(QLocale::c()); }

    static void SetLocale(const QLocale& locale)
    {
        QLocale::setDefault(locale);
        QApplication::setLayoutDirection(locale.textDirection());
    }
};
struct OnlineTypedDate : TypedDate, OnlineDate
{
};

} // namespace

TEST_P(OnlineTypedDate, CanBeEnteredInTheFormatsOfTheLocale)
{
    QLineEdit& date = Date();
    const auto type = [&](const char* typed) { QTest::keyClicks(&date, typed); };
    const auto paste = [&](const char* typed) {
        QApplication::clipboard()->setText(typed);
        QTest::keySequence(&date, QKeySequence::Paste);
    };
    const std::pair<const char*, std::function<void(const char*)>> ways[] = {
        {"typed over its first part", type},
        {"typed over the whole date", [&](const char* typed) { date.selectAll(), type(typed); }},
        {"typed where the mouse was",
         [&](const char* typed) { QTest::mouseClick(&date, Qt::LeftButton), type(typed); }},
        {"pasted", paste},
        {"pasted over the whole date", [&](const char* typed) { date.selectAll(), paste(typed); }},
    };
    for (const char* typed : GetParam().texts)
        for (const auto& [name, enter] : ways) {
            Update(u"value='2024-03-07' enabled='1'");
            Field<QLineEdit>(u"busyretrycount").setFocus();
            date.setFocus(Qt::TabFocusReason);
            enter(typed);
            EXPECT_TRUE(date.hasFocus());
            EXPECT_EQ(TakeEntries(), std::vector<Text>{});
            Press(Qt::Key_Tab);
            EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2025-12-24"}) << typed << ", " << name;
        }
}

INSTANTIATE_TEST_SUITE_P(, OnlineTypedDate,
                         testing::Values(TypedTexts{"C", {"24 Dec 2025", "24 december 25", "24.12.2025"}},
                                         TypedTexts{"en_US", {"12/24/2025", "12/24/25"}},
                                         TypedTexts{"de_DE", {"24.12.2025", "24.12.25"}},
                                         TypedTexts{"he_IL", {"24.12.2025"}},
                                         TypedTexts{"ar_EG", {"24/12/2025", "24 12 25"}},
                                         TypedTexts{"ja_JP", {"2025/12/24", "25.12.24"}}),
                         [](const auto& test) { return std::string(test.param.locale); });

TEST_F(OnlineDate, IsNotSentBeforeItIsComplete)
{
    Date().setFocus();
    QTest::keyClicks(&Date(), "24 D");
    QWidget other;
    other.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    Update(u"value='2024-03-07' enabled='1'"); // New data must not discard the unfinished entry.
    window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(window.get()));
    QTest::keyClicks(&Date(), "ec 2");
    window->setEnabled(false); // A busy frame application disables its window.
    Update(u"value='2024-03-07' enabled='1'");
    window->setEnabled(true);
    QTest::keyClicks(&Date(), "025");
    Press(Qt::Key_Up);
    Update(u"value='2024-03-07' enabled='1'");
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});
    Press(Qt::Key_Return);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2026-12-24"});
}

// The user can replace the day, month and year separately. Each case starts with 7 March 2024 and the day selected.
TEST_F(OnlineDate, CanBeTypedPartByPart)
{
    // In the cases below, these characters stand for special keys. '*' selects the whole date.
    const std::map<char, Qt::Key> named{
        {'<', Qt::Key_Backspace}, {'_', Qt::Key_Delete}, {'>', Qt::Key_Right}, {'^', Qt::Key_Up}};
    const std::pair<const char*, std::u16string_view> cases[] = {
        {"24", u"2024-03-24"},            // Month and year stay the same.
        {"24122025", u"2025-12-24"},      // Two digits complete the day or month.
        {"4. 12. 69", u"2069-12-04"},     // A separator ends a one-digit day or month.
        {"24. 12. 70", u"1970-12-24"},    // A separator is also allowed after two digits.
        {"31>12", u"2024-12-31"},         // After "31", the month is already selected, so '>' (Right key) does nothing.
        {"4Dec2025", u"2025-12-04"},      // No separators are needed around the name of a month.
        {".12", u"2024-12-07"},           // A separator at the start skips the day, so the day stays the same.
        {">^>^", u"2025-04-07"},          // The Up key increases the selected month or year.
        {">>2025\r2026", u"2026-03-07"},  // After Enter, typing replaces the year.
        {">>20252026", u"2026-03-07"},    // The fifth digit starts a new year.
        {">5.6.2025", u"2025-06-05"},     // The user can type a whole date even if the month is selected.
        {">>5 Jun 2025", u"2025-06-05"},  // The user can type a whole date even if the year is selected.
        {"1.1*_5.6.2025", u"2025-06-05"}, // A whole date can be typed after "select all" and Delete.
        {"29<4.12", u"2024-12-24"},       // Backspace deletes the last digit.
        {"2411<<<3.5", u"2024-05-23"},    // Backspace deletes the month, then the last digit of the day.
        {"_<24", u"2024-03-24"},          // Before the user types, Delete and Backspace do nothing.
        {"31.2.", u"2024-03-07"},         // 31 February does not exist, so the old date is restored.
        {"4 J", u"2024-03-07"},           // "J" could be January, June or July, so the old date is restored.
        {"24.12.20255", u"2024-03-07"},   // The fifth digit starts a new year, and the year "5" is invalid.
        {"2012-11-10", u"2024-03-07"},    // The ISO format can be pasted, but not typed.
    };
    for (const auto& [keys, date] : cases) {
        Update(u"value='2024-03-07' enabled='1'");
        Date().setFocus();
        for (const char key : std::string_view(keys))
            if (key == '*')
                Date().selectAll();
            else if (named.contains(key))
                Press(named.at(key));
            else
                QTest::keyClick(&Date(), key);
        Press(Qt::Key_Tab);
        EXPECT_EQ(dtm->values[u"90"], u"value='" + Text(date) + u"' enabled='1'") << keys;
        EXPECT_EQ(Date().text(), QLocale::c().toString(QDate::fromString(ToQt(date), Qt::ISODate), "d MMM yyyy"));
    }
}

// Users may type Arabic or full-width digits, for example with an input method.
TEST_F(OnlineDate, AcceptsDigitsOfOtherScripts)
{
    for (const char16_t* typed : {u"24", u"\u0662\u0664", u"\uff12\uff14"}) {
        Update(u"value='2024-03-07' enabled='1'");
        Date().setFocus();
        QInputMethodEvent event;
        event.setCommitString(QString::fromUtf16(typed));
        QApplication::sendEvent(&Date(), &event);
        Press(Qt::Key_Return);
        EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2024-03-24"});
        Press(Qt::Key_Tab);
    }
}

TEST_F(OnlineDate, ChangesThePartThatWasClicked)
{
    Update(u"value='2024-03-07' enabled='1'");
    const auto widthOf = [&](const char* text) { return Date().fontMetrics().horizontalAdvance(text); };
    const std::pair<int, std::u16string_view> cases[] = {
        {widthOf("7"), u"2024-03-12"},
        {widthOf("7 M"), u"2024-12-12"},
        {widthOf("7 Mar 20"), u"2012-12-12"},
        {widthOf("7 Mar 2024 and more"), u"2012-12-12"}, // A click to the right of the text selects the day.
    };
    for (const auto& [x, date] : cases) {
        QTest::mouseClick(&Date(), Qt::LeftButton, {}, {x, 14});
        QTest::keyClicks(&Date(), "12");
        Press(Qt::Key_Return);
        EXPECT_TRUE(dtm->values[u"90"].starts_with(u"value='" + Text(date))) << ToUtf8(dtm->values[u"90"]);
    }
}

// The user enters a new date and then the old one. The DTM must receive both, even after it has rejected the new date.
TEST_F(OnlineDate, CanBeChangedBackToTheOldDate)
{
    Update(u"value='2024-03-07' enabled='1'");
    Date().setFocus();
    QTest::keyClicks(&Date(), "9\r7");
    Update(u"value='2024-03-09' enabled='1'"); // The DTM reports the 9th while the user is typing the 7th.
    Press(Qt::Key_Return);
    EXPECT_EQ(TakeEntries(), (std::vector<Text>{u"2024-03-09", u"2024-03-07"}));

    dtm->entryError = u"busy";
    QTest::keyClicks(&Date(), "9\r");
    dtm->entryError.clear();
    QTest::keyClicks(&Date(), "7\r");
    EXPECT_EQ(TakeEntries(), (std::vector<Text>{u"2024-03-09", u"2024-03-07"}));
    EXPECT_EQ(IconAndTooltipOf(Date()), u"34");
}

TEST_F(OnlineDate, IsNotSentAfterTheUserUndoesTheEntry)
{
    Date().setFocus();
    QTest::keyClicks(&Date(), "9");
    Update(u"value='2024-03-20' enabled='1'"); // Another host has changed the date.
    Press(Qt::Key_Backspace);
    Press(Qt::Key_Tab);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});
    EXPECT_EQ(Date().text(), "20 Mar 2024");
}

// If the device has no date, the field shows today's date. Leaving the field without an entry must not send this date.
TEST_F(OnlineDate, TheCurrentDateIsSentOnlyIfTheUserEntersIt)
{
    const TestClock clock({2009, 3, 2, 9, 5, 3, 7});
    const std::function<void()> harmlessActions[] = {
        [] {},
        [&] { QTest::keyClicks(&Date(), "7\b"); },
        [&] { QTest::keyClicks(&Date(), "."); },
        [&] { Press(Qt::Key_Up), Press(Qt::Key_Down); },
        [&] { Date().selectAll(), Date().del(); }, // "Delete" in the context menu.
    };
    for (const char16_t* missingDate : {u"value='2155-255-255' enabled='1'", u"value='1900-00-00' enabled='1'"}) {
        Update(missingDate);
        EXPECT_EQ(Date().text(), "2 Mar 2009");
        for (const auto& act : harmlessActions) {
            Date().setFocus();
            act();
            Press(Qt::Key_Tab);
            EXPECT_EQ(TakeEntries(), std::vector<Text>{});
        }
        QApplication::clipboard()->setText("2009-03-02");
        Date().setFocus();
        QTest::keySequence(&Date(), QKeySequence::Paste);
        QTest::keyClicks(&Date(), ".\r");
        EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2009-03-02"});
        Update(missingDate);
        Enter(Date(), "2.3.2009");
        EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2009-03-02"});
        Press(Qt::Key_Tab);
        EXPECT_EQ(TakeEntries(), std::vector<Text>{});
    }
}

TEST_F(OnlineDate, CanBeCopiedAndPasted)
{
    Update(u"value='2024-03-07' enabled='1'");
    Date().setFocus();
    QTest::keySequence(&Date(), QKeySequence::Copy);
    EXPECT_EQ(QApplication::clipboard()->text(), "7 Mar 2024");
    for (const char* text : {"2025-12-24", " 24 Dec 2025\r\n"}) {
        QApplication::clipboard()->setText(text);
        Update(u"value='2024-03-07' enabled='1'");
        QTest::keySequence(&Date(), QKeySequence::Paste);
        Press(Qt::Key_Return);
        EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2025-12-24"});
    }
}

TEST_F(OnlineDate, HasAnArrowThatIsVisibleOnADarkBackground)
{
    Update(u"value='2024-03-07' enabled='1'");
    QApplication::setPalette(QColor(0x303030));
    QCoreApplication::processEvents();
    const QImage arrow = Date().findChild<QToolButton*>()->grab().toImage();
    EXPECT_GT(arrow.pixelColor(arrow.rect().center()).lightness(), 100);
}

TEST_F(OnlineDate, CanBeSelectedInACalendar)
{
    const auto pressInCalendar = [&](std::initializer_list<Qt::Key> keys) {
        Click(*Date().findChild<QToolButton*>());
        QWidget* calendar = QApplication::activePopupWidget();
        ASSERT_TRUE(calendar);
        if (const char* folder = std::getenv("PICTURES")) calendar->grab().save(QString(folder) + "/calendar.png");
        for (const Qt::Key key : keys) {
            EXPECT_EQ(TakeEntries(), std::vector<Text>{});
            QTest::keyClick(calendar->focusWidget(), key);
        }
    };
    Date().setFocus();
    pressInCalendar({Qt::Key_Right, Qt::Key_Escape});
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});
    EXPECT_EQ(Date().text(), "7 Mar 2024");
    pressInCalendar({Qt::Key_Right, Qt::Key_Return});
    EXPECT_FALSE(QApplication::activePopupWidget());
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2024-03-08"});
    Update(u"value='2024-03-08'");
    EXPECT_EQ(window->focusWidget(), &Date());

    Click(*Date().findChild<QToolButton*>());
    const QWidget& calendar = *QApplication::activePopupWidget();
    Click(*calendar.findChild<QToolButton*>("qt_calendar_yearbutton"));
    QTest::keyClicks(calendar.focusWidget(), "2030\r\t");
    EXPECT_TRUE(calendar.isVisible());
    QTest::keyClick(calendar.focusWidget(), Qt::Key_Down);
    QTest::keyClick(calendar.focusWidget(), Qt::Key_Return);
    EXPECT_EQ(TakeEntries(), std::vector<Text>{u"2030-03-15"});

    pressInCalendar({Qt::Key_Right});
    delete widget; // The frame application closes the window while the calendar is open.
    EXPECT_TRUE(QTest::qWaitFor([] { return !QApplication::activePopupWidget(); }));
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});
}

TEST_F(OnlineDate, ShowsTheDeviceValue)
{
    const TestClock clock({2009, 3, 2, 9, 5, 3, 7});
    const struct
    {
        std::u16string_view data;
        const char* date;
        std::u16string_view state;
        bool isEnabled = true;
    } cases[] = {
        {u"value='1899-12-31' modified='1'", "31 Dec 1899", u"31"},
        {u"value='2023-02-29' semanticError='odd'", "31 Dec 1899", u"30 odd"}, // No such day, so the old date stays.
        {u"value='03/07/2024' enabled='0'", "2 Mar 2009", u"34", false},
        {u"value='2024-03-07' enabled='maybe' available='0' modified='1'", "7 Mar 2024", u"29", false},
        {u"value='' enabled='true' refreshing='1'", "2 Mar 2009", u"34"},
    };
    for (const auto& [data, date, state, isEnabled] : cases) {
        Update(data);
        EXPECT_EQ(Date().text(), date) << ToUtf8(data);
        EXPECT_EQ(IconAndTooltipOf(Date()), state) << ToUtf8(data);
        EXPECT_EQ(!Date().isReadOnly(), isEnabled) << ToUtf8(data);
    }

    const QPointF place(5, 5);
    QWheelEvent wheel(place, Date().mapToGlobal(place), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&Date(), &wheel);
    EXPECT_EQ(Date().text(), "2 Mar 2009");
    EXPECT_FALSE(wheel.isAccepted()); // The page scrolls instead.
    EXPECT_EQ(TakeEntries(), std::vector<Text>{});
}

TEST_F(OnlineControl, AppliesSizesAndLocksFromTheLayout)
{
    dtm->controlsXml = u"<FdtStaticControl label='Device'/><FdtDatePickerControl tag='90' enabled='0'>"
                       u"<OverwriteSize controlWidth='180' controlHeight='30'/></FdtDatePickerControl><FdtBarControl/>";
    dtm->values = {{u"90", u"value='2024-03-07' enabled='1'"}, {u"Device", u"label='Pump' visible='0'"}};
    Open();
    const auto& date = Field<QLineEdit>(u"date");
    EXPECT_EQ(GeometryOnPage(date), QRect(248, 48, 180, 30));
    EXPECT_TRUE(date.isReadOnly());
    SavePicture("bar");

    QWidget* page = date.parentWidget()->parentWidget();
    const QImage bar = page->grab(QRect(22, 20, 400, 20)).toImage();
    EXPECT_EQ(bar.pixelColor(0, 0), QColor(32, 151, 64));
    EXPECT_EQ(bar.pixelColor(399, 19), QColor(139, 199, 89));
    const auto hasText = [&](int from, int to) { // Without text, all pixels in a column have the same color.
        for (int x = from; x < to; ++x)
            for (int y = 0; y < bar.height(); ++y)
                if (bar.pixel(x, y) != bar.pixel(x, 0)) return true;
        return false;
    };
    EXPECT_FALSE(hasText(0, 10));
    EXPECT_TRUE(hasText(10, 14));
}

TEST(OnlineControlWithoutQApplication, CannotBeCreated)
{
    const ApartmentScope apartment;
    ASSERT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK);
    EXPECT_THROW(ClassRegistry::Create(c_onlineControlProgId), ComError);
}
