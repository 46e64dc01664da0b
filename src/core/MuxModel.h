#pragma once

#include <cstdint>

// The models of the multiplexer family, as the log and the list of allowed multiplexers number them.
enum class MuxModel : std::uint32_t
{
    None,
    KX20,
    KX10,
    RV90,
    KX21_22,
    KX24
};
