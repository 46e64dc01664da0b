#pragma once

#include <cstdint>

// How a device answered a HART command.
struct HARTStatus
{
    std::uint8_t deviceStatus = 0;
    bool isCommandResponse = true;
    std::uint8_t commStatus = 0; // The response code; without a command response, what went wrong on the line.
};
