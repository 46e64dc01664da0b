// The navigation tree on the left of a user interface. Each entry opens a view.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

class CUIController;

struct NavigationEntry final : QTreeWidgetItem
{
    int viewId = 0;
    // The worst state of the views of this entry and of all entries below it (CFdtControlBase::State).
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

    // If on, every entry has an icon that shows the worst state of its view and of the views of all entries below it.
    void ShowIcons(bool on);

    // Updates the icons. Call this when the state of a view has changed. `unusedState` is ignored: the state is read
    // from the view.
    void SetEntryState(int viewId, int unusedState);
    void RefreshIcons();
    int GetMaxState() const; // Returns the worst state of all entries, or 0 if there are no entries.

    // If `parent` is null, adds a top-level entry. If `after` is null, adds the entry at the end.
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

    // Selects the entry of the view, which activates the view. Returns false if the view has no entry.
    bool SelectEntry(int viewId);
    void SelectFirstEntry(); // Activates the view of the first entry.

private:
    int UpdateEntryState(NavigationEntry& entry); // Returns the worst state of `entry` and all entries below it.

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
