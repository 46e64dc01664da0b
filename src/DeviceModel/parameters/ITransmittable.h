// The raw bytes of a value in the parameter store. Numbers are little-endian, unlike in HART commands.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

class ITransmittable
{
public:
    virtual ~ITransmittable() = default;

    virtual void SetTransmitData(std::span<const std::uint8_t> bytes) = 0; // Stores a value received from the device.
    virtual std::uint32_t GetTransmitSize() const = 0;
    virtual std::vector<std::uint8_t> GetTransmitData() const = 0;
};
