// All parameters of a HART device: the standard ones, then those of its description.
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
