// The navigation tree on the left of a user interface. Each entry opens a view.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

class CUIController;

struct NavigationEntry final : QTreeWidgetItem
{
    int viewId = 0;
    int worstState = 0; // The worst CFdtControlBase::State among the views of this entry and all entries below it.
    Text tag;
};

class CNavigationArea final : public QTreeWidget
{
public:
    CNavigationArea();

    void SetUIController(CUIController* controller) { m_controller = controller; }

    void ExpandAll();
    void CollapseAll();

    void ShowIcons(bool on); // An entry's icon shows the worst state of its own view and of the views below it.

    // Call this when the state of a view changes, to update the icons. `unusedState` is ignored, because the view
    // itself provides its new state.
    void SetEntryState(int viewId, int unusedState);
    void RefreshIcons();
    int GetMaxState() const; // The worst state among all entries, or 0 if there are none.

    // Without `parent`, adds a top-level entry. Without `after`, adds the entry after all siblings.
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

    // Activates the view, unless its entry is already selected. Returns false if the view has no entry.
    bool SelectEntry(int viewId);
    void SelectFirstEntry(); // Activates the view of the first entry.

private:
    int UpdateEntryState(NavigationEntry& entry); // Returns the worst state of `entry` and all entries below it.

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
