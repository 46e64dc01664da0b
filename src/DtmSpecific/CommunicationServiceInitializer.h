// Defines which parameters of the multiplexer are uploaded and downloaded.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommunicationServiceInitializer final : public CCommunicationServiceInitializerBase
{
public:
    using CCommunicationServiceInitializerBase::CCommunicationServiceInitializerBase;

    // Does not throw. If an error occurs, logs the error and skips the remaining parameters.
    void Initialize() override;
};
