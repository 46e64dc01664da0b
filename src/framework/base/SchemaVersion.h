// The version of FDT or of a schema, such as 1.2.1.0.
#pragma once

#include <compare>
#include <cstdint>
#include <string_view>

struct SchemaVersion
{
    std::uint32_t major = 0;
    std::uint32_t minor = 0;
    std::uint32_t release = 0;
    std::uint32_t build = 0;

    // Each digit after the dot is a separate part: "1.21" means 1.2.1. Throws CBaseException if there is no dot.
    void Parse(std::u16string_view text);

    friend auto operator<=>(const SchemaVersion&, const SchemaVersion&) = default;
};
