// Asks the communication service for one access to the device.
#pragma once

#include "platform/Text.h"

#include <cstdint>

struct ParameterRequest
{
    enum class Kind
    {
        Read,
        Write,
        ExecuteCommand, // Named by a CommandIdentifier element in `text`.
    };

    Kind kind = Kind::Read;
    std::uint32_t parameter = 0;
    Text text{};
};
