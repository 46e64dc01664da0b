// Builds the menus of the multiplexer's user interfaces.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMenuInitializer final : public CMenuInitializerBase
{
public:
    using CMenuInitializerBase::CMenuInitializerBase;

    // Does not throw. If an error occurs, logs the error and skips the remaining menus.
    void Initialize() override;
};
