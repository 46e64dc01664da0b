// Packed ASCII, the format of strings in HART commands. It stores four characters in three bytes and supports only
// uppercase letters, digits and most punctuation: the ASCII characters from the space to "_".
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// Throws std::invalid_argument if the number of bytes is not a multiple of 3. Returns only question marks if all bytes
// are 0, which means that no string has ever been written to the device.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Converts lowercase letters to uppercase and replaces unsupported characters with "?". Pads the string with spaces to
// a multiple of 4 characters.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
