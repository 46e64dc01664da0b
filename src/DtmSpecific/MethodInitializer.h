// Creates the multiplexer's device methods, such as the self-test.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMethodInitializer final : public CMethodInitializerBase
{
public:
    using CMethodInitializerBase::CMethodInitializerBase;

    // Does not throw. Logs the first error and skips the remaining device methods.
    void Initialize() override;
};
