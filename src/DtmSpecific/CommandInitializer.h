// Tells the device model which commands the multiplexer knows: what each carries, which parameters it reads or writes,
// and what its response codes mean.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommandInitializer final : public CCommandInitializerBase
{
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    void Initialize() override; // Never fails. The first error ends the table, and the log tells of it.
};
