// Takes the menus of a device description, one tree for each user interface: a call of BeginMenus, then those that fill
// the current menu. Texts such as "{KEY}" are shown in the user's language. The multiplexer's menus have parameters and
// separators only.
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

    // Without it a menu is for everybody.
    virtual void SetUserLevels(std::uint32_t levels) = 0;

    // Sub-menus of the current menu. One that is not closed down to its tree's root is shown to nobody.
    virtual void OpenMenu(Text title, Text name, bool isIncluded) = 0;
    virtual void CloseMenu() = 0;

    // Null if there is none.
    virtual IMenuItem* FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                    std::u16string_view menu) const = 0;
    virtual CPrimitiveParameter* GetPrimitiveParameter(std::uint32_t store, std::uint32_t parameter) const = 0;

    virtual std::unique_ptr<CMenuUpdater> CreateMenuUpdater(std::uint32_t store) = 0;
};
