#include "DeviceModel/methods/MethodStore.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/INameLookup.h"
#include "platform/Format.h"

static void LogMethodIdError(ICommonServices& services, std::u16string_view pattern, std::uint32_t id)
{
    services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Access violation!", Format(pattern, id));
}

void CMethodStore::AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method)
{
    std::unique_ptr<IMethod>& place = m_methods[id];
    if (place) LogMethodIdError(m_services, u"There is already a method with id %d ! The old one was overwritten.", id);
    place = std::move(method);
    m_services.GetNameLookup().RegisterName(id, place->GetName());
}

IMethod* CMethodStore::GetMethod(std::uint32_t id) const
{
    const auto found = m_methods.find(id);
    if (found != m_methods.end()) return found->second.get();
    LogMethodIdError(m_services, u"Method with id %d does not exist", id);
    return nullptr;
}
