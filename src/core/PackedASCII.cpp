/*
 * Joins each three bytes into 24 bits and cuts these into four 6-bit values, highest first.
 */
#include "core/PackedASCII.h"

#include "framework/BaseException.h"

#include <algorithm>

Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes)
{
    if (bytes.size() % 3 != 0)
        throw CBaseException(u"CMuxKX20Communication::DecodeFromPackedASCII", BaseErrorCode::InvalidArgument);
    const bool isUnset = std::ranges::all_of(bytes, [](std::uint8_t byte) { return byte == 0; });

    Text text;
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::uint32_t group = isUnset ? 0xFFFFFFu : bytes[i] << 16u | bytes[i + 1] << 8u | bytes[i + 2];
        for (const int shift : {18, 12, 6, 0}) {
            const std::uint32_t value = group >> shift & 0x3F;
            // Values from 0x20 up are already character codes. Lower ones need 0x40 added: 0x01
            // becomes 0x41, an "A".
            text += static_cast<char16_t>(value & 0x20 ? value : value + 0x40);
        }
    }
    return text;
}
