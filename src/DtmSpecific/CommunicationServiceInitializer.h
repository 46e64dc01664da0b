// Tells the uploads and downloads of the multiplexer which parameters they move.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommunicationServiceInitializer final : public CCommunicationServiceInitializerBase
{
public:
    using CCommunicationServiceInitializerBase::CCommunicationServiceInitializerBase;

    void Initialize() override; // Never fails. The first error ends the lists, and the log tells of it.
};
