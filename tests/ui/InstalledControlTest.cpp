// The online user interface on the installed DTM, which is connected to a simulated multiplexer.
#include "tests/ui/InstalledControl.h"
#include "fdt/DtmNotification.h"
#include "fdt/IUpdateUI.h"
#include "tests/ui/DtmWithMethodButtons.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/QtText.h"
#include "ui/framework/controls/FdtImageControl.h"
#include "ui/framework/views/ApplicationViewBase.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QToolButton>
#include <QToolTip>
#include <QTreeWidgetItemIterator>

namespace {

struct OnlinePages : InstalledControl
{
    using Setting = std::pair<std::uint8_t, Bytes>; // A command and its data.

    // The multiplexer has these settings when the window opens.
    ComPtr<IUnknown> OpenWith(std::initializer_list<Setting> settings)
    {
        for (const auto& [command, data] : settings)
            plant.Exchange({.isLong = false, .bytes = {0}}, command, data);
        GoOnline();
        ComPtr<IUnknown> control = OpenWindow(u"Onskor.UICtrl", 3);
        WaitForTree();
        return control;
    }
    // The checks have ended.
    void WaitForTree()
    {
        ASSERT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));
        plant.TakeExchanges();
    }
    ~OnlinePages() override
    {
        EXPECT_TRUE(!widget || frame->CloseControl(u"window 1"));
        delete widget;
    }

    static QString Say(std::u16string_view key)
    {
        static const XmlDocument texts = LoadXmlFile(Settings::Home() / "installed/NLS/Language.xml").document;
        const XmlNode text = texts.SelectOne(u"//text[@key={}]", {key});
        return ToQt(text ? text.InnerText() : Text(key));
    }
    void SelectPage(std::u16string_view key) const
    {
        auto* tree = Find<CNavigationArea>();
        tree->setCurrentItem(tree->findItems(Say(key), Qt::MatchRecursive | Qt::MatchExactly).value(0));
    }

    // Waits until all that was expected has been sent, and nothing else.
    void ExpectSent(const std::string& expected)
    {
        std::string sent;
        EXPECT_TRUE(QTest::qWaitFor([&] {
            if (const std::string more = SentCommands(); !more.empty()) sent += (sent.empty() ? "" : ", ") + more;
            return sent.size() >= expected.size();
        }));
        EXPECT_EQ(sent, expected);
    }

    // What stands there on the page that is shown.
    template <typename T>
    T* At(int x, int y) const
    {
        for (const CApplicationViewBase* page : FindAll<CApplicationViewBase>())
            for (T* each : page->widget()->findChildren<T*>())
                if (each->isVisible() && PlaceOnPage(*each).topLeft() == QPoint(x, y)) return each;
        return nullptr;
    }
    template <typename T>
    T* Shown(const QString& text) const
    {
        for (T* each : FindAll<T>())
            if (each->isVisible() && each->text() == text) return each;
        return nullptr;
    }
    bool Press(const QString& text) const
    {
        auto* button = Shown<QPushButton>(text);
        if (button) Click(*button);
        return button;
    }
    bool IsToldOnIcon(const QString& text) const
    {
        return std::ranges::any_of(FindAll<QLabel>(),
                                   [&](const QLabel* icon) { return icon->toolTip().contains(text.toHtmlEscaped()); });
    }
    static bool CanBeChanged(const QWidget& input)
    {
        const auto* field = qobject_cast<const QLineEdit*>(&input);
        return field ? !field->isReadOnly() : input.isEnabled();
    }
    // Its value has come.
    static void WaitFor(const QWidget& input)
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return CanBeChanged(input); }));
    }
};

} // namespace

TEST_F(OnlinePages, ShowAndChangeNumbers)
{
    OpenWith({{145, {1, 2}}});
    EXPECT_TRUE(Find<QLabel>("Zorvik KX20 Multiplexer"));
    EXPECT_TRUE(Find<QLabel>("Zorvik"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<QLabel>("Connected"); }));

    SelectPage(u"conn_settings_menu");
    const auto field = [&](const char* text) -> QLineEdit* {
        for (QLineEdit* edit : FindAll<QLineEdit>())
            if (edit->isVisible() && edit->text() == text) return edit;
        return nullptr;
    };
    EXPECT_TRUE(QTest::qWaitFor([&] { return field("1") && field("2"); })); // Busy retries, communication retries.
    Save("connection settings");
    plant.TakeExchanges();
    Enter(*field("1"), "3");
    ExpectSent("145 0302, 128");

    Click(*Find<QPushButton>("Close"));
    frame->WaitFor(u"CloseActiveXControlRequest(window 1");
    EXPECT_FALSE(frame->CloseControl(u"window 1")); // It has done so.
    delete widget;
}

TEST_F(OnlinePages, ShowThePictureListsAndFlags)
{
    plant.SetIdentity({.maker = 64, .type = 239, .id = {5, 6, 7}, .flags = 5});
    OpenWith({{147, {3}}});
    const QWidget* picture = Find<CFdtImageControl>();
    ASSERT_TRUE(picture);
    EXPECT_EQ(PlaceOnPage(*picture), QRect(22, 48, 480, 320));

    SelectPage(u"conn_settings_menu");
    QComboBox* list = nullptr;
    for (QComboBox* each : FindAll<QComboBox>())
        if (PlaceOnPage(*each).topLeft() == QPoint(248, 168)) list = each;
    ASSERT_TRUE(list);
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->currentText() == "3: loop current and all dynamic variables"; }));
    plant.TakeExchanges();
    Click(*list);
    QTest::keyClicks(list->view(), "2");
    QTest::keyClick(list->view(), Qt::Key_Return);
    ExpectSent("147 02, 128");

    SelectPage(u"dev_data_menu");
    const std::vector<QCheckBox*> flags = FindAll<QCheckBox>();
    const auto areShown = [&] { return flags[0]->isChecked() && !flags[1]->isChecked() && flags[2]->isChecked(); };
    ASSERT_EQ(flags.size(), 3u);
    EXPECT_TRUE(QTest::qWaitFor(areShown));
    for (QCheckBox* flag : flags)
        Click(*flag);
    EXPECT_TRUE(areShown());
    Save("device data");
}

TEST_F(OnlinePages, BeginWithTheChecks)
{
    parent->Listen([this](const PeerCall& call) { // The answer to the DTM's first command is kept back.
        if (call.method == u"TransactionRequest") parent->AnswerWhen(When::Told);
    });
    GoOnline();
    OpenWindow(u"Onskor.UICtrl", 3);
    auto* tree = Find<CNavigationArea>();
    EXPECT_FALSE(tree->isVisible());
    EXPECT_FALSE(Find<QToolButton>()->isVisible());
    auto* text = Shown<QLabel>(Say(u"ONLINE_CONSISTENCY_LOADING"));
    auto* bar = Find<QProgressBar>();
    ASSERT_TRUE(text);
    EXPECT_EQ(bar->value(), 0);
    Resize(600, 70 + 400 + 46 + 22); // Around a view of 600 x 400.
    QTest::qWait(0);
    Save("progress");
    EXPECT_EQ(text->geometry(), QRect(20, 170, 560, 20));
    EXPECT_EQ(bar->geometry(), QRect(20, 190, 560, 20));

    bool hasReturned = false; // To the normal screen, before the end.
    const auto follow = [&] { hasReturned |= tree->isVisible() && bar->value() < 100; };
    QObject::connect(bar, &QProgressBar::valueChanged, follow);
    parent->Listen([](const PeerCall&) {});
    parent->AnswerWhen(When::Afterwards);
    EXPECT_TRUE(parent->Answer());
    WaitForTree();
    EXPECT_FALSE(hasReturned);
    QTest::qWait(0);
    Save("first page");

    QString entries;
    for (QTreeWidgetItemIterator item(tree); *item; ++item) {
        for (const QTreeWidgetItem* above = (*item)->parent(); above; above = above->parent())
            entries += "  ";
        entries += (*item)->text(0) + "\n";
    }
    EXPECT_EQ(entries, Say(u"online_par_menu") + "\n  " + Say(u"dev_data_menu") + "\n  " + Say(u"conn_settings_menu") +
                           "\n    " + Say(u"more_conn_settings_menu") + "\n  " + Say(u"command_48_menu") + "\n  " +
                           Say(u"hart_port_menu") + "\nRead Event Log\n");
    EXPECT_EQ(tree->currentItem()->text(0), Say(u"online_par_menu"));
    EXPECT_TRUE(tree->hasFocus());
    EXPECT_TRUE(Shown<QLabel>(Say(u"online_par_menu")));

    const std::vector<QToolButton*> tools = FindAll<QToolButton>();
    ASSERT_EQ(tools.size(), 2u);
    EXPECT_TRUE(tools[0]->isVisible());
    Click(*tools[0]);
    EXPECT_FALSE(tree->isVisible());
    Click(*tools[0]);
    EXPECT_TRUE(tree->isVisible());
    Click(*tools[1]);
    EXPECT_NE(frame->WaitFor(u"OnPrint(T1").arguments[1].find(u"functionId=\"3\""), Text::npos);
}

TEST_F(OnlinePages, LockValuesUntilTheyAreRead)
{
    OpenWith({{151, {1}}, {149, {1}}, {153, {2}}, {147, {3}}, {145, {3, 2}}});
    SelectPage(u"conn_settings_menu");
    auto* master = At<QComboBox>(248, 48);
    auto* busy = At<QLineEdit>(248, 208);
    ASSERT_TRUE(master && busy);
    EXPECT_FALSE(CanBeChanged(*master) || CanBeChanged(*busy));
    ExpectSent("128");
    WaitFor(*At<QLineEdit>(248, 248));
    constexpr const char16_t* c_choices[] = {u"gender_1_EnumDescr", u"scanmode_1_EnumDescr",
                                             u"searchalgorithm_2_EnumDescr", u"scancommand_3_EnumDescr"};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(At<QComboBox>(248, 48 + 40 * i)->currentText(), Say(c_choices[i]));
    EXPECT_EQ(busy->text(), "3");
    EXPECT_EQ(At<QLineEdit>(248, 248)->text(), "2");
    Save("connection settings");

    Enter(*busy, "4");
    EXPECT_FALSE(CanBeChanged(*busy));
    ExpectSent("145 0402, 128");
    WaitFor(*busy);
    EXPECT_EQ(busy->text(), "4");
    EXPECT_TRUE(busy->hasFocus());

    Type(*busy, "x");
    EXPECT_EQ(busy->text(), "4");
    Type(*busy, "9"); // Not valid: it is not sent, and the old value comes back.
    EXPECT_TRUE(IsToldOnIcon("Numeric value must be within 0 and 5"));
    QTest::keyClick(busy, Qt::Key_Return);
    ExpectSent("128");
    WaitFor(*busy);
    EXPECT_EQ(busy->text(), "4");

    master->setFocus();
    QTest::keyClick(master, Qt::Key_Up);
    EXPECT_FALSE(master->isEnabled());
    EXPECT_FALSE(At<QComboBox>(248, 88)->hasFocus());
    QTest::keyClick(window->focusWidget(), Qt::Key_Up); // Reaches nobody.
    ExpectSent("151 00, 128");
    WaitFor(*master);
    EXPECT_TRUE(master->hasFocus());
    EXPECT_EQ(master->currentText(), Say(u"gender_0_EnumDescr"));

    auto* scan = At<QComboBox>(248, 88);
    WaitFor(*busy);
    WaitFor(*scan);
    Type(*busy, "2"); // Entered by a click elsewhere.
    Click(*scan);
    ExpectSent("145 0202, 128");
    WaitFor(*scan);
    EXPECT_TRUE(scan->hasFocus());

    plant.AnswerWith(Multiplexer::c_self, 128, Multiplexer::Reply{5, 0, {}});
    SelectPage(u"dev_data_menu");
    SelectPage(u"conn_settings_menu");
    for (QWidget* input : {static_cast<QWidget*>(busy), static_cast<QWidget*>(master)}) {
        const auto& row = dynamic_cast<const CFdtControlBase&>(*input->parentWidget());
        EXPECT_TRUE(QTest::qWaitFor([&] { return row.GetState() == CFdtControlBase::NotAvailable; }));
        EXPECT_FALSE(CanBeChanged(*input));
    }
}

TEST_F(OnlinePages, KeepTheFocusInADate)
{
    Bytes tagDescriptorAndDate(21);
    std::ranges::copy(Bytes{7, 3, 124}, tagDescriptorAndDate.end() - 3);
    OpenWith({{18, tagDescriptorAndDate}});
    SelectPage(u"dev_data_menu");
    auto* date = At<QDateEdit>(248, 248);
    ASSERT_TRUE(date);
    EXPECT_EQ(date->size(), QSize(150, 28));
    WaitFor(*date);
    EXPECT_EQ(date->date(), QDate(2024, 3, 7));
    plant.TakeExchanges();
    date->setFocus();
    date->setDate({1899, 12, 31});
    QTest::keyClick(date, Qt::Key_Return);
    EXPECT_EQ(date->date(), QDate(1899, 12, 31));
    EXPECT_TRUE(IsToldOnIcon(Say(u"DATEPARAMETER_INVALID_DATE_FORMAT")));
    EXPECT_EQ(SentCommands().find("18 "), std::string::npos);
    Save("date");
    EXPECT_EQ(date->date(), QDate(1899, 12, 31));

    const QRect place = Place(*date);
    date->setDate({2024, 3, 9});
    QTest::keyClick(date, Qt::Key_Return);
    EXPECT_FALSE(date->isEnabled());
    std::string sent;
    EXPECT_TRUE(QTest::qWaitFor([&] { return (sent += SentCommands()).find("09037C") != std::string::npos; }));
    WaitFor(*date);
    EXPECT_TRUE(date->hasFocus());
    EXPECT_EQ(Place(*date), place); // The page has not moved.
}

TEST_F(OnlinePages, ReadAgainWhatChangesByItself)
{
    const std::filesystem::path file = Settings::Home() / "installed/XML/DTMSettings.xml";
    const XmlDocument settings = LoadXmlFile(file).document;
    settings.SelectOne(u"//@TimeInterval").SetText(u"200");
    std::ofstream(file) << ToUtf8(settings.Xml());
    frame->Add({.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = parent});

    const auto count = [this](std::uint8_t messages) {
        Bytes counts(24);
        counts[3] = messages;
        plant.AnswerAsUsual();
        plant.AnswerWith(Multiplexer::c_self, 142, Multiplexer::Reply{0, 0, counts});
    };
    count(7);
    OpenWith({});
    SelectPage(u"hart_port_menu");
    auto* first = At<QLineEdit>(248, 48);
    ASSERT_TRUE(first);
    EXPECT_TRUE(QTest::qWaitFor([&] { return first->text() == "7"; }));
    EXPECT_EQ(At<QLineEdit>(248, 248)->text(), "0");
    count(8);
    EXPECT_TRUE(QTest::qWaitFor([&] { return first->text() == "8"; }));
    plant.TakeExchanges();
    ExpectSent("142, 142");

    SelectPage(u"online_par_menu");
    frame->WaitFor(u"parent.TransactionRequest"); // One that was on its way.
    QTest::qWait(50);
    plant.TakeExchanges();
    QTest::qWait(500);
    EXPECT_EQ(SentCommands(), "");
}

TEST_F(OnlinePages, ShowTheEventLog)
{
    plant.AddEvent({.number = 3, .time = 32000, .loop = 2, .text = "Pump"});
    OpenWith({});
    const auto shows = [&](const QStringList& texts) {
        QStringList shown;
        for (const QLineEdit* field : FindAll<QLineEdit>())
            if (field->isVisible()) shown.append(field->text());
        return shown == texts;
    };
    SelectPage(u"Read Event Log");
    auto* reset = At<QPushButton>(243, 271);
    auto* acknowledge = At<QPushButton>(377, 271);
    ASSERT_TRUE(reset && acknowledge);
    EXPECT_EQ(reset->text(), Say(u"RELVIEW_RESET"));
    EXPECT_EQ(acknowledge->size(), QSize(122, 33));
    EXPECT_FALSE(reset->isEnabled() || acknowledge->isEnabled());
    ExpectSent("243 00");
    WaitFor(*acknowledge);
    EXPECT_TRUE(shows({"1", "3", "1", "2", "Pump"}));
    Save("event log");
    Resize(1100, 700);
    QTest::qWait(0);
    Save("event log, large");

    acknowledge->setFocus();
    QTest::keyClick(acknowledge, Qt::Key_Space);
    EXPECT_FALSE(acknowledge->isEnabled());
    ExpectSent("243 03");
    WaitFor(*acknowledge);
    EXPECT_TRUE(acknowledge->hasFocus());
    EXPECT_TRUE(shows({"0", "0", "", "0", ""}));

    plant.SetDuration(42, 1);
    Click(*reset);
    SelectPage(u"online_par_menu"); // The answers come all the same.
    std::string sent;
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return (sent += SentCommands() + " ").find("243 00") != std::string::npos; }, 20000));
    EXPECT_EQ(sent.find("42"), sent.find_first_not_of(' '));
    SelectPage(u"Read Event Log");
    WaitFor(*reset);
}

struct OnlineMethods : OnlinePages
{
    OnlineMethods()
    {
        ComPtr<IUnknown>& place = frame->Dtm(u"T1").dtm;
        GoOnline();
        const ComPtr<IUnknown> own = std::exchange(place, static_cast<IDtm*>(&buttons));
        control = OpenWindow(u"Onskor.UICtrl", 3).As<IDtmActiveXControl>();
        place = own;
        WaitForTree();
    }
    ~OnlineMethods() override
    {
        EXPECT_TRUE(frame->CloseControl(u"window 1"));
        delete widget;
    }

    DtmWithMethodButtons buttons{frame->Dtm(u"T1").dtm, 50001, {u"write_mux_mode", u"rebuild_loop"}};
    ComPtr<IDtmActiveXControl> control;
};

TEST_F(OnlineMethods, TakeTheWindowUntilTheyHaveEnded)
{
    const QString ok = Say(u"METHOD_LABEL_OK"), cancel = Say(u"METHOD_LABEL_CANCEL");
    auto* tree = Find<CNavigationArea>();
    auto* close = Shown<QPushButton>(Say(u"BUTTON_CLOSE"));
    auto* start = Shown<QPushButton>(Say(u"write_mux_mode_Label"));
    ASSERT_TRUE(start && close);
    Click(*start);
    ASSERT_TRUE(QTest::qWaitFor([&] { return Shown<QPushButton>(ok); }));
    QTest::qWait(0);
    Save("method");
    EXPECT_FALSE(tree->isVisible() || Find<QToolButton>()->isVisible() || close->isEnabled());
    EXPECT_TRUE(At<QLabel>(22, 20));
    EXPECT_EQ(At<QLabel>(22, 48)->size(), QSize(400, 100));
    EXPECT_EQ(PlaceOnPage(*Shown<QPushButton>(ok)), QRect(22, 156, 180, 28));
    EXPECT_EQ(PlaceOnPage(*Shown<QPushButton>(cancel)), QRect(224, 156, 180, 28));
    EXPECT_TRUE(Shown<QPushButton>(ok)->hasFocus());
    EXPECT_TRUE(Press(ok));
    ExpectSent("247 01");
    WaitFor(*close);
    EXPECT_TRUE(start->isVisible() && start->hasFocus() && tree->isVisible() && Find<QToolButton>()->isVisible());

    Click(*start);
    ASSERT_TRUE(QTest::qWaitFor([&] { return Shown<QPushButton>(ok); }));
    frame->TakeCalls();
    VARIANT_BOOL canClose = VARIANT_TRUE;
    EXPECT_EQ(control->PrepareToRelease(&canClose), S_OK);
    EXPECT_EQ(canClose, VARIANT_FALSE);
    EXPECT_NE(ToQt(frame->WaitFor(u"UserDialog(T1").arguments[1]).indexOf(Say(u"ONLINEUI_CANNOT_CLOSE_UI")), -1);
    parent->AbortConnection();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Shown<QLabel>("Connected"); }));
    EXPECT_TRUE(Shown<QPushButton>(ok)->isEnabled());
    EXPECT_TRUE(Press(cancel));
    EXPECT_TRUE(QTest::qWaitFor([&] { return start->isVisible(); }));
}

TEST_F(OnlineMethods, TakeNoInvalidEntry)
{
    const QString ok = Say(u"METHOD_LABEL_OK"), cancel = Say(u"METHOD_LABEL_CANCEL");
    Click(*Shown<QPushButton>(Say(u"rebuild_loop_Label")));
    EXPECT_TRUE(QTest::qWaitFor([&] { return Press(ok); }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return At<QLineEdit>(248, 76); }));
    QTest::qWait(0);
    Save("input");
    auto* number = At<QLineEdit>(248, 76);
    EXPECT_TRUE(number->hasFocus());
    EXPECT_EQ(number->selectedText(), "1");
    EXPECT_EQ(PlaceOnPage(*Shown<QPushButton>(ok)).topLeft(), QPoint(22, 116));
    plant.TakeExchanges();

    QTest::keyClick(number, Qt::Key_Delete);
    EXPECT_TRUE(Press(ok));
    EXPECT_TRUE(number->hasFocus());
    EXPECT_TRUE(QToolTip::text().contains(Say(u"UI_TEXT_22")));
    EXPECT_EQ(SentCommands(), "");
    QTest::keyClicks(number, "3");
    EXPECT_TRUE(Press(ok));
    ExpectSent("154 0200");

    // The page counts down. A click on its button may take longer than one of its texts.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !At<QLineEdit>(248, 76) && Shown<QPushButton>(cancel); }));
    auto* button = Shown<QPushButton>(cancel);
    Save("delay");
    const auto text = [&] { return At<QLabel>(22, 48)->text(); };
    const QString before = text();
    QTest::mousePress(button, Qt::LeftButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return text() != before; }));
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));
}

TEST_F(OnlinePages, LockEverythingWithTheWrongMultiplexer)
{
    plant.SetIdentity({.maker = 1, .type = 2, .id = {5, 6, 7}});
    GoOnline();
    frame->TakeCalls();
    OpenWindow(u"Onskor.UICtrl", 3);
    WaitForTree();
    SelectPage(u"conn_settings_menu");
    frame->WaitFor(u"UserDialog(T1");
    QTest::qWait(50);
    EXPECT_EQ(Count(frame->TakeCalls(), u"UserDialog"), 1);
    for (const QWidget* input :
         {static_cast<QWidget*>(At<QComboBox>(248, 48)), static_cast<QWidget*>(At<QLineEdit>(248, 208))})
        EXPECT_FALSE(CanBeChanged(*input));
}

TEST_F(OnlinePages, OutlastManyViews)
{
    const auto control = OpenWith({}).As<IUpdateUI>();
    auto* tree = Find<CNavigationArea>();
    for (int i = 0; i < 20; ++i)
        for (QTreeWidgetItemIterator item(tree); *item; ++item)
            if ((*item)->text(0) != "Read Event Log") tree->setCurrentItem(*item);
    EXPECT_LT(FindAll<CApplicationViewBase>().size(), 12u);
    SelectPage(u"Read Event Log");
    WaitFor(*Shown<QPushButton>(Say(u"RELVIEW_ACKNOWLEDGE")));

    frame->TakeCalls();
    control->UpdateUI(DtmNotification::ConsistencyUploadStarts, Variant(u"").Get());
    EXPECT_TRUE(Shown<QLabel>(Say(u"ONLINE_CONSISTENCY_START")));
    control->UpdateUI(DtmNotification::ConsistencyUploadHasEnded, Variant(u"error").Get());
    EXPECT_EQ(Count(frame->TakeCalls(), u"UserDialog"), 1);
    EXPECT_TRUE(tree->isVisible());
    EXPECT_TRUE(Shown<QPushButton>(Say(u"RELVIEW_ACKNOWLEDGE")));
}
