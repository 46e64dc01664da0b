// Builds the menus of the multiplexer's user interfaces.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMenuInitializer final : public CMenuInitializerBase
{
public:
    using CMenuInitializerBase::CMenuInitializerBase;

    void Initialize() override; // Never fails. The first error ends the menus, and the log tells of it.
};
