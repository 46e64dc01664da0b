// The units of HART measurements.
#pragma once

#include <cstdint>
#include <string_view>

std::string_view UnitName(std::uint8_t code); // "bar"; "?" for an unknown code.
