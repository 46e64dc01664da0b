// Generates ascending ids that are unique within the process.
#pragma once

#include <atomic>
#include <cstdint>

class CIdGenerator
{
public:
    static std::uint32_t GetId(); // The first id is 2. Never returns 0.

    // Increments `counter` and returns the new value. Skips the value 0.
    static std::uint32_t NextId(std::atomic<std::uint32_t>& counter);
};
