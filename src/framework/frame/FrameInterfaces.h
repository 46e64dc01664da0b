// Holds the COM interfaces of the frame application and of the parent DTM's channel. The getters are thread-safe.
#pragma once

#include "framework/base/RegisteredInterface.h"
#include "framework/frame/IFdtInterfaceAccess.h"

#include <mutex>

class FrameInterfaces final : public IFdtInterfaceAccess
{
public:
    // Call the setters on the DTM's thread. Pass null to disconnect.
    void SetContainer(const ComPtr<IFdtContainer>& container); // Throws if the frame application has no schema path.
    void SetCommunication(const ComPtr<IFdtCommunication>& communication);
    Text GetSchemaPath() const;

    ComPtr<IFdtCommunication> GetCommunication() const override { return m_communication.Get(); }
    ComPtr<IFdtContainer> GetContainer() const override { return m_container.Get(); }
    ComPtr<IDtmEvents> GetDtmEvents() const override { return m_events.Get(); }
    ComPtr<IDtmEvents2> GetDtmEvents2() const override { return m_events2.Get(); }
    ComPtr<IScanIdentificationEvents> GetScanIdentEvents() const override { return m_scanEvents.Get(); }
    ComPtr<IDtmAuditTrailEvents> GetAuditTrailEvents() const override { return m_auditTrail.Get(); }

private:
    CRegisteredInterface<IDtmEvents> m_events;
    CRegisteredInterface<IDtmEvents2> m_events2;
    CRegisteredInterface<IFdtContainer> m_container;
    CRegisteredInterface<IScanIdentificationEvents> m_scanEvents;
    CRegisteredInterface<IDtmAuditTrailEvents> m_auditTrail;
    CRegisteredInterface<IFdtCommunication> m_communication;

    mutable std::mutex m_mutex; // Guards m_schemaPath.
    Text m_schemaPath;
};
