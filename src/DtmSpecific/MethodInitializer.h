// Creates the multiplexer's device methods, such as the self-test.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMethodInitializer final : public CMethodInitializerBase
{
public:
    using CMethodInitializerBase::CMethodInitializerBase;

    // Creates the device methods. If this fails for one of them, logs the error and skips the rest. Does not throw.
    void Initialize() override;
};
