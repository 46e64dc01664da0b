// The menus of a user interface form a tree. Each menu has a view that shows its entries.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"
#include "platform/Text.h"

#include <cstdint>
#include <memory>
#include <vector>

// Bit flags, because users and menus can have several levels. Users see a menu if they have at least one of its levels.
enum UserLevels : std::uint32_t
{
    c_observer = 1,
    c_operator = 2,
    c_maintenance = 4,
    c_planningEngineer = 8,
    c_oemService = 16,
    c_administrator = 32,
    c_allUsers = 63,
};

enum class MenuEntryKind
{
    Parameter = 1,
    MethodButton,
    Separator,
    StaticText,
    IndexedParameter, // An element of an array or collection, selected by MenuEntry::indexPath.
    Image,
};

struct MenuEntry
{
    MenuEntryKind kind;
    std::uint32_t parameterId = 0;
    Text text{}; // Depending on `kind`: the name of a device method, a caption, static text or an image path.
    bool isShown = true;
    bool isReadOnly = false;
    std::vector<IndexReference> indexPath{};
};

class IMenuItem
{
public:
    virtual ~IMenuItem() = default;

    virtual void AddChildMenu(std::unique_ptr<IMenuItem> menu) = 0;
    virtual void AddEntry(MenuEntry entry) = 0;
    virtual void AddUserLevels(std::uint32_t levels) = 0;
    virtual std::uint32_t GetUserLevels() const = 0; // Returns 0 until AddUserLevels is called.

    virtual std::uint32_t GetID() const = 0; // The view that shows this menu's entries has the same id.
    virtual IMenuItem* GetParent() const = 0;
    virtual const Text& GetText() const = 0;
    virtual void SetText(Text title) = 0;
    virtual bool GetInclude() const = 0; // Returns true if the menu appears in the navigation.
    virtual void SetInclude(bool isInNavigation) = 0;

    // GetChildMenu and GetEntry return null if `index` is out of range.
    virtual std::uint32_t GetChildMenuCount() const = 0;
    virtual IMenuItem* GetChildMenu(std::uint32_t index) const = 0;
    virtual std::uint32_t GetEntryCount() const = 0;
    virtual const MenuEntry* GetEntry(std::uint32_t index) const = 0;

    // Returns the first entry for this parameter, or null if there is none.
    virtual const MenuEntry* FindEntry(std::uint32_t parameterId) const = 0;
};

class CMenuItemBase final : public IMenuItem
{
public:
    CMenuItemBase(IMenuItem* parent, std::uint32_t id, Text title, bool isInNavigation)
        : m_id(id),
          m_parent(parent),
          m_title(std::move(title)),
          m_isInNavigation(isInNavigation)
    {
    }

    void AddChildMenu(std::unique_ptr<IMenuItem> menu) override { m_childMenus.push_back(std::move(menu)); }
    void AddEntry(MenuEntry entry) override { m_entries.push_back(std::move(entry)); }
    void AddUserLevels(std::uint32_t levels) override { m_userLevels |= levels; }
    std::uint32_t GetUserLevels() const override { return m_userLevels; }

    std::uint32_t GetID() const override { return m_id; }
    IMenuItem* GetParent() const override { return m_parent; }
    const Text& GetText() const override { return m_title; }
    void SetText(Text title) override { m_title = std::move(title); }
    bool GetInclude() const override { return m_isInNavigation; }
    void SetInclude(bool isInNavigation) override { m_isInNavigation = isInNavigation; }

    std::uint32_t GetChildMenuCount() const override { return static_cast<std::uint32_t>(m_childMenus.size()); }
    IMenuItem* GetChildMenu(std::uint32_t index) const override;
    std::uint32_t GetEntryCount() const override { return static_cast<std::uint32_t>(m_entries.size()); }
    const MenuEntry* GetEntry(std::uint32_t index) const override;
    const MenuEntry* FindEntry(std::uint32_t parameterId) const override;

private:
    const std::uint32_t m_id;
    IMenuItem* const m_parent;
    Text m_title;
    bool m_isInNavigation;
    std::uint32_t m_userLevels = 0;
    std::vector<std::unique_ptr<IMenuItem>> m_childMenus;
    std::vector<MenuEntry> m_entries;
};
