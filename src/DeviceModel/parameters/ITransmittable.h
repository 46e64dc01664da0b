// The raw bytes of a value, in the byte order of the store. Numbers in HART commands have the opposite byte order.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

class ITransmittable
{
public:
    virtual ~ITransmittable() = default;

    virtual void SetTransmitData(std::span<const std::uint8_t> bytes) = 0; // Only for values from the device.
    virtual std::uint32_t GetTransmitSize() const = 0;
    virtual std::vector<std::uint8_t> GetTransmitData() const = 0;
};
