// Defines the HART commands of the multiplexer: the parameters in each request and response, and the meaning of the
// response codes.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommandInitializer final : public CCommandInitializerBase
{
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    // Does not throw. Logs the first error and skips the remaining commands.
    void Initialize() override;
};
