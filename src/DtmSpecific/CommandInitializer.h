// Registers the commands of the multiplexer in the device model. Defines the request and response data of each command,
// the parameters that the command reads or writes, and the meaning of its response codes.
#pragma once

#include "DeviceModel/InitializerBases.h"

class CCommandInitializer final : public CCommandInitializerBase
{
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    // Does not throw. If an error occurs, logs the error and skips the remaining commands.
    void Initialize() override;
};
