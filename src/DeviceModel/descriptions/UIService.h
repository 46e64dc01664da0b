// A UI service that gets its layouts from an XML file. DTMs without such a file use CMenuBuilder instead.
#pragma once

#include "DeviceModel/descriptions/LayoutBuilder.h"
#include "DeviceModel/descriptions/UIServiceBase.h"

class IDTMNotification;

class CUIService final : public CUIServiceBase
{
public:
    // If `layoutFile` cannot be read, the user sees an error message, and the user interfaces stay empty.
    CUIService(IParameters& parameters, ICommonServices& services, IAuditService& audit, const IOperations* operations,
               const std::filesystem::path& layoutFile, IDTMNotification& dtm);

    Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId) override;
    Text GetViewLayoutDescription(const CUserInfo&, std::u16string_view, std::uint32_t, std::uint32_t) override
    {
        // Not needed, because GetLayoutDescription already returns the layouts of all views.
        return u"<UILayoutDescription />";
    }

private:
    std::unique_ptr<CLayoutBuilder> m_layoutBuilder; // Null if the layout file could not be read.
};
