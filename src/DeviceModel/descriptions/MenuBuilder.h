// Creates the layout of a user interface (the navigation tree and the views) from the menus that you add. Add all menus
// before other threads use this object.
#pragma once

#include "DeviceModel/descriptions/IMenuBuilder.h"
#include "DeviceModel/descriptions/UIServiceBase.h"

class CMenuBuilder final : public CUIServiceBase, public IMenuBuilder
{
public:
    using CUIServiceBase::CUIServiceBase;

    Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId) override;
    Text GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                                  std::uint32_t viewId) override;

    void BeginMenus(Text progId, bool hidesNavigation) override;
    void AddParameter(std::uint32_t parameterId, bool isShown, bool isReadOnly) override;
    void AddMethodButton(Text methodName, bool isShown) override;
    void AddSeparator(Text caption, bool isShown) override;
    void AddStaticText(Text text, bool isShown) override;
    void AddIndexedParameter(std::uint32_t parameterId, std::vector<IndexReference> indexPath, bool isShown,
                             bool isReadOnly) override;
    void AddImage(Text path) override;
    void SetUserLevels(std::uint32_t allowedLevels) override { m_currentMenu->AddUserLevels(allowedLevels); }
    void OpenMenu(Text title, Text name, bool isInNavigation) override;
    void CloseMenu() override;
    IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                            std::u16string_view menuName) const override;
    CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t storeId, std::uint32_t parameterId) const override;
    std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t storeId) override;

private:
    struct MenuTree
    {
        Text progId;
        bool hidesNavigation;
        std::unique_ptr<IMenuItem> root;
    };

    const MenuTree* FindMenuTree(std::u16string_view progId) const; // Returns null if there is no such tree.
    void WriteViewLayout(const XmlNode& area, const IMenuItem& menu, const IVirtualMemory& store) const;
    void WriteMenuEntry(const XmlNode& view, const MenuEntry& entry, const IVirtualMemory& store) const;

    std::vector<MenuTree> m_menuTrees;
    IMenuItem* m_currentMenu = nullptr;
    std::uint32_t m_lastMenuId = 50000; // Parameters and commands have lower ids.
};
