// Builds the menus of the user interfaces. For each user interface, call BeginMenus first, and then add its entries and
// submenus.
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

    // Captions, texts and menu titles can contain keys in braces, such as "{KEY}", which are replaced by the text in
    // the user's language.
    virtual void AddSeparator(Text caption, bool isShown) = 0;
    virtual void AddStaticText(Text text, bool isShown) = 0;
    virtual void AddIndexedParameter(std::uint32_t parameterId, std::vector<IndexReference> indexPath, bool isShown,
                                     bool isReadOnly) = 0;
    virtual void AddImage(Text path) = 0;

    // Hides the current menu from users who do not have any of the `allowedLevels`.
    virtual void SetUserLevels(std::uint32_t allowedLevels) = 0;

    // Adds a submenu to the current menu. The submenu then becomes the current menu.
    virtual void OpenMenu(Text title, Text name, bool isInNavigation) = 0;

    // Returns to the parent menu. Must be called for each menu, because menus without user levels stay hidden until
    // their top-level menu is closed.
    virtual void CloseMenu() = 0;

    // Returns null if there is no such menu, or if it is hidden from users with `userLevels`.
    virtual IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                    std::u16string_view menuName) const = 0;

    // Returns null if the parameter does not exist, or if it is an array or a collection.
    virtual CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t storeId, std::uint32_t parameterId) const = 0;

    virtual std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t storeId) = 0;
};
