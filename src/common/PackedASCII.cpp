#include "common/PackedASCII.h"

#include <algorithm>
#include <stdexcept>

Text DecodeFromPackedASCII(std::span<const std::uint8_t> bytes)
{
    if (bytes.size() % 3 != 0) throw std::invalid_argument("Not a packed text");
    // If all bytes are 0, the device has never stored a string.
    if (std::ranges::count(bytes, 0) == std::ssize(bytes)) return Text(bytes.size() / 3 * 4, u'?');

    Text text;
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::uint32_t group = std::uint32_t{bytes[i]} << 16 | std::uint32_t{bytes[i + 1]} << 8 | bytes[i + 2];
        for (const int shift : {18, 12, 6, 0}) {
            // Packed ASCII omits bit 6 of each character. Restore it: bit 6 is always the inverse of bit 5.
            const std::uint32_t code = group >> shift & 0x3F;
            text += static_cast<char16_t>(code < 0x20 ? code + 0x40 : code);
        }
    }
    return text;
}

static std::uint32_t GetSixBitCode(char16_t c)
{
    if (c >= u'a' && c <= u'z') c = static_cast<char16_t>(c - u'a' + u'A');
    return (c >= u' ' && c <= u'_' ? c : u'?') & 0x3Fu;
}

std::vector<std::uint8_t> EncodeToPackedASCII(std::u16string_view text)
{
    std::vector<std::uint8_t> bytes;
    for (std::size_t i = 0; i < text.size(); i += 4) {
        std::uint32_t group = 0;
        for (std::size_t j = i; j < i + 4; ++j)
            group = group << 6 | GetSixBitCode(j < text.size() ? text[j] : u' ');
        for (const int shift : {16, 8, 0})
            bytes.push_back(static_cast<std::uint8_t>(group >> shift));
    }
    return bytes;
}
