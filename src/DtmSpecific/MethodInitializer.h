// Creates the methods of the multiplexer in the method store.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CMethodInitializer final : public CMethodInitializerBase
{
public:
    using CMethodInitializerBase::CMethodInitializerBase;

    void Initialize() override; // Never fails. The first error ends the table, and the log tells of it.
};
