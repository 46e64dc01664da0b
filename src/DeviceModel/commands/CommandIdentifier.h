// Identifies a device command and one of its transactions (see CCommand).
#pragma once

#include <cstdint>
#include <map>

struct CCommandIdentifier
{
    std::uint32_t command = 0;
    std::uint32_t transaction = 0;

    // Before the command is sent, these parameters must select the right array elements. Maps parameter ids to indexes.
    std::map<std::uint32_t, std::uint32_t> indexParameterValues{};
};
