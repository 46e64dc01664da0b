// The tree at the left of a user interface. Each entry opens a view; with the icons on it shows the worst state of that
// view and of all entries below it.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

class CUIController;

struct NavigationEntry final : QTreeWidgetItem
{
    int viewId = 0;
    int state = 0; // Of CFdtControlBase::State, when it was last computed.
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
    void SetEntryState(int viewId, int state); // Computes the whole branch of that entry anew, from the views.
    void RefreshIcons();
    int GetMaxState() const; // 0 for an empty tree.

    // Without a parent it becomes a top-level entry, without a predecessor the last one.
    NavigationEntry* AddEntry(int viewId, std::u16string_view label, NavigationEntry* parent = nullptr,
                              NavigationEntry* after = nullptr);
    bool RemoveEntry(NavigationEntry* entry); // False if it has children.
    void RemoveChildEntries(NavigationEntry* entry);
    void RemoveAllEntries();

    NavigationEntry* GetEntry(QTreeWidgetItem* item) const { return static_cast<NavigationEntry*>(item); }
    NavigationEntry* GetSelectedEntry() const { return GetEntry(currentItem()); }
    NavigationEntry*
    FindEntryByTag(std::u16string_view tag) const; // The first one from the top; null if there is none.
    NavigationEntry* FindItem(int viewId) const;   // The same.

    // Selecting an entry activates its view, unless it is selected already.
    bool SelectEntry(int viewId);
    void SelectFirstEntry();

private:
    int Refresh(NavigationEntry& entry); // And all below it. Answers the worst state.

    CUIController* m_controller = nullptr;
    bool m_showsIcons = false;
};
