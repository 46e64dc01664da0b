// The raw bytes of a value, as HART commands carry them but for the byte order.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

class ITransmittable
{
public:
    virtual ~ITransmittable() = default;

    virtual void SetTransmitData(std::span<const std::uint8_t> bytes) = 0; // What the device sent.
    virtual std::uint32_t GetTransmitSize() const = 0;
    virtual std::vector<std::uint8_t> GetTransmitData() const = 0;
};
