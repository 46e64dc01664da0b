// Creates all parameters of a HART device: first the standard HART parameters, then those from the device description.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"

class CHARTParameterInitializer final : public CParameterInitializerBase
{
public:
    CHARTParameterInitializer(CreateParametersFunction createParameters, IVirtualMemory& store,
                              ICommonServices* services, IOperations* operations);

    void Initialize() override;

private:
    const CreateParametersFunction m_createParameters;
};
