// Tells the device model which HART commands the multiplexer supports: which parameters each request and response
// contains, and what the response codes mean.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommandInitializer final : public CCommandInitializerBase
{
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    // Does not throw. Logs the first error and skips the remaining commands.
    void Initialize() override;
};
