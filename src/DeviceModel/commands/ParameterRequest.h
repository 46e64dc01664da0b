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
        ExecuteCommand, // `text` identifies the command. For its format, see CCommandIdentifierHelper.
    };

    Kind kind = Kind::Read;
    std::uint32_t parameter = 0;
    Text commandXml{};
};
