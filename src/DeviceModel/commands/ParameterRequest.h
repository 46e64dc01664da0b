// A request to read or write one parameter, or to execute one command. See ICommunication::HandleCommunicationRequest.
#pragma once

#include "platform/Text.h"

#include <cstdint>

struct ParameterRequest
{
    enum class Kind
    {
        Read,
        Write,
        ExecuteCommand, // The command is described in `text`. See CCommandIdentifierHelper.
    };

    Kind kind = Kind::Read;
    std::uint32_t parameter = 0;
    Text text{};
};
