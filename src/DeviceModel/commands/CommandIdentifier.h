// Selects a device command and one of its transactions (see CCommand).
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;

    // Set these index parameters before you send the command. Maps the id of each parameter to the value to set.
    std::map<std::uint32_t, std::uint32_t> indexParameterValues{};
};
