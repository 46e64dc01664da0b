// Defines the menus and pages of the DTM's user interfaces. Each user interface has its own menu tree. Call BeginMenus
// to start a tree, and then add entries and submenus to the current menu.
//
// In all texts, a language key in braces, such as "{KEY}", is replaced with its text in the user's language. The
// multiplexer's menus contain only parameters and separators.
#pragma once

#include "DeviceModel/descriptions/MenuItem.h"

class CMenuUpdater;
class CPrimitiveParameter;

class IMenuBuilder
{
public:
    virtual ~IMenuBuilder() = default;

    virtual void BeginMenus(Text progId, bool hidesNavigation) = 0;

    virtual void AddParameter(std::uint32_t parameter, bool isShown, bool isReadOnly) = 0;
    virtual void AddMethodButton(Text methodName, bool isShown) = 0;
    virtual void AddSeparator(Text text, bool isShown) = 0;
    virtual void AddStaticText(Text text, bool isShown) = 0;
    virtual void AddIndexedParameter(std::uint32_t parameter, std::vector<IndexReference> indexPath, bool isShown,
                                     bool isReadOnly) = 0;
    virtual void AddImage(Text path) = 0;

    // Restricts the current menu to users who have one of these levels. Without this call, all users see the menu.
    virtual void SetUserLevels(std::uint32_t levels) = 0;

    // OpenMenu adds a submenu to the current menu and makes it the current menu. CloseMenu makes the parent menu the
    // current menu again. Every opened menu must be closed. Otherwise, no user can see it.
    virtual void OpenMenu(Text title, Text name, bool isShown) = 0;
    virtual void CloseMenu() = 0;

    // Returns null if no menu has this name, or if users with these levels may not see it.
    virtual IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                    std::u16string_view menuName) const = 0;

    // Returns null if the parameter does not exist or has no value.
    virtual CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t store, std::uint32_t parameter) const = 0;

    virtual std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t store) = 0;
};
