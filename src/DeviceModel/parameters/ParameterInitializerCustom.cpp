#include "DeviceModel/parameters/ParameterInitializerCustom.h"

#include "DeviceModel/parameters/IVirtualMemory.h"
#include "framework/base/BaseException.h"

CParameterInitializerCustom::CParameterInitializerCustom(CreateParametersFunction createParameters,
                                                         IVirtualMemory& store, ICommonServices* services,
                                                         IOperations* operations)
    : CParameterInitializerBase(store, services, operations),
      m_createParameters(std::move(createParameters))
{
}

void CParameterInitializerCustom::Initialize()
{
    try {
        m_createParameters(m_store, m_services, m_operations);
        m_store.NotifyAllObservers();
    } catch (...) {
        LogException({});
    }
}
