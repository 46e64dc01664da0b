// Creates the parameters that every HART device has. Create them first, because saved data sets depend on the order.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CStandardHartParameterInitializer final : public CParameterInitializerBase
{
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    void Initialize() override;
};
