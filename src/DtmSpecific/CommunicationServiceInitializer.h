// Selects the parameters that an upload reads from the multiplexer, and those that a download writes to it.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommunicationServiceInitializer final : public CCommunicationServiceInitializerBase
{
public:
    using CCommunicationServiceInitializerBase::CCommunicationServiceInitializerBase;

    // Does not throw. After an error, logs the error and skips the remaining parameters.
    void Initialize() override;
};
