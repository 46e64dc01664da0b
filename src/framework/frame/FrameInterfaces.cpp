#include "framework/frame/FrameInterfaces.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "platform/Files.h"

namespace {
template <typename Interface>
CRegisteredInterface<Interface> Registered(const ComPtr<Interface>& object)
{
    return CRegisteredInterface<Interface>(object.Get());
}
} // namespace

void FrameInterfaces::SetContainer(const ComPtr<IFdtContainer>& container)
{
    m_events = {};
    m_events2 = {};
    m_container = {};
    m_scanEvents = {};
    m_auditTrail = {};
    if (!container) return;

    m_scanEvents = Registered(container.As<IScanIdentificationEvents>());
    m_events = Registered(container.As<IDtmEvents>());
    m_events2 = Registered(container.As<IDtmEvents2>());
    m_auditTrail = Registered(container.As<IDtmAuditTrailEvents>());
    m_container = Registered(container);

    constexpr auto here = u"CDTMBaseImpl::SetContainer";
    Bstr path;
    if (Failed(container->GetXMLSchemaPath(path.Out()))) throw CBaseException(here, BaseErrorCode::NoSchemaPath);
    {
        const std::scoped_lock lock(m_mutex);
        m_schemaPath = path;
    }
    if (path.View().empty()) throw CBaseException(here, BaseErrorCode::NoSchemaPath);
    GetXMLLoader().LoadSchemaCache(Files::Resolve(path, {}));
}

void FrameInterfaces::SetCommunication(const ComPtr<IFdtCommunication>& communication)
{
    m_communication = Registered(communication);
}

Text FrameInterfaces::GetSchemaPath() const
{
    const std::scoped_lock lock(m_mutex);
    return m_schemaPath;
}
