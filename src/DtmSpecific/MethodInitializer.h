// Adds the methods of the multiplexer to the method store.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMethodInitializer final : public CMethodInitializerBase
{
public:
    using CMethodInitializerBase::CMethodInitializerBase;

    // Does not throw. If an error occurs, logs the error and skips the remaining methods.
    void Initialize() override;
};
