// Tests the areas around the views of a user interface: status bar, navigation tree, buttons and toolbar.
#include "fdt/DtmNotification.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/StatusArea.h"
#include "ui/framework/ToolbarArea.h"

#include <QAccessible>
#include <QLabel>
#include <QPushButton>
#include <QToolButton>

namespace {

// Most tests open a layout first, change an area through the controller and then read the result
// back from the real widgets. Status() and IconOf() turn pictures into numbers, so one string
// comparison checks icons, texts, tooltips and their order together. IconOf() finds a picture only
// while the shared icons are loaded.
struct Areas : ControlTest
{
    // Returns the id of the shared icon in `shown`, or 0 if there is none.
    static int IconOf(const QPixmap& shown)
    {
        // A shown pixmap carries no id, so the pixels are compared at size 16. If two ids had the
        // same picture, the lower id would be returned. The check for null matters because an
        // empty picture would equal an icon that is not loaded.
        for (int id = 1; id <= 37; ++id)
            if (!shown.isNull() && CSharedIcons::GetIcon(id).pixmap(16).toImage() == shown.toImage()) return id;
        return 0;
    }

    // Returns the content of the status bar: "icon text [tooltip]" for each pane that is not empty.
    std::string Status()
    {
        std::string panes;
        QString tip;
        int icon = 0;
        // An icon and its text are separate labels. The icon and tooltip are therefore remembered
        // until the text label that follows them completes the pane.
        for (const QLabel* part : controller().GetStatusArea()->findChildren<QLabel*>()) {
            if (!part->pixmap().isNull()) icon = IconOf(part->pixmap());
            if (!part->toolTip().isEmpty()) tip = part->toolTip().remove("<span>").remove("</span>");
            if (part->geometry().width() == 16) continue; // Skip the icon. The next label contains the text.
            // A pane counts as soon as one of its three parts is present. A pane with only a
            // tooltip thus appears as "0 [AllDataLoaded]", where 0 means no icon.
            if (icon || !tip.isEmpty() || !part->text().isEmpty())
                panes += std::to_string(icon) + " " + part->text().toStdString() +
                         (tip.isEmpty() ? "" : "[" + tip.toStdString() + "]") + "; ";
            // Without this reset, the next pane would inherit the icon and tooltip of this one.
            icon = 0;
            tip.clear();
        }
        return panes;
    }

    // Asks Qt's accessibility layer instead of the widget, so the result is the name that a screen
    // reader receives.
    static std::string NameForScreenReaders(QWidget& part)
    {
        return QAccessible::queryAccessibleInterface(&part)->text(QAccessible::Name).toStdString();
    }

    CUIController& controller() { return *model->GetUIController(); }
};

} // namespace

// Loading the icons again for each window would let Qt's picture cache grow without limit.
TEST_F(Areas, LoadTheIconPicturesOnlyOnce)
{
    const auto load = [] {
        CSharedIcons::AddRef();
        // The cache key identifies the icon's content. The same key after a reload means that the
        // picture was reused.
        const qint64 picture = CSharedIcons::GetIcon(34).cacheKey();
        CSharedIcons::Release();
        // Proves that Release() gave up the last reference. Otherwise equal keys would only show
        // that the icons had stayed loaded.
        EXPECT_TRUE(CSharedIcons::GetIcon(34).isNull());
        return picture;
    };
    const qint64 first = load();
    // A null icon has the key 0, so two failed loads would also compare as equal.
    EXPECT_NE(first, 0);
    EXPECT_EQ(load(), first);
}

TEST_F(Areas, TheStatusBarShowsTheStateOfTheDtm)
{
    Open(c_twoPages);
    CStatusArea& status = *controller().GetStatusArea();
    status.UpdateUI(DtmNotification::DtmInfoChanged,
                    u"<DTMInfo state='GoingOnline' dataSetState='allDataLoaded' isCommunicating='1' "
                    u"modifiedInDevice='true'/>");
    EXPECT_EQ(Status(), "4 ; 16 [Communication with device is in progress]; 0 [AllDataLoaded]; "
                        "37 [Data modified in device]; ");
    // This notification has no dataSetState, so the pane "AllDataLoaded" must remain, while the
    // two flags set to 0 and false remove their panes.
    status.UpdateUI(DtmNotification::DtmInfoChanged,
                    u"<DTMInfo state='Online' isCommunicating='0' modifiedInDevice='false'/>");
    status.SetLockState(CStatusArea::DataSetLocked);
    status.SetDeviceStatus(CStatusArea::MaintenanceRequired);
    // The text must appear literally, with "&" not taken as a shortcut mark and "<b>" not taken as
    // formatting.
    status.SetMessageText(u"P&ID <b>");
    EXPECT_EQ(Status(), "5 Connected; 7 Data set locked; 0 [AllDataLoaded]; 11 [Maintenance required]; 0 P&ID <b>; ");
    // None of the shown states is mentioned here, so this must change nothing. Only the lock state
    // 0 below removes a pane.
    status.UpdateUI(DtmNotification::DtmInfoChanged, u"<DTMInfo name='x'/>");
    status.SetLockState(0);
    EXPECT_EQ(Status(), "5 Connected; 0 [AllDataLoaded]; 11 [Maintenance required]; 0 P&ID <b>; ");
}

TEST_F(Areas, TheTreeShowsTheWorstStateOfEachBranch)
{
    Open(c_twoPages);
    CNavigationArea& tree = *controller().GetNavigationArea();
    controller().UpdateView(5, u"<V><ControlData tag='19' value='3' modified='1'/></V>");
    // Entry 6 lies below entry 5. Its error must therefore outrank the modified value of view 5 in
    // the icon of entry 5.
    controller().UpdateView(6, u"<V><ControlData tag='21' value='3' semanticError='wrong'/></V>");
    const auto icons = [&] {
        return std::pair(IconOf(tree.FindItem(5)->icon(0).pixmap(16)), IconOf(tree.FindItem(6)->icon(0).pixmap(16)));
    };
    tree.RefreshIcons();
    EXPECT_EQ(tree.GetMaxState(), 2);
    EXPECT_EQ(icons(), std::pair(0, 0)); // The tree does not show icons by default.
    tree.ShowIcons(true);
    EXPECT_EQ(icons(), std::pair(30, 30));
    EXPECT_EQ(tree.GetMaxState(), 2);
    controller().UpdateView(6, u"<V><ControlData tag='21' value='3' semanticError=''/></V>");
    controller().UpdateView(6, u"<V><ControlData tag='21' value='3'/></V>");
    // With the error gone, entry 5 falls back to its own modified state (31) and entry 6 has
    // nothing to report (34).
    EXPECT_EQ(icons(), std::pair(31, 34));
    tree.ShowIcons(false);
    // Hiding the icons also resets the state to 0, although RefreshIcons() found 2 above while
    // they were hidden.
    EXPECT_EQ(tree.GetMaxState(), 0);
    // An entry in a collapsed branch has no visible rectangle to click on.
    tree.ExpandAll();
    QTest::mouseClick(tree.viewport(), Qt::RightButton, {}, tree.visualItemRect(tree.FindItem(6)).center());
    EXPECT_EQ(controller().GetActiveViewId(), 6);

    // An entry that still has an entry below it is not removed.
    EXPECT_FALSE(tree.RemoveEntry(tree.FindItem(5)));
    tree.RemoveChildEntries(tree.FindItem(5));
    EXPECT_EQ(tree.FindItem(6), nullptr);
}

TEST_F(Areas, ButtonsAreBesideTheLogoAndGrowWithTheirText)
{
    Open(c_twoPages);
    CActionArea& actions = *controller().GetActionArea();
    // The layout already uses the id 101 for its "Close" button, so a second button with that id
    // is refused.
    EXPECT_FALSE(actions.AddButton(101, u"Again"));
    EXPECT_TRUE(actions.AddButton(7, u"Left", CActionArea::Left));
    const auto* left = Find<QPushButton>("Left");
    EXPECT_EQ(left->x(), 10);

    QPixmap logo(40, 52); // Twice as high as the space for a logo, so the logo is scaled down.
    logo.fill(Qt::red);
    const QString file = QString::fromStdString(Settings::HomeFolder() / "logo.png");
    ASSERT_TRUE(logo.save(file));
    EXPECT_TRUE(actions.SetBitmapFromFile(FromQt(file)));
    EXPECT_FALSE(actions.SetBitmapFromFile(u"/missing.png"));
    // The logo is halved to 20 by 26. The button moves right by its width of 20 plus 13, from 10
    // to 43. The missing file has not removed the logo.
    EXPECT_EQ(left->x(), 20 + 13 + 10);

    const int end = Find<QPushButton>("Close")->geometry().right();
    EXPECT_TRUE(actions.SetButtonText(u"Close this user interface & go on", 101));
    const auto* close = Find<QPushButton>("Close this user interface && go on");
    EXPECT_GE(close->width(), close->sizeHint().width());
    // The longer text makes the button grow to the left, because its right edge stays in place.
    EXPECT_EQ(close->geometry().right(), end);
    EXPECT_TRUE(actions.RemoveButton(100));
    EXPECT_FALSE(actions.RemoveButton(100));
}

TEST_F(Areas, ButtonsCanBeRemovedWithoutAController)
{
    CActionArea actions;
    EXPECT_TRUE(actions.AddButton(1, u"Help"));
    EXPECT_TRUE(actions.RemoveButton(1));
    // No event loop runs here, so a button that is to be deleted later would still exist without
    // this call.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(actions.findChild<QPushButton*>());
}

TEST_F(Areas, TheToolbarSendsCommands)
{
    Open(c_twoPages);
    CToolbarArea& toolbar = *controller().GetToolbarArea();
    controller().HideToolbar(false);
    std::string clicks;
    model->onEvent = [&](CUIEventBase& event) {
        if (const auto* action = dynamic_cast<CActionEvent*>(&event))
            clicks += std::to_string(action->GetActionId()) + "/" + std::to_string(action->GetCheckState()) + " ";
    };
    toolbar.AddButtonWithIcon(1, CSharedIcons::GetIcon(20), CToolbarArea::ToggleChecked, u"Tree");
    toolbar.AddSeparator();
    toolbar.AddButtonWithIcon(2, CSharedIcons::GetIcon(16), CToolbarArea::Push, Text(256, u'x'));
    toolbar.AddButtonWithIcon(3, QIcon(), CToolbarArea::Push, u"no picture");
    toolbar.AddButtonFromFile(4, u"/missing.png", CToolbarArea::Push, u"no file");
    const auto buttons = FindAll<QToolButton>();
    // Entries 3 and 4 have no usable picture and get no button.
    ASSERT_EQ(buttons.size(), 2u);
    Click(*buttons[0]);
    Click(*buttons[0]);
    Click(*buttons[1]);
    // The toggle button reports its new state, 1 and then 0. A push button reports 2.
    EXPECT_EQ(clicks, "1/1 1/0 2/2 ");
    // The tooltip has 256 characters, one more than fits, so it is cut after 255 and gets three
    // dots.
    EXPECT_EQ(buttons[1]->toolTip(), "<span>" + QString(255, 'x') + "...</span>");
    toolbar.EnableButton(2, false);
    EXPECT_EQ(buttons[1]->toolTip(), "<span>This button is currently disabled!</span>");
    SavePicture("toolbar");
}

TEST_F(Areas, HaveNamesForScreenReaders)
{
    Open(c_twoPages);
    EXPECT_EQ(NameForScreenReaders(*Find<QLineEdit>()), "Busy retries times");
    controller().UpdateView(5, u"<V><ControlData tag='19' label='Wait' unit='s'/></V>");
    // The name joins label and unit, and it must follow when new data changes them.
    EXPECT_EQ(NameForScreenReaders(*Find<QLineEdit>()), "Wait s");
    EXPECT_EQ(NameForScreenReaders(*controller().GetNavigationArea()), "Pages");

    controller().GetToolbarArea()->AddButtonWithIcon(2, CSharedIcons::GetIcon(16), CToolbarArea::PushDisabled,
                                                     u"P&ID <b>");
    // A button without text takes its name from the tooltip, without the span tags that the
    // tooltip is wrapped in.
    EXPECT_EQ(NameForScreenReaders(*Find<QToolButton>()), "P&ID <b>");
}
