// The long address of a HART device, which is unique worldwide.
#pragma once

#include <array>
#include <cstdint>

struct HartLongAddress
{
    std::uint8_t manufacturerId;
    std::uint8_t deviceTypeId;
    std::array<std::uint8_t, 3> deviceId; // Big-endian.

    friend bool operator==(const HartLongAddress&, const HartLongAddress&) = default;
};
