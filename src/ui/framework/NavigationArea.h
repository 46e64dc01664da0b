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

    // Shows or hides the icons of the entries. An icon shows the worst state of the entry's view and of all views below
    // it.
    void ShowIcons(bool on);

    // Call this when the state of a view has changed, to update the icons. The state is read from the view, so
    // `unusedState` is ignored.
    void SetEntryState(int viewId, int unusedState);
    void RefreshIcons();
    // Returns the worst state of all entries, or 0 if there are no entries. The states are not updated while the icons
    // are hidden, so call RefreshIcons() first in that case.
    int GetMaxState() const;

    // Adds an entry below `parent`, or at the top level if `parent` is null. The new entry follows the entry `after`,
    // or becomes the last one if `after` is null.
    NavigationEntry* AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent = nullptr,
                              NavigationEntry* after = nullptr);
    bool RemoveEntry(NavigationEntry* entry); // Returns false if the entry has child entries.
    void RemoveChildEntries(NavigationEntry* entry);
    void RemoveAllEntries();

    NavigationEntry* GetEntry(QTreeWidgetItem* item) const { return static_cast<NavigationEntry*>(item); }
    NavigationEntry* GetSelectedEntry() const { return GetEntry(currentItem()); }

    // FindEntryByTag and FindItem return the first matching entry in the tree, or null.
    NavigationEntry* FindEntryByTag(std::u16string_view tag) const;
    NavigationEntry* FindItem(int viewId) const;

    // Selects the view's entry in the tree, which also shows the view. Returns false if the view has no entry.
    bool SelectEntry(int viewId);
    void SelectFirstEntry(); // Also shows the view of the first entry.

private:
    int UpdateEntryState(NavigationEntry& entry);

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
