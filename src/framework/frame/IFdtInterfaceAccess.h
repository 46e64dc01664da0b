// Provides access to the interfaces of the frame and of the parent channel, which connects the DTM to its parent DTM.
//
// Each function returns a pointer for the calling thread, or null if the interface does not exist. Do not store the
// pointers, because the DTM may be connected to another frame or parent channel later.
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
    virtual ComPtr<IFdtCommunication> GetCommunication() const = 0;
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;
    virtual ComPtr<IDtmEvents> GetDtmEvents() const = 0;
    virtual ComPtr<IDtmEvents2> GetDtmEvents2() const = 0;
    virtual ComPtr<IScanIdentificationEvents> GetScanIdentEvents() const = 0;
    virtual ComPtr<IDtmAuditTrailEvents> GetAuditTrailEvents() const = 0;

protected:
    ~IFdtInterfaceAccess() = default;
};
