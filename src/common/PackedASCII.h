// Packed ASCII is the string format of HART commands. It stores four characters in three bytes and has no lowercase
// letters.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// Returns only question marks if all bytes are 0, which means that the device has never stored a string. Throws
// std::invalid_argument if the size is not a multiple of 3.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Converts lowercase letters to uppercase and replaces unsupported characters with "?". Adds spaces until the length is
// a multiple of 4.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
