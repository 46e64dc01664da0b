// Builds the menus of the user interfaces. Call BeginMenus for each user interface, before adding its entries.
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

    // Captions, texts and menu titles of the form "{KEY}" are replaced by their translations.
    virtual void AddSeparator(Text caption, bool isShown) = 0;
    virtual void AddStaticText(Text text, bool isShown) = 0;
    virtual void AddIndexedParameter(std::uint32_t parameterId, std::vector<IndexReference> indexPath, bool isShown,
                                     bool isReadOnly) = 0;
    virtual void AddImage(Text path) = 0;

    // Users need one of the `allowedLevels` to see the current menu.
    virtual void SetUserLevels(std::uint32_t allowedLevels) = 0;

    // Adds a submenu. Everything that you add next goes into this submenu, until you call CloseMenu(). Every OpenMenu()
    // needs a matching CloseMenu(), otherwise some menus stay hidden.
    virtual void OpenMenu(Text title, Text name, bool isInNavigation) = 0;
    virtual void CloseMenu() = 0;

    // Returns null if the menu does not exist, or if the user is not allowed to see it (see UserLevels).
    virtual IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                    std::u16string_view menuName) const = 0;

    virtual CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t storeId, std::uint32_t parameterId) const = 0;

    virtual std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t storeId) = 0;
};
