// Generates ascending ids that are unique within the process.
#pragma once

#include <atomic>
#include <cstdint>

class CIdGenerator
{
public:
    static std::uint32_t GetId(); // Never returns 0.

    // Returns the new value of `counter`, which continues with 1 after an overflow.
    static std::uint32_t IncrementSkippingZero(std::atomic<std::uint32_t>& counter);
};
