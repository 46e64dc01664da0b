#include "DeviceModel/parameters/HARTParameterInitializer.h"

#include "DeviceModel/parameters/StandardHartParameterInitializer.h"

CHARTParameterInitializer::CHARTParameterInitializer(ParameterTable createParameters, IVirtualMemory& store,
                                                     ICommonServices* services, IOperations* operations)
    : CParameterInitializerBase(store, services, operations),
      m_table(std::move(createParameters))
{
}

void CHARTParameterInitializer::Initialize()
{
    CStandardHartParameterInitializer(m_store, m_services, m_operations).Initialize();
    CParameterInitializerCustom(m_table, m_store, m_services, m_operations).Initialize();
}
