// A version of FDT, or of a schema, such as 1.2.1.0.
#pragma once

#include <compare>
#include <cstdint>

struct SchemaVersion
{
    std::uint32_t major = 0;
    std::uint32_t minor = 0;
    std::uint32_t release = 0;
    std::uint32_t build = 0;

    friend auto operator<=>(const SchemaVersion&, const SchemaVersion&) = default;
};
