// Defines the multiplexer's HART commands: their parameters and their response codes.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommandInitializer final : public CCommandInitializerBase
{
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    // Does not throw. Logs the first error and skips the remaining commands.
    void Initialize() override;
};
