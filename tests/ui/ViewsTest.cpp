// Tests how views and navigation entries are created from a layout description, and where controls are placed.
#include "tests/ui/ControlTest.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/IApplicationView.h"
#include "ui/framework/views/IApplicationViewLayout.h"
#include "ui/framework/views/LayoutManagerFactory.h"

#include <QScrollBar>

namespace {

struct Views : ControlTest
{
    using ControlTest::ControlTest;

    CUIController& Controller() const { return *model->GetUIController(); }
    // Adds the root element, so `content` can hold a navigation area and an application area side
    // by side.
    void Load(std::u16string_view content) const { Controller().LoadLayout(u"<L>" + Text(content) + u"</L>"); }
    // Returns an empty text if no entry is selected, so tests can compare the result without
    // checking for null.
    Text SelectedEntry() const
    {
        const NavigationEntry* entry = Find<CNavigationArea>()->GetSelectedEntry();
        return entry ? FromQt(entry->text(0)) : Text();
    }
};

// Pages made here stack their controls in a single column. Tests that need explicit positions must
// write their own GenericView without this layout manager.
Text Page(int id, std::u16string_view controls = {})
{
    return u"<GenericView viewId='" + NumberToText(id) + u"' layoutManager='SingleColumnLayout'>" + Text(controls) +
           u"</GenericView>";
}

} // namespace

TEST_F(Views, AreReplacedByANewLayout)
{
    Open(c_twoPages);
    Controller().ActivateView(6);
    Find<CNavigationArea>()->SelectEntry(6);
    model->TakeEvents();
    // The layout defines view 6 twice, and the later definition wins, as the tag "new" shows
    // below. The view number "6x" is read as 6, because characters after the digits are ignored
    // here.
    Load(u"<NavigationArea><Entry label='A'/><Entry label='B' tag='b' assignedApplicationViewId='6x'/></NavigationArea>"
         u"<ApplicationArea>" +
         Page(6) + Page(6, u"<FdtTextControl tag='new'/>") + u"</ApplicationArea>");
    EXPECT_EQ(SelectedEntry(), u"B"); // View 6 is still active, so its new entry is selected.
    EXPECT_EQ(model->TakeEvents(), u"active 6\n");
    EXPECT_EQ(Controller().GetView(6)->GetControlsXml(),
              u"<ListOfControls id=\"6\"><Control tag=\"new\"/></ListOfControls>");
    EXPECT_TRUE(Controller().GetView(5)); // A view that is not in the new layout is kept.
    EXPECT_EQ(Find<CNavigationArea>()->FindEntryByTag(u"b")->viewId, 6);
    // Entry A has neither a tag nor a view, so it is found under the empty tag and its view number
    // is 0.
    EXPECT_EQ(Find<CNavigationArea>()->FindEntryByTag(u"")->viewId, 0);

    Load(u"<ApplicationArea>" + Page(7) + u"</ApplicationArea>");
    EXPECT_EQ(SelectedEntry(), u"B"); // A layout without navigation entries keeps the old ones.
    // The elements are not closed, so this layout must be ignored without an exception. The check
    // for events below covers this call and the previous one.
    Controller().LoadLayout(u"<L><NavigationArea>");
    EXPECT_EQ(model->TakeEvents(), u"");
    // Entry C replaces A and B but belongs to view 5. View 6 is still active, so no entry is
    // selected. The tree stays visible because only "1" hides it, not "true".
    Load(u"<NavigationArea hide='true'><Entry label='C' assignedApplicationViewId='5'/></NavigationArea>");
    EXPECT_EQ(SelectedEntry(), u"");
    EXPECT_EQ(model->TakeEvents(), u"");
    EXPECT_FALSE(Controller().IsNavigationTreeHidden());
    Load(u"<NavigationArea hide='1'/>");
    EXPECT_TRUE(Controller().IsNavigationTreeHidden());
}

TEST_F(Views, KeepTheirScrollPositionWhenTheNavigationTreeIsHidden)
{
    Text fields;
    // Fifty fields make the page taller than the window. Otherwise the scroll bar's maximum would
    // be 0 and the test would prove nothing.
    for (int tag = 0; tag < 50; ++tag)
        fields += u"<FdtTextControl tag='" + NumberToText(tag) + u"'/>";
    Open(u"<L><NavigationArea><Entry label='A' assignedApplicationViewId='1'/></NavigationArea><ApplicationArea>" +
         Page(1, fields) + u"</ApplicationArea></L>");
    // Hiding the tree while it has the focus forces the focus to move. If it went to the first
    // field, the page would scroll back to the top. The Tab key at the end shows that this field
    // is only reached afterwards.
    Find<CNavigationArea>()->setFocus();
    QScrollBar& bar = *qobject_cast<QScrollArea*>(Controller().GetView(1)->GetWindow())->verticalScrollBar();
    bar.setValue(bar.maximum());
    Controller().HideNavigationTree(true);
    EXPECT_GT(bar.value(), 0);
    EXPECT_EQ(bar.value(), bar.maximum());
    QTest::keyClick(window->focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(window->focusWidget(), Find<QLineEdit>());
}

// When the user selects an entry, the edit model can load a new layout, which replaces all navigation entries. The
// entry that the user selected must stay selected.
TEST_F(Views, CanBeReplacedWhileAnEntryIsSelected)
{
    constexpr std::u16string_view entries = u"<NavigationArea><Entry label='A' assignedApplicationViewId='1'/><Entry "
                                            u"label='B' assignedApplicationViewId='2'/>"
                                            u"</NavigationArea>";
    Open(u"<L>" + Text(entries) + u"<ApplicationArea>" + Page(1) + u"</ApplicationArea></L>");
    // View 2 does not exist at first, so selecting B triggers this request, which replaces the
    // entries while the tree is still handling the key. View 1 is kept, so going back to A needs
    // no request.
    model->onViewRequest = [&](int) { Load(Text(entries) + u"<ApplicationArea>" + Page(2) + u"</ApplicationArea>"); };
    auto& tree = *Find<CNavigationArea>();
    QTest::keyClick(&tree, Qt::Key_Down);
    EXPECT_EQ(SelectedEntry(), u"B");
    EXPECT_EQ(Controller().GetActiveViewId(), 2);
    QTest::keyClick(&tree, Qt::Key_Up);
    EXPECT_EQ(SelectedEntry(), u"A");
    EXPECT_EQ(Controller().GetActiveViewId(), 1);
}

TEST_F(Views, KeepOnlyTheFirstControlWithEachId)
{
    // Three of the five elements become fields: "9x" is read as 9, which control "a" already uses,
    // and Unknown creates no control. The plain text before them is skipped.
    Open(u"<L><NavigationArea><Entry assignedApplicationViewId='1'/></NavigationArea><ApplicationArea>" +
         Page(1, u"text<FdtTextControl tag='a' controlId='9'/><FdtTextControl tag='b' controlId='9x'/><Unknown/>"
                 u"<FdtTextControl tag=\"it's\" controlId='0'/><FdtTextControl tag='d' controlId='3'/>") +
         u"</ApplicationArea></L>");
    EXPECT_EQ(FindAll<QLineEdit>().size(), 3u);
    // The list is ordered by control ID, 3 before 9, with the control whose ID is 0 at the end.
    // The fields on the page keep the order of the layout instead: a, it's, d.
    EXPECT_EQ(Controller().GetView(1)->GetControlsXml(), u"<ListOfControls id=\"1\"><Control tag=\"d\"/><Control "
                                                         u"tag=\"a\"/><Control tag=\"it&apos;s\"/></ListOfControls>");
    // If the data names the same tag twice, the first value counts. The unclosed document further
    // down must change nothing.
    SetData(u"<V><ControlData tag=\"it's\" value='1'/><ControlData tag=\"it's\" value='2'/></V>");
    EXPECT_EQ(Find<QLineEdit>(1)->text(), "1");
    SetData(u"<V><ControlData tag='a' value='7'>");
    EXPECT_EQ(Find<QLineEdit>(0)->text(), "");
}

// Loading stops at the first view with an invalid number, but earlier views are kept.
TEST_F(Views, AreNotCreatedIfTheirLayoutHasAnInvalidNumber)
{
    Open(c_twoPages);
    const std::size_t fields = FindAll<QLineEdit>().size();
    // Sizes and similar numbers are read strictly: "12x" is an error here, although IDs accept it.
    // The last number exceeds the largest int, 2147483647.
    const struct
    {
        std::u16string_view content, message;
    } cases[] = {
        {u"<FdtTextControl><OverwriteLabelLines labelLines=''/></FdtTextControl>", u"Input is empty"},
        {u"<FdtTextControl><OverwriteSize controlWidth='12x'/></FdtTextControl>", u"Input format is not valid"},
        {u"<FdtTextControl groupType='99999999999'/>", u"Value is out of range"},
    };
    for (const auto& [content, message] : cases)
        try {
            // Page 9 starts with a valid field, so the unchanged field count at the end shows that
            // the widgets of the failed view are removed too.
            Load(u"<ApplicationArea>" + Page(8) + Page(9, u"<FdtTextControl/>" + Text(content)) +
                 u"</ApplicationArea>");
            ADD_FAILURE() << ToUtf8(content);
        } catch (const std::exception& error) {
            EXPECT_EQ(error.what(), ToUtf8(message));
        }
    EXPECT_TRUE(Controller().GetView(8));
    EXPECT_FALSE(Controller().GetView(9));
    EXPECT_EQ(FindAll<QLineEdit>().size(), fields);
}

TEST_F(Views, CanFitTheLabelColumnToTheWidestLabel)
{
    Open(u"<L><NavigationArea><Entry assignedApplicationViewId='1'/></NavigationArea><ApplicationArea>"
         u"<GenericView viewId='1' autoSizeLables='true'><FdtTextControl label='Mode'/>"
         u"<FdtTextControl label='The longest of all'><Location x='10' y='50'/></FdtTextControl></GenericView>"
         u"<GenericView viewId='2'><FdtTextControl label='Mode'/></GenericView></ApplicationArea></L>");
    SavePicture("labels");
    const QLabel& longest = *Find<QLabel>("The longest of all");
    EXPECT_EQ(GeometryOnPage(longest).topLeft(), QPoint(10, 50));
    EXPECT_LT(longest.width(), 180);
    // The label must fit on one line, so that the narrower column does not simply wrap it.
    EXPECT_LT(longest.heightForWidth(longest.width()),
              2 * longest.fontMetrics().height() + longest.contentsMargins().top());
    // This is the field next to the short label "Mode". It still starts 26 pixels after the width
    // of the longest label, because all labels of the view share one column. View 2 does not ask
    // for this, so its field stays at 226.
    EXPECT_EQ(FindAll<QLineEdit>()[0]->x(), longest.width() + 26);
    EXPECT_EQ(FindAll<QLineEdit>()[2]->x(), 226);
}

// Long labels and units must not be cut off, so the controls below move down.
TEST_F(Views, ShowLongLabelsAndUnitsCompletely)
{
    constexpr std::u16string_view label = u"Delayed responses for the secondary host, maximum of all that can come";
    Open(u"<L><NavigationArea><Entry assignedApplicationViewId='1'/></NavigationArea><ApplicationArea>" +
         Page(1, u"<FdtTextControl label='" + Text(label) +
                     u"' unit='milliseconds, more or less'/>"
                     u"<FdtTextControl label='Mode'><OverwriteLabelLines labelLines='3'/></FdtTextControl>"
                     u"<FdtTextControl tag='a'/>") +
         u"</ApplicationArea></L>");
    const QLabel& first = *Find<QLabel>(ToUtf8(label).c_str());
    const QLabel& unit = *Find<QLabel>("milliseconds, more or less");
    EXPECT_GE(first.height(), first.heightForWidth(first.width()));
    EXPECT_GE(unit.width(), unit.sizeHint().width());
    // Measures the whole control, which is the parent of the field and also contains the label and
    // the unit.
    const auto place = [&](int row) { return GeometryOnPage(*FindAll<QLineEdit>()[std::size_t(row)]->parentWidget()); };
    // The first control starts at 20 and controls are 8 apart, so the second one follows the full
    // height of the wrapped label.
    EXPECT_EQ(place(1).top(), 20 + first.height() + 8);
    EXPECT_EQ(place(1).height(), 48);
    EXPECT_EQ(place(2).top(), place(1).top() + 48 + 8);
    const QWidget& page = *first.parentWidget()->parentWidget();
    EXPECT_GE(page.width(), GeometryOnPage(unit).right());
    // QRect::bottom() is the last row inside the rectangle, hence the 1. The page ends directly
    // below the last control.
    EXPECT_EQ(page.height(), place(2).bottom() + 1);
    // A unit that grows after the page was laid out must widen the page as well.
    SetData(u"<V><ControlData tag='a' unit='an even longer unit than the milliseconds'/></V>");
    EXPECT_GE(page.width(), place(2).right());
}

TEST_F(Views, ShowTooltipsAndRequestHelp)
{
    Open(u"<L><NavigationArea><Entry assignedApplicationViewId='1'/></NavigationArea><ApplicationArea>"
         u"<GenericView viewId='1' helpContextId='77'><FdtTextControl tag='a' enabled='0'/></GenericView>"
         u"</ApplicationArea></L>");
    model->TakeEvents();
    // The field is disabled by enabled='0', but F1 must still report the view and its help
    // context.
    QTest::keyClick(Find<QLineEdit>(), Qt::Key_F1);
    EXPECT_EQ(model->TakeEvents(), u"help 1 77\n");

    SetData(u"<V><ControlData tag='a' label='Mode' tooltip='&lt;b&gt;How it works'/></V>");
    // The tooltip must show the tags as typed. Converting it from HTML to plain text returns them
    // only if they were escaped.
    EXPECT_EQ(QTextDocumentFragment::fromHtml(Find<QLabel>("Mode")->toolTip()).toPlainText(), "<b>How it works");
    // An empty tooltip removes the old one, while the missing label attribute leaves "Mode" in
    // place.
    SetData(u"<V><ControlData tag='a' tooltip=''/></V>");
    EXPECT_EQ(Find<QLabel>("Mode")->toolTip(), "");
}

namespace {

// Remembers where a layout manager moves it, so that LayOut() can read the result from `place`.
struct Item final : ILayoutItem
{
    Item(int groupType, QSize itsSize, QPoint itsPlace = {}) : size(itsSize), place(itsPlace)
    {
        SetGroupType(groupType);
    }
    QSize GetSize() const override { return size; }
    QPoint GetPosition() const override { return place; }
    void MoveTo(int x, int y) override { place = {x, y}; }

    QSize size;
    QPoint place;
};

// Only records the content size that a layout manager reports. Each call of LayOut() with the same
// target overwrites it.
struct Target final : IApplicationViewLayout
{
    ILayoutManager* GetLayoutManager() const override { return nullptr; }
    void SetLayoutManager(std::unique_ptr<ILayoutManager>) override {}
    void SetContentSize(QSize size) override { content = size; }
    QSize content;
};

// Arranges the items with the layout manager `name`, and returns their positions.
std::vector<QPoint> LayOut(std::u16string_view name, Target& target, std::vector<Item> items)
{
    const std::unique_ptr<ILayoutManager> manager = CLayoutManagerFactory::CreateLayoutManager(name, target);
    // A null item must be ignored rather than stored, or DoLayout() would use it.
    manager->AddItem(nullptr);
    for (Item& item : items)
        manager->AddItem(&item);
    manager->DoLayout();
    std::vector<QPoint> places;
    for (const Item& item : items)
        places.push_back(item.place);
    return places;
}

} // namespace

TEST(LayoutManagers, PlaceTheControls)
{
    using Places = std::vector<QPoint>;
    const QSize size(100, 21);
    Target target;
    // Items start at (22, 20) with gaps of 8: 20 + 21 + 8 = 49, then 49 + 30 + 8 = 87. The content
    // ends at 22 + 100 = 122 and 87 + 21 = 108.
    EXPECT_EQ(LayOut(u"SingleColumnLayout", target, {{0, size}, {0, {50, 30}}, {0, size}}),
              (Places{{22, 20}, {22, 49}, {22, 87}}));
    EXPECT_EQ(target.content, QSize(122, 108));
    // Group type 1 opens a row and type 2 continues it at 22 + 100 + 22 = 144. The last item ends
    // at 99, but the expected height is 128, which equals 20 + 4 * 21 + 3 * 8, as if all four were
    // stacked.
    EXPECT_EQ(LayOut(u"SingleColumnLayout", target, {{0, size}, {1, size}, {2, size}, {0, size}}),
              (Places{{22, 20}, {22, 49}, {144, 49}, {22, 78}}));
    EXPECT_EQ(target.content, QSize(244, 128));
    // A second item of type 1 also joins the row. The taller item sets the row height, so the next
    // row starts at 20 + 40 + 8 = 68.
    EXPECT_EQ(LayOut(u"SingleColumnLayout", target, {{1, {100, 40}}, {1, size}, {0, size}}),
              (Places{{22, 20}, {144, 20}, {22, 68}}));

    // This layout leaves items where they are and only measures them: the width is 200 + 50 = 250
    // and the height is 20 + 30 = 50.
    EXPECT_EQ(LayOut(u"DummyLayout", target, {{0, {100, 30}, {10, 20}}, {0, {50, 10}, {200, 5}}}),
              (Places{{10, 20}, {200, 5}}));
    EXPECT_EQ(target.content, QSize(250, 50));
    LayOut(u"DummyLayout", target, {});
    EXPECT_EQ(target.content, QSize(0, 0));
    // Names are case-sensitive, and an unknown name gives null, so LayOut() may only be called
    // with a known one.
    EXPECT_FALSE(CLayoutManagerFactory::CreateLayoutManager(u"singleColumnLayout", target));
}
