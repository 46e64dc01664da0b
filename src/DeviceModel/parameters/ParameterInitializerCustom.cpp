#include "DeviceModel/parameters/ParameterInitializerCustom.h"

#include "DeviceModel/parameters/IVirtualMemory.h"
#include "framework/base/BaseException.h"

CParameterInitializerCustom::CParameterInitializerCustom(ParameterTable table, IVirtualMemory& store,
                                                         ICommonServices* services, IOperations* operations)
    : CParameterInitializerBase(store, services, operations),
      m_table(std::move(table))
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
