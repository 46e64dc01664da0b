#pragma once

#include <cstdint>
#include <string_view>

// Returns the symbol of a unit, such as "bar", or "?" if the code is unknown.
std::string_view UnitName(std::uint8_t code);
