// HART packs four characters into three bytes: capitals, digits and signs from the space to "_".
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// Throws std::invalid_argument unless the number of bytes is a multiple of 3. A text that was never set, nothing but
// zeros, reads "????".
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Small letters become capitals, what cannot be packed "?", and blanks fill the text up.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
