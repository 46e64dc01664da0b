// Names one transaction of one command.
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;
    std::map<std::uint32_t, std::uint32_t> indexValues{}; // Values that parameters get before the command is sent.
};
