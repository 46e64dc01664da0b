/*
 * Connects a tree of entries to the views of the controller, in both directions. When the current
 * entry changes, the controller activates the view with that entry's id. In return,
 * UpdateEntryState() reads the states of the views and stores in each entry the worst state of its
 * whole branch, which selects the icon.
 */
#include "ui/framework/NavigationArea.h"

#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/IApplicationView.h"

#include <QTreeWidgetItemIterator>

#include <algorithm>

CNavigationArea::CNavigationArea()
{
    setHeaderHidden(true);
    setFrameShape(QFrame::NoFrame);
    connect(this, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem* item) {
        // The signal also fires when code changes the current item, so SelectEntry() and
        // SelectFirstEntry() activate views too. The item is null when no entry is current any
        // more.
        if (item && m_controller) m_controller->ActivateView(GetEntry(item)->viewId);
    });
}

void CNavigationArea::ExpandAll()
{
    expandAll();
    if (currentItem()) scrollToItem(currentItem());
}

void CNavigationArea::CollapseAll() { collapseAll(); }

static void ShowStateIcon(NavigationEntry& entry)
{
    // The state is used as an index without a check, so it must be from 0 to 4. State 3 gives icon
    // 16, for example.
    constexpr int c_icons[] = {34, 31, 30, 16, 29}; // The icon id for each CFdtControlBase::State.
    entry.setIcon(0, CSharedIcons::GetIcon(c_icons[entry.worstState]));
}

void CNavigationArea::ShowIcons(bool on)
{
    if (on == m_showsIcons) return;
    m_showsIcons = on;
    if (on) return RefreshIcons();
    for (QTreeWidgetItemIterator item(this); *item; ++item) {
        // Reset the state too, so that GetMaxState() does not report states from before the icons
        // were turned off.
        GetEntry(*item)->worstState = 0;
        (*item)->setIcon(0, QIcon());
    }
}

// Updates the states and icons of the entry and all entries below it. Returns the worst state among them.
int CNavigationArea::UpdateEntryState(NavigationEntry& entry)
{
    const IApplicationView* view = m_controller ? m_controller->GetView(entry.viewId) : nullptr;
    entry.worstState = view ? view->GetViewState() : 0;
    // An entry whose own state is 1, with children in states 0 and 3, gets 3.
    for (int i = 0; i < entry.childCount(); ++i)
        entry.worstState = std::max(entry.worstState, UpdateEntryState(*GetEntry(entry.child(i))));
    if (m_showsIcons) ShowStateIcon(entry);
    return entry.worstState;
}

// Ignores the state passed in and reads it from the view again. The whole branch is recalculated
// from its top entry, because the worst state of the ancestors may fall as well as rise.
void CNavigationArea::SetEntryState(int viewId, int)
{
    if (!m_showsIcons) return;
    QTreeWidgetItem* top = FindItem(viewId);
    if (!top) return RefreshIcons();
    while (top->parent())
        top = top->parent();
    UpdateEntryState(*GetEntry(top));
}

void CNavigationArea::RefreshIcons()
{
    for (int i = 0; i < topLevelItemCount(); ++i)
        UpdateEntryState(*GetEntry(topLevelItem(i)));
}

int CNavigationArea::GetMaxState() const
{
    int worst = 0;
    // The top entries are enough, because each already holds the worst state of its branch.
    for (int i = 0; i < topLevelItemCount(); ++i)
        worst = std::max(worst, GetEntry(topLevelItem(i))->worstState);
    return worst;
}

NavigationEntry* CNavigationArea::AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent,
                                           NavigationEntry* after)
{
    auto* entry = new NavigationEntry;
    entry->viewId = viewId;
    entry->setText(0, ToQt(label));
    entry->setSizeHint(0, {0, 24});
    QTreeWidgetItem* above = parent ? parent : invisibleRootItem();
    if (m_showsIcons) ShowStateIcon(*entry);
    // Without `after`, the entry goes last. If `after` is at index 2, the new entry gets index 3.
    above->insertChild(after ? above->indexOfChild(after) + 1 : above->childCount(), entry);
    return entry;
}

bool CNavigationArea::RemoveEntry(NavigationEntry* entry)
{
    // Deleting an item also deletes its children, so an entry that still has some is refused.
    if (!entry || entry->childCount() > 0) return false;
    delete entry;
    return true;
}

void CNavigationArea::RemoveChildEntries(NavigationEntry* entry)
{
    while (entry && entry->childCount() > 0) {
        // Empty the child first. Otherwise RemoveEntry() would refuse it and this loop would never
        // end.
        RemoveChildEntries(GetEntry(entry->child(0)));
        RemoveEntry(GetEntry(entry->child(0)));
    }
}

void CNavigationArea::RemoveAllEntries() { clear(); }

NavigationEntry* CNavigationArea::FindEntryByTag(std::u16string_view tag) const
{
    for (QTreeWidgetItemIterator item(const_cast<CNavigationArea*>(this)); *item; ++item)
        if (GetEntry(*item)->tag == tag) return GetEntry(*item);
    return nullptr;
}

NavigationEntry* CNavigationArea::FindItem(int viewId) const
{
    for (QTreeWidgetItemIterator item(const_cast<CNavigationArea*>(this)); *item; ++item)
        if (GetEntry(*item)->viewId == viewId) return GetEntry(*item);
    return nullptr;
}

bool CNavigationArea::SelectEntry(int viewId)
{
    NavigationEntry* entry = FindItem(viewId);
    if (entry) setCurrentItem(entry);
    return entry;
}

void CNavigationArea::SelectFirstEntry() { setCurrentItem(topLevelItem(0)); }
