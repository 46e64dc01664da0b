// A simulated transmitter on a loop of the multiplexer.
#pragma once

#include "peers/multiplexer/HartDevice.h"

#include <optional>

struct HartMeasurement
{
    float current = 12; // The loop current in mA.
    std::uint8_t unit = 0x27;
    float value = 10;
};

struct HartInstrument
{
    std::uint8_t loop; // Loops are numbered from 0.
    HartIdentity identity;
    std::string tag = {}; // Up to 8 characters.
    std::uint8_t pollingAddress = 0;
    HartMeasurement measurement = {};

    // Returns nullopt if the instrument does not support the command.
    std::optional<Bytes> ExecuteCommand(std::uint8_t command) const;
};
