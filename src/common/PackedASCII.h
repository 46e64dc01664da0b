// Packed ASCII is the string format of HART commands. It stores four characters in three bytes, and supports only the
// ASCII characters from space to "_": uppercase letters, digits and most punctuation.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// Converts packed ASCII to a string. If all bytes are 0, because no string was ever written to the device, returns only
// question marks. Throws std::invalid_argument if the number of bytes is not a multiple of 3.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Converts a string to packed ASCII. Changes lowercase letters to uppercase, replaces unsupported characters with "?",
// and pads the string with spaces to a multiple of 4 characters.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
