/*
 * Runs two temporary initializers, one after the other, on the same store, services and
 * operations. The order matters if both add the same id, because IVirtualMemory::AddParameter()
 * lets the later parameter replace the earlier one.
 */
#include "DeviceModel/parameters/HARTParameterInitializer.h"

#include "DeviceModel/parameters/StandardHartParameterInitializer.h"

CHARTParameterInitializer::CHARTParameterInitializer(CreateParametersFunction createParameters, IVirtualMemory& store,
                                                     ICommonServices* services, IOperations* operations)
    : CParameterInitializerBase(store, services, operations),
      m_createParameters(std::move(createParameters))
{
}

void CHARTParameterInitializer::Initialize()
{
    CStandardHartParameterInitializer(m_store, m_services, m_operations).Initialize();
    CParameterInitializerCustom(m_createParameters, m_store, m_services, m_operations).Initialize();
}
