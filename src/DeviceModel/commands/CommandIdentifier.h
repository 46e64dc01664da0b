// Identifies one transaction of a command.
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;

    // Index values to store in parameters before the command is sent, keyed by parameter id.
    std::map<std::uint32_t, std::uint32_t> indexValues{};
};
