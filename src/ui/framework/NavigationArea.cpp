#include "ui/framework/NavigationArea.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"

#include <QTreeWidgetItemIterator>

CNavigationArea::CNavigationArea()
{
    setHeaderHidden(true);
    setFrameShape(QFrame::NoFrame);
    connect(this, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem* item) {
        if (item && m_controller) m_controller->ActivateView(GetEntry(item)->viewId);
    });
}

void CNavigationArea::ExpandAll() { expandAll(); }
void CNavigationArea::CollapseAll() { collapseAll(); }
void CNavigationArea::ShowIcons(bool on) { m_showsIcons = on; }
void CNavigationArea::SetEntryState(int, int) {}
void CNavigationArea::RefreshIcons() {}
int CNavigationArea::GetMaxState() const { return 0; }

NavigationEntry* CNavigationArea::AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent,
                                           NavigationEntry* after)
{
    auto* entry = new NavigationEntry;
    entry->viewId = viewId;
    entry->setText(0, ToQt(label));
    entry->setSizeHint(0, {0, 24});
    QTreeWidgetItem* above = parent ? parent : invisibleRootItem();
    above->insertChild(after ? above->indexOfChild(after) + 1 : above->childCount(), entry);
    return entry;
}

bool CNavigationArea::RemoveEntry(NavigationEntry* entry)
{
    if (!entry || entry->childCount() > 0) return false;
    delete entry;
    return true;
}

void CNavigationArea::RemoveChildEntries(NavigationEntry* entry)
{
    while (entry && entry->childCount() > 0) {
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
