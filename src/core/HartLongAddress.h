// Names an instrument among all others of the world.
#pragma once

#include <array>
#include <cstdint>

struct HartLongAddress
{
    std::uint8_t manufacturerId;
    std::uint8_t deviceTypeId;
    std::array<std::uint8_t, 3> deviceId; // The highest byte first.

    friend bool operator==(const HartLongAddress&, const HartLongAddress&) = default;
};
