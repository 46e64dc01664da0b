// Packed ASCII is the string format of HART commands. It stores four characters in three bytes.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// Throws std::invalid_argument if the size is not a multiple of 3.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Converts `text` to uppercase and pads it with spaces. Unsupported characters become "?".
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
