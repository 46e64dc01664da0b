// Provides access to the interfaces of the frame application and of the parent DTM's channel.
#pragma once

#include "fdt/IDtmAuditTrailEvents.h"
#include "fdt/IDtmEvents.h"
#include "fdt/IDtmEvents2.h"
#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtContainer.h"
#include "fdt/IScanIdentificationEvents.h"
#include "platform/ComPtr.h"

class IFdtInterfaceAccess
{
public:
    // The returned pointers can be null. Do not store them or pass them to other threads.
    virtual ComPtr<IFdtCommunication> GetCommunication() const = 0;
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;
    virtual ComPtr<IDtmEvents> GetDtmEvents() const = 0;
    virtual ComPtr<IDtmEvents2> GetDtmEvents2() const = 0;
    virtual ComPtr<IScanIdentificationEvents> GetScanIdentEvents() const = 0;
    virtual ComPtr<IDtmAuditTrailEvents> GetAuditTrailEvents() const = 0;

protected:
    ~IFdtInterfaceAccess() = default;
};
