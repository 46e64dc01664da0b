// A UI service that reads the layouts of the user interfaces from an XML file. For layouts that are built from menus,
// use CMenuBuilder instead.
#pragma once

#include "DeviceModel/descriptions/LayoutBuilder.h"
#include "DeviceModel/descriptions/UIServiceBase.h"

class IDTMNotification;

class CUIService final : public CUIServiceBase
{
public:
    // If `layoutFile` cannot be read, shows an error message to the user and uses empty layouts.
    CUIService(IParameters& parameters, ICommonServices& services, IAuditService& audit, const IOperations* operations,
               const std::filesystem::path& layoutFile, IDTMNotification& dtm);

    Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId) override;
    Text GetViewLayoutDescription(const CUserInfo&, std::u16string_view, std::uint32_t, std::uint32_t) override
    {
        return u"<UILayoutDescription />"; // GetLayoutDescription returns all views at once.
    }

private:
    std::unique_ptr<CLayoutBuilder> m_layoutBuilder; // Null if the file could not be read.
};
