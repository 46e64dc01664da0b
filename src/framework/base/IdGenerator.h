// Generates ascending ids that are unique within the process.
#pragma once

#include <atomic>
#include <cstdint>

class CIdGenerator
{
public:
    static std::uint32_t GetId(); // Never returns 0.

    // Increments `counter` and returns the new value. After an overflow, `counter` continues with 1 instead of 0.
    static std::uint32_t IncrementSkippingZero(std::atomic<std::uint32_t>& counter);
};
