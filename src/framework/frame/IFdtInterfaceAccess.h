// Provides access to the interfaces of the frame and of the parent DTM's channel.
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
    // These functions return null if the DTM is not connected or the frame lacks the interface. Use the pointer at once
    // on the same thread and do not store it, because the frame or the parent DTM's channel may be replaced at any
    // time.
    virtual ComPtr<IFdtCommunication> GetCommunication() const = 0;
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;
    virtual ComPtr<IDtmEvents> GetDtmEvents() const = 0;
    virtual ComPtr<IDtmEvents2> GetDtmEvents2() const = 0;
    virtual ComPtr<IScanIdentificationEvents> GetScanIdentEvents() const = 0;
    virtual ComPtr<IDtmAuditTrailEvents> GetAuditTrailEvents() const = 0;

protected:
    ~IFdtInterfaceAccess() = default;
};
