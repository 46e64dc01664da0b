/*
 * Turns a layout description into navigation entries and views. Parse rebuilds the navigation,
 * creates the views and hands them to the controller, and finally restores the selection by view
 * id. Generic views and the pages of a tabbed container are both filled by BuildView, which reads
 * the settings of the view before it creates the controls.
 */
#include "ui/framework/views/LayoutDescriptionParser.h"

#include "common/Conversions.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/FdtControlBase.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/framework/views/GenericApplicationView.h"
#include "ui/framework/views/GenericTabbedApplicationView.h"
#include "ui/framework/views/GlobalUtilities.h"
#include "ui/framework/views/LayoutManagerFactory.h"

#include <QSignalBlocker>

#include <algorithm>

using namespace CGlobalUtilities;

// A missing attribute counts as 0, so callers cannot tell it from an explicit 0.
static int ReadNumber(const XmlNode& element, std::u16string_view path)
{
    return static_cast<int>(ToULong(GetNodeValue(element, path, u"0")));
}

void CLayoutDescriptionParser::Parse(std::u16string_view layout)
{
    const XmlDocument document = CGlobalUtilities::LoadXml(layout);
    if (!document) return;
    const NavigationEntry* old = m_navigation.GetSelectedEntry();
    // Keeps the id instead of the entry, because ParseNavigationArea may remove all entries.
    const std::optional<int> selected = old ? std::optional(old->viewId) : std::nullopt;
    // Selecting an entry activates its view, so block the signals until all views exist.
    QSignalBlocker signalBlocker(m_navigation);
    const bool hasEntries = ParseNavigationArea(document);
    ParseApplicationArea(document);
    // A layout without entries leaves the current navigation and its selection as they are. The
    // blocker restores the signals on return.
    if (!hasEntries) return;
    // Qt may have selected an entry while the signals were blocked. Selecting the same entry again would not activate
    // its view, so deselect the entry first.
    m_navigation.setCurrentItem(nullptr);
    // From here on, selecting an entry sends signals again and so activates its view.
    signalBlocker.unblock();
    if (!selected)
        m_navigation.SelectFirstEntry();
    else if (!m_navigation.SelectEntry(*selected))
        return;
    if (!m_navigation.isHidden() && m_controller.MayTakeFocus()) m_navigation.setFocus();
}

bool CLayoutDescriptionParser::ParseNavigationArea(const XmlDocument& layout)
{
    // The path matches only the top-level entries. AddNavigationEntry adds the nested ones by
    // calling itself with the new entry as parent.
    const std::vector<XmlNode> entries = layout.Select(u"//NavigationArea/Entry");
    if (!entries.empty()) m_navigation.RemoveAllEntries();
    for (const XmlNode& entry : entries)
        AddNavigationEntry(nullptr, entry);
    if (GetNodeValue(layout, u"//NavigationArea/@hide", u"0") == u"1") m_controller.HideNavigationTree(true);
    return !entries.empty();
}

void CLayoutDescriptionParser::AddNavigationEntry(NavigationEntry* parent, const XmlNode& element)
{
    NavigationEntry* entry = m_navigation.AddEntry(ReadNumber(element, u"./@assignedApplicationViewId"),
                                                   GetNodeValue(element, u"./@label", u""), parent);
    entry->tag = GetNodeValue(element, u"./@tag", u"");
    for (const XmlNode& child : element.Select(u"./Entry"))
        AddNavigationEntry(entry, child);
}

void CLayoutDescriptionParser::ParseApplicationArea(const XmlDocument& layout)
{
    const XmlNode area = layout.SelectOne(u"//ApplicationArea");
    if (!area) return;
    for (const XmlNode& element : area.Children()) {
        // Children() can also return nodes that are not elements, such as comments.
        if (element.Kind() != XmlNode::Type::Element) continue;
        IApplicationView* view = nullptr;
        if (element.Name() == u"GenericView") view = CreateGenericView(element);
        // Without support for tabs, the container is skipped together with all its pages.
        if (element.Name() == u"TabbedContainer" && m_controller.GetLayoutOptions().supportsTabsAndRadioButtons)
            view = CreateTabbedContainer(element);
        if (!view) continue;
        // Removes an earlier view with this id first, so that the new one takes its place. If a
        // layout uses an id twice, the later element replaces the earlier one.
        m_controller.RemoveView(view->GetViewId());
        // AddView() fails if the frame application has closed the window.
        if (!m_controller.AddView(view->GetViewId(), view)) delete view->GetWindow();
    }
}

// Returns the default width unless the element asks for automatic sizing. In that case the widest
// label of the direct children decides: widths of 80, 120 and 95 pixels give 120. Without any
// labels the result is 0, not the default.
static int ReadLabelWidth(const XmlNode& element, const QWidget& view, int defaultWidth)
{
    // The attribute is misspelled in the XML format.
    if (!CConversions::to_bool(GetNodeValue(element, u"./@autoSizeLables", u"0"))) return defaultWidth;
    int widest = 0;
    for (const XmlNode& label : element.Select(u"./*/@label"))
        widest = std::max(widest, CFdtControlBase::MeasureLabelWidth(view, label.InnerText()));
    return widest;
}

IApplicationView* CLayoutDescriptionParser::CreateGenericView(const XmlNode& element)
{
    auto view = std::make_unique<CGenericApplicationView>();
    BuildView(*view, element, view->GetLabelWidth());
    // The caller takes ownership, here and in CreateTabbedContainer.
    return view.release();
}

// Sets up the view first, then adds the controls, and arranges them once at the end. The default
// label width applies only if the element does not ask for automatic sizing.
void CLayoutDescriptionParser::BuildView(CApplicationViewBase& view, const XmlNode& element, int defaultLabelWidth)
{
    view.SetViewId(ReadNumber(element, u"./@viewId"));
    view.SetUIController(&m_controller);
    view.SetHelpContextId(ReadNumber(element, u"./@helpContextId"));
    view.SetTextResource(m_texts);
    view.SetLabelWidth(ReadLabelWidth(element, view, defaultLabelWidth));
    // A missing attribute selects DummyLayout, but an unknown name yields a null manager, which is
    // why the manager is checked before DoLayout().
    view.SetLayoutManager(
        CLayoutManagerFactory::CreateLayoutManager(GetNodeValue(element, u"./@layoutManager", u"DummyLayout"), view));
    for (const XmlNode& child : element.Children())
        view.AddControl(m_controller.GetControlFactory().CreateControl(child, view, m_controller));
    if (ILayoutManager* manager = view.GetLayoutManager()) manager->DoLayout();
}

IApplicationView* CLayoutDescriptionParser::CreateTabbedContainer(const XmlNode& element)
{
    auto container = std::make_unique<CGenericTabbedApplicationView>();
    container->SetViewId(ReadNumber(element, u"./@viewId"));
    // The container has no pages yet, so this call reaches none of them. BuildView passes the
    // controller to each page.
    container->SetUIController(&m_controller);
    container->SetLabelWidth(ReadLabelWidth(element, *container, container->GetLabelWidth()));
    // Pages without a help context id of their own use this one.
    const int helpContextId = ReadNumber(element, u"./@helpContextId");
    for (const XmlNode& child : element.Select(u"./GenericView")) {
        auto page = std::make_unique<CGenericTabbedPage>();
        // The label width of the container is the default for its pages, so it must be set before
        // this loop.
        BuildView(*page, child, container->GetLabelWidth());
        // BuildView has already stored 0 in this case, so the fallback must come after it.
        if (ReadNumber(child, u"./@helpContextId") == 0) page->SetHelpContextId(helpContextId);
        container->AddPage(GetNodeValue(child, u"./@label", u"GenericView"), page.release());
    }
    return container.release();
}
