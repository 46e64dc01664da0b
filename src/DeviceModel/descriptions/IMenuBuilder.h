// Builds the menus of the DTM's user interfaces. Each user interface has its own menu tree. Call BeginMenus to start a
// tree, and then add entries and submenus to the current menu.
//
// In any text, a language key in braces, such as "{KEY}", is replaced with its text in the user's language.
#pragma once

#include "DeviceModel/descriptions/MenuItem.h"

class CMenuUpdater;
class CPrimitiveParameter;

class IMenuBuilder
{
public:
    virtual ~IMenuBuilder() = default;

    virtual void BeginMenus(Text progId, bool hidesNavigation) = 0;

    virtual void AddParameter(std::uint32_t parameterId, bool isShown, bool isReadOnly) = 0;
    virtual void AddMethodButton(Text methodName, bool isShown) = 0;
    virtual void AddSeparator(Text caption, bool isShown) = 0;
    virtual void AddStaticText(Text text, bool isShown) = 0;
    virtual void AddIndexedParameter(std::uint32_t parameterId, std::vector<IndexReference> indexPath, bool isShown,
                                     bool isReadOnly) = 0;
    virtual void AddImage(Text path) = 0;

    // Shows the current menu only to users who have at least one of these levels. By default, all users can see it.
    virtual void SetUserLevels(std::uint32_t allowedLevels) = 0;

    // Adds a submenu to the current menu. The submenu then becomes the current menu.
    virtual void OpenMenu(Text title, Text name, bool isInNavigation) = 0;

    // Makes the parent menu the current menu again. Close every menu that you open, otherwise it stays hidden.
    virtual void CloseMenu() = 0;

    // Returns null if there is no such menu, or if it is hidden from users with these levels.
    virtual IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                    std::u16string_view menuName) const = 0;

    // Returns null if the parameter does not exist, or if it is an array or a collection.
    virtual CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t storeId, std::uint32_t parameterId) const = 0;

    virtual std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t storeId) = 0;
};
