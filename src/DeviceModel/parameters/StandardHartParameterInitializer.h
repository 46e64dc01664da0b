// The parameters that every HART device has. They are the first ones of a store.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CStandardHartParameterInitializer final : public CParameterInitializerBase
{
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    void Initialize() override;
};
