// A version of FDT, or of a schema, such as 1.2.1.0.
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

    // Reads the text of a schema: "1.21" means 1.2.1, a digit a part behind the point. Parts without a digit stay as
    // they are. Throws CBaseException SchemaVersion for a text without a point.
    void Parse(std::u16string_view text);

    friend auto operator<=>(const SchemaVersion&, const SchemaVersion&) = default;
};
