#include "DeviceModel/descriptions/UIService.h"

#include "DeviceModel/parameters/IParameters.h"
#include "framework/base/BaseException.h"
#include "framework/frame/IDTMNotification.h"

CUIService::CUIService(IParameters& parameters, ICommonServices& services, IAuditService& audit,
                       const IOperations* operations, const std::filesystem::path& layoutFile, IDTMNotification& dtm)
    : CUIServiceBase(parameters, services, audit, operations)
{
    try {
        auto layouts = std::make_unique<CLayoutBuilder>();
        layouts->Load(layoutFile);
        m_layoutBuilder = std::move(layouts);
    } catch (...) {
        const CBaseException error = GetCaughtException(u"CUIService::CUIService");
        LogError(error.GetErrorText(), error.GetDetailText());
        dtm.SignalError(u"Error Loading UI Description! DTM's User Interfaces won't work!");
    }
}

Text CUIService::GetLayoutDescription(const CUserInfo&, std::u16string_view progId, std::uint32_t storeId)
{
    m_parameters.GetVirtualMemory(storeId); // Throws if the store does not exist.
    if (m_layoutBuilder) return m_layoutBuilder->GetLayoutDescription(progId);
    LogError(u"Error in CUIService::GetLayoutDescription - there is no layout builder available");
    return u"<UILayoutDescription />";
}
