// Creates all parameters of a HART device in a store: first the standard HART parameters, then the parameters from the
// device description.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"

class CHARTParameterInitializer final : public CParameterInitializerBase
{
public:
    CHARTParameterInitializer(ParameterTable table, IVirtualMemory& store, ICommonServices* services,
                              IOperations* operations);

    void Initialize() override;

private:
    const ParameterTable m_table;
};
