#include "DeviceModel/parameters/ParameterInitializerCustom.h"

#include "DeviceModel/parameters/IVirtualMemory.h"
#include "framework/base/BaseException.h"

CParameterInitializerCustom::CParameterInitializerCustom(ParameterTable createParameters, IVirtualMemory& store,
                                                         ICommonServices* services, IOperations* operations)
    : CParameterInitializerBase(store, services, operations),
      m_table(std::move(createParameters))
{
}

void CParameterInitializerCustom::Initialize()
{
    try {
        m_table(m_store, m_services, m_operations);
        m_store.NotifyAllObservers();
    } catch (...) {
        ReportException({});
    }
}
