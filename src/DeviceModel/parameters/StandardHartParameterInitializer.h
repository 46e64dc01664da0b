// Creates the parameters that every HART device has. They must be created first, because saved data sets depend on the
// order of the parameters.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CStandardHartParameterInitializer final : public CParameterInitializerBase
{
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    void Initialize() override;
};
