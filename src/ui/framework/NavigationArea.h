// The navigation tree on the left of a user interface. Each entry opens a view. If icons are enabled, the icon of an
// entry shows the worst state among the entry's own view and the views of all entries below it.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

class CUIController;

struct NavigationEntry final : QTreeWidgetItem
{
    int viewId = 0;
    int state = 0; // One of CFdtControlBase::State. Updated by SetEntryState and RefreshIcons.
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

    // Must be called when the state of a view has changed. Updates all entries in the same branch with the current
    // states of their views, and ignores `state`. Has no effect while icons are disabled.
    void SetEntryState(int viewId, int state);
    void RefreshIcons();
    int GetMaxState() const; // Returns the worst state of all entries, or 0 if there are none.

    // Adds an entry below `parent`, or a top-level entry if `parent` is null. Inserts the entry directly after the
    // sibling `after`, or after all siblings if `after` is null.
    NavigationEntry* AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent = nullptr,
                              NavigationEntry* after = nullptr);
    bool RemoveEntry(NavigationEntry* entry); // Returns false if the entry has child entries.
    void RemoveChildEntries(NavigationEntry* entry);
    void RemoveAllEntries();

    NavigationEntry* GetEntry(QTreeWidgetItem* item) const { return static_cast<NavigationEntry*>(item); }
    NavigationEntry* GetSelectedEntry() const { return GetEntry(currentItem()); }

    // Return the first matching entry from the top, or null if there is none.
    NavigationEntry* FindEntryByTag(std::u16string_view tag) const;
    NavigationEntry* FindItem(int viewId) const;

    // Select an entry and activate its view. If the entry is already selected, the view is not activated again.
    // SelectEntry returns false if no entry belongs to this view.
    bool SelectEntry(int viewId);
    void SelectFirstEntry();

private:
    int UpdateState(NavigationEntry& entry); // Updates the entry and all entries below it. Returns the worst state.

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
