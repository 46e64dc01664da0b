// Defines the multiplexer's HART commands: their parameters and their response codes.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommandInitializer final : public CCommandInitializerBase
{
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    // Registers the commands. If an error occurs, logs it and skips the remaining commands. Does not throw.
    void Initialize() override;
};
