// HART packs four characters into three bytes.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>

// Throws CBaseException InvalidArgument unless the number of bytes is a multiple of 3. Nothing but zeros reads "????".
Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes);
