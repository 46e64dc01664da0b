// Defines which parameters the multiplexer's user interfaces show, and how they are grouped into menus.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMenuInitializer final : public CMenuInitializerBase
{
public:
    using CMenuInitializerBase::CMenuInitializerBase;

    // Does not throw. Logs the first error and skips the remaining menus.
    void Initialize() override;
};
