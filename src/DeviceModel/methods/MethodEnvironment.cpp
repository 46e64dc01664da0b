#include "DeviceModel/methods/MethodEnvironment.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "fdt/DtmNotification.h"
#include "framework/frame/IUIManager.h"

#include <stdexcept>

CMethodStore& CMethodEnvironment::GetMethodStore() const
{
    if (!m_methodStore) throw std::runtime_error("No Method Store available");
    return *m_methodStore;
}

void CMethodEnvironment::SetOperations(IOperations& operations, CMethodStore& store)
{
    m_methodRunner = &operations;
    m_methodStore = &store;
}

void CMethodEnvironment::ShowPage(std::u16string_view progId, std::u16string_view pageXml) const
{
    IUIManager& userInterfaces = *m_baseLibraryInterfaces.GetUIManager();
    if (progId.empty())
        userInterfaces.NotifyAllControls(DtmNotification::MethodPage, pageXml);
    else
        userInterfaces.NotifyControl(progId, DtmNotification::MethodPage, pageXml);
}

std::uint32_t CMethodEnvironment::FindUserInterfaceId(std::u16string_view progId) const
{
    return m_baseLibraryInterfaces.GetUIManager()->FindControl(progId);
}

void CMethodEnvironment::NotifyMethodEnded(std::u16string_view progId) const
{
    m_baseLibraryInterfaces.GetUIManager()->NotifyControl(progId, DtmNotification::MethodHasEnded, {});
}
