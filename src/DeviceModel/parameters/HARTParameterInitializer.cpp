#include "DeviceModel/parameters/HARTParameterInitializer.h"

#include "DeviceModel/parameters/StandardHartParameterInitializer.h"

CHARTParameterInitializer::CHARTParameterInitializer(ParameterTable table, IVirtualMemory& store,
                                                     ICommonServices* services, IOperations* operations)
    : CParameterInitializerBase(store, services, operations),
      m_table(std::move(table))
{
}

void CHARTParameterInitializer::Initialize()
{
    CStandardHartParameterInitializer(m_store, m_services, m_operations).Initialize();
    CParameterInitializerCustom(m_table, m_store, m_services, m_operations).Initialize();
}
