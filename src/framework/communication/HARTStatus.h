#pragma once

#include <cstdint>

// The status that a device returns with its response to a HART command.
struct HARTStatus
{
    std::uint8_t deviceStatus = 0;
    bool isCommandResponse = true; // If false, responseCode contains communication error bits.
    std::uint8_t responseCode = 0;
};
