// The online user interface on the installed DTM, which is connected to a simulated multiplexer.
#include "tests/ui/InstalledControl.h"
#include "platform/Format.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/QtText.h"
#include "ui/framework/controls/FdtImageControl.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QToolButton>
#include <QTreeWidgetItemIterator>

namespace {

struct OnlinePages : InstalledControl
{
    using Setting = std::pair<std::uint8_t, Bytes>; // A command and its data.

    // The multiplexer has these settings when the window opens.
    void OpenWith(std::initializer_list<Setting> settings)
    {
        for (const auto& [command, data] : settings)
            plant.Exchange({.isLong = false, .bytes = {0}}, command, data);
        GoOnline();
        OpenWindow(u"Onskor.UICtrl", 3);
        WaitForTree();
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
        return ToQt(texts.SelectOne(u"//text[@key={}]", {key}).InnerText());
    }
    void SelectPage(std::u16string_view key) const
    {
        auto* tree = Find<CNavigationArea>();
        tree->setCurrentItem(tree->findItems(Say(key), Qt::MatchRecursive | Qt::MatchExactly).value(0));
    }

    // What the multiplexer has got since the last call, as "145 0402, 128".
    std::string TakeSent()
    {
        std::string sent;
        for (const Multiplexer::Exchanged& each : plant.TakeExchanges()) {
            if (each.target != Multiplexer::c_self) continue;
            if (!sent.empty()) sent += ", ";
            sent += std::to_string(each.command);
            for (const std::uint8_t& byte : each.request)
                sent += (&byte == each.request.data() ? " " : "") + ToUtf8(Format(u"%02X", byte));
        }
        return sent;
    }
    // Waits until all that was expected has been sent, and nothing else.
    void ExpectSent(const std::string& expected)
    {
        std::string sent;
        EXPECT_TRUE(QTest::qWaitFor([&] {
            if (const std::string more = TakeSent(); !more.empty()) sent += (sent.empty() ? "" : ", ") + more;
            return sent.size() >= expected.size();
        }));
        EXPECT_EQ(sent, expected);
    }

    // What stands there on the page that is shown.
    template <typename T>
    T* At(int x, int y) const
    {
        for (T* each : FindAll<T>())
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
    EXPECT_EQ(entries, Say(u"online_par_menu") + "\n  " + Say(u"dev_data_menu") + "\n  " +
                           Say(u"conn_settings_menu") + "\n    " + Say(u"more_conn_settings_menu") + "\n  " +
                           Say(u"command_48_menu") + "\n  " + Say(u"hart_port_menu") + "\nRead Event Log\n");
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

    Enter(*busy, "9"); // Not valid: it is not sent, and the old value comes back.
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

    plant.AnswerWith(Multiplexer::c_self, 128, Multiplexer::Reply{5, 0, {}});
    SelectPage(u"dev_data_menu");
    SelectPage(u"conn_settings_menu");
    for (QWidget* input : {static_cast<QWidget*>(busy), static_cast<QWidget*>(master)}) {
        const auto& row = dynamic_cast<const CFdtControlBase&>(*input->parentWidget());
        EXPECT_TRUE(QTest::qWaitFor([&] { return row.GetState() == CFdtControlBase::NotAvailable; }));
        EXPECT_FALSE(CanBeChanged(*input));
    }
}
