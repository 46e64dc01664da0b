// Selects a device command and one of its transactions (see CCommand).
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;

    // Parameters that select array elements, and must be set before the command is sent. Maps the id of each parameter
    // to its value.
    std::map<std::uint32_t, std::uint32_t> indexParameterValues{};
};
