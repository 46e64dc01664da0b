// Creates all parameters of a HART device in a store. Creates the standard HART parameters first, and then the
// parameters from the device description.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"

class CHARTParameterInitializer final : public CParameterInitializerBase
{
public:
    CHARTParameterInitializer(ParameterTable createParameters, IVirtualMemory& store, ICommonServices* services,
                              IOperations* operations);

    void Initialize() override;

private:
    const ParameterTable m_table;
};
