// Identifies one transaction of a command.
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;

    // Index values that must be stored in parameters before the command is sent. The keys are parameter ids.
    std::map<std::uint32_t, std::uint32_t> indexValues{};
};
