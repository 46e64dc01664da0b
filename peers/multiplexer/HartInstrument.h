// A transmitter on a loop of the multiplexer.
#pragma once

#include "peers/multiplexer/HartDevice.h"

#include <optional>

struct HartMeasurement
{
    float current = 12; // On the loop, in mA.
    std::uint8_t unit = 0x27;
    float value = 10;
};

struct HartInstrument
{
    std::uint8_t loop; // They count from 0.
    HartIdentity identity;
    std::string tag = {}; // Up to 8 characters.
    std::uint8_t pollingAddress = 0;
    HartMeasurement measurement = {};

    std::optional<Bytes> Answer(std::uint8_t command) const; // Nothing for a command that it does not know.
};
