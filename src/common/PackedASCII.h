// The string format of HART commands, with four characters in three bytes. Supports the ASCII characters from space to
// "_", but no lowercase letters.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>
#include <vector>

// A device that never had a string stored returns only zero bytes. We decode these as question marks, one for each
// character. Throws std::invalid_argument unless the size is a multiple of 3.
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);

// Changes lowercase letters to uppercase, and replaces unsupported characters with "?". Pads the string with spaces to
// a multiple of 4 characters.
std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text);
