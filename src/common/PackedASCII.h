// The packed ASCII format of HART strings, which stores four characters in three bytes. The format supports only the
// ASCII characters from the space to "_": uppercase letters, digits and most punctuation.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// Throws std::invalid_argument if the number of bytes is not a multiple of 3. If all bytes are 0, no string has ever
// been written to the device, and the result consists of question marks.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Converts lowercase letters to uppercase and replaces unsupported characters with "?". Appends spaces until the length
// is a multiple of 4 characters.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
