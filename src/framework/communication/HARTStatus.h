#pragma once

#include <cstdint>

// The status that a device returns with its response to a HART command.
struct HARTStatus
{
    std::uint8_t deviceStatus = 0;
    bool isCommandResponse = true;
    std::uint8_t responseCode = 0; // Communication error bits if isCommandResponse is false.
};
