// Packed ASCII, the string format of HART commands, stores four characters in three bytes. It supports the ASCII
// characters from space to "_", so no lowercase letters.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// If all bytes are 0, the device has never stored a string, and the result is all question marks. Throws
// std::invalid_argument unless the size is a multiple of 3.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Changes lowercase letters to uppercase, and replaces unsupported characters with "?". Pads the string with spaces to
// a multiple of 4 characters.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
