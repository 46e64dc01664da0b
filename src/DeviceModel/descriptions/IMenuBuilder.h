// Builds the menus that a device description defines. Each user interface has its own menu tree. BeginMenus starts a
// new tree. The functions that follow it add entries and submenus to the current menu.
//
// A language key in braces, such as "{KEY}", is replaced with its text in the user's language. The menus of the
// multiplexer contain only parameters and separators.
#pragma once

#include "DeviceModel/descriptions/MenuItem.h"

class CMenuUpdater;
class CPrimitiveParameter;

class IMenuBuilder
{
public:
    virtual ~IMenuBuilder() = default;

    virtual void BeginMenus(Text progId, bool hidesNavigation) = 0;

    virtual void AddParameter(std::uint32_t parameter, bool isIncluded, bool isReadOnly) = 0;
    virtual void AddMethodButton(Text method, bool isIncluded) = 0;
    virtual void AddSeparator(Text text, bool isIncluded) = 0;
    virtual void AddStaticText(Text text, bool isIncluded) = 0;
    virtual void AddIndexedParameter(std::uint32_t parameter, std::vector<IndexReference> indexPath, bool isIncluded,
                                     bool isReadOnly) = 0;
    virtual void AddImage(Text path) = 0;

    // Restricts the current menu to users who have one of these levels. Without this call, all users see the menu.
    virtual void SetUserLevels(std::uint32_t levels) = 0;

    // OpenMenu adds a submenu to the current menu and then makes the submenu the current menu. CloseMenu returns to the
    // parent menu. Every menu must be closed, otherwise no user sees it.
    virtual void OpenMenu(Text title, Text name, bool isIncluded) = 0;
    virtual void CloseMenu() = 0;

    // Return null if the menu or the parameter does not exist.
    virtual IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                    std::u16string_view menu) const = 0;
    virtual CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t store, std::uint32_t parameter) const = 0;

    virtual std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t store) = 0;
};
