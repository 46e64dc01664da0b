// Selects which parameters an upload reads from the multiplexer, and which ones a download writes to it.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommunicationServiceInitializer final : public CCommunicationServiceInitializerBase
{
public:
    using CCommunicationServiceInitializerBase::CCommunicationServiceInitializerBase;

    // Does not throw. Logs the first error and skips the remaining parameters.
    void Initialize() override;
};
