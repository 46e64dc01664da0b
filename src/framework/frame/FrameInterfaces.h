// Holds the COM interfaces of the frame and of the parent DTM's channel. Any thread may call the getters, but only the
// DTM's thread may call the setters.
#pragma once

#include "framework/base/RegisteredInterface.h"
#include "framework/frame/IFdtInterfaceAccess.h"

#include <mutex>

class FrameInterfaces final : public IFdtInterfaceAccess
{
public:
    // Pass null to disconnect the DTM from the frame. Throws CBaseException (NoSchemaPath) if the frame does not say
    // where its XML schemas are.
    void SetContainer(const ComPtr<IFdtContainer>& container);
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
