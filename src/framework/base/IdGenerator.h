// Numbers that are unique in the process and grow.
#pragma once

#include <atomic>
#include <cstdint>

class CIdGenerator
{
public:
    static std::uint32_t GetId(); // Begins with 2. Never 0.

    // The same for a counter of one's own.
    static std::uint32_t NextId(std::atomic<std::uint32_t>& counter);
};
