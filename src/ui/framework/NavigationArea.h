// The navigation tree on the left of a user interface. Each entry opens a view. If icons are enabled, the icon of an
// entry shows the worst state of its view and of the views below it in the tree.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

class CUIController;

struct NavigationEntry final : QTreeWidgetItem
{
    int viewId = 0;
    int worstState = 0; // A CFdtControlBase::State. Updated by SetEntryState and RefreshIcons.
    Text tag;
};

class CNavigationArea final : public QTreeWidget
{
public:
    CNavigationArea();

    void SetUIController(CUIController* controller) { m_controller = controller; }

    void ExpandAll();
    void CollapseAll();

    void ShowIcons(bool on);

    // Call this when the state of a view changes. Reads the new state from the view, and updates the icons in the
    // branch that contains the view's entry. Has no effect while icons are disabled.
    void SetEntryState(int viewId, int unusedState);
    void RefreshIcons();
    int GetMaxState() const; // The worst state among all entries, or 0 if there are none.

    // Adds an entry below `parent`, or a top-level entry if `parent` is null. Inserts the entry directly after the
    // sibling `after`, or after all siblings if `after` is null.
    NavigationEntry* AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent = nullptr,
                              NavigationEntry* after = nullptr);
    bool RemoveEntry(NavigationEntry* entry); // Returns false if the entry has child entries.
    void RemoveChildEntries(NavigationEntry* entry);
    void RemoveAllEntries();

    NavigationEntry* GetEntry(QTreeWidgetItem* item) const { return static_cast<NavigationEntry*>(item); }
    NavigationEntry* GetSelectedEntry() const { return GetEntry(currentItem()); }

    // Both functions return the first matching entry in the tree, or null.
    NavigationEntry* FindEntryByTag(std::u16string_view tag) const;
    NavigationEntry* FindItem(int viewId) const;

    // Selects the entry of a view. This activates the view, unless its entry was already selected. Returns false if the
    // view has no entry.
    bool SelectEntry(int viewId);
    void SelectFirstEntry(); // Also activates its view.

private:
    int UpdateEntryState(NavigationEntry& entry); // Also updates all entries below `entry`. Returns the worst state.

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
