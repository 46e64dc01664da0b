// Creates the parameters that every HART device has. Must run first, because the order of the parameters defines the
// format of saved data sets.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CStandardHartParameterInitializer final : public CParameterInitializerBase
{
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    void Initialize() override;
};
