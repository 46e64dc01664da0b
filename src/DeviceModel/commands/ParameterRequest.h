// A request to read or write a parameter, or to send a command. ICommunication::HandleCommunicationRequest executes it.
#pragma once

#include "platform/Text.h"

#include <cstdint>

struct ParameterRequest
{
    enum class Kind
    {
        Read,
        Write,
        ExecuteCommand,
    };

    Kind kind = Kind::Read;
    std::uint32_t parameter = 0; // For Read and Write.
    Text commandXml{};           // For ExecuteCommand: a <CommandIdentifier> element.
};
