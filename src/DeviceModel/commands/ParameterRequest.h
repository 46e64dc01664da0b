// A request to the communication service to read or write one parameter or to execute one command.
#pragma once

#include "platform/Text.h"

#include <cstdint>

struct ParameterRequest
{
    enum class Kind
    {
        Read,
        Write,
        ExecuteCommand, // `text` contains a CommandIdentifier element. See CCommandIdentifierHelper.
    };

    Kind kind = Kind::Read;
    std::uint32_t parameter = 0;
    Text text{};
};
