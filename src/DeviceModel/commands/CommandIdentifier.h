// Selects a device command and one of its transactions (see CCommand).
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;

    // Array indexes to set before the command is sent: parameter id -> index.
    std::map<std::uint32_t, std::uint32_t> indexParameterValues{};
};
