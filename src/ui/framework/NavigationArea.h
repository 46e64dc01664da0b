// The navigation tree on the left of a user interface. Each entry opens a view.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

class CUIController;

struct NavigationEntry final : QTreeWidgetItem
{
    int viewId = 0;

    // The worst CFdtControlBase::State of this entry's view and of the views below it in the tree.
    int worstState = 0;
    Text tag;
};

class CNavigationArea final : public QTreeWidget
{
public:
    CNavigationArea();

    void SetUIController(CUIController* controller) { m_controller = controller; }

    void ExpandAll();
    void CollapseAll();

    // Shows or hides the state icon of each entry.
    void ShowIcons(bool on);

    // After the state of a view has changed, call SetEntryState() to update the view's icon, or RefreshIcons() to
    // update all icons. Both functions get the current state from the view itself.
    void SetEntryState(int viewId, int unusedState);
    void RefreshIcons();

    // Returns the worst state of all views in the tree. The states are not kept up to date while the icons are hidden,
    // so call RefreshIcons() first in that case.
    int GetMaxState() const;

    // Adds a child entry to `parent`, or a top-level entry if `parent` is null. The new entry is inserted after its
    // sibling `after`, or at the end if `after` is null.
    NavigationEntry* AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent = nullptr,
                              NavigationEntry* after = nullptr);

    bool RemoveEntry(NavigationEntry* entry); // Does nothing and returns false if the entry has child entries.
    void RemoveChildEntries(NavigationEntry* entry);
    void RemoveAllEntries();

    NavigationEntry* GetEntry(QTreeWidgetItem* item) const { return static_cast<NavigationEntry*>(item); }
    NavigationEntry* GetSelectedEntry() const { return GetEntry(currentItem()); }

    NavigationEntry* FindEntryByTag(std::u16string_view tag) const;
    NavigationEntry* FindItem(int viewId) const;

    // Selecting an entry also shows its view.
    bool SelectEntry(int viewId); // Returns false if the tree has no entry for this view.
    void SelectFirstEntry();

private:
    int UpdateEntryState(NavigationEntry& entry);

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
