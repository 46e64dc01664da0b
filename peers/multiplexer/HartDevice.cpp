/*
 * Turns identities and text into the byte layouts of HART responses, and matches long addresses.
 * AppendBigEndian() writes each packed group for EncodePackedAscii(), whose output
 * PackTagDescriptorDate() joins with a date.
 */
#include "peers/multiplexer/HartDevice.h"

#include <algorithm>

Bytes HartIdentity::GetCommand0Response() const
{
    return {0xFE,
            manufacturer,
            type,
            preambles,
            universalRevision,
            deviceRevision,
            softwareRevision,
            hardwareAndSignaling,
            flags,
            id[0],
            id[1],
            id[2]};
}

std::array<std::uint8_t, 5> HartIdentity::LongAddress() const { return {manufacturer, type, id[0], id[1], id[2]}; }

bool HartIdentity::HasAddress(std::span<const std::uint8_t> longAddress) const
{
    constexpr std::uint8_t c_manufacturerBits = 0x3F;
    const std::array own = LongAddress();
    // XOR leaves the bits that differ, and the mask drops the upper two. Manufacturer 64 (0x40)
    // therefore matches an address that starts with 0.
    return ((own[0] ^ longAddress[0]) & c_manufacturerBits) == 0 &&
           std::ranges::equal(std::span(own).subspan(1), longAddress.subspan(1));
}

// `byteCount` must not exceed 4, because larger shifts are undefined. The number 256 in 2 bytes
// gives 1, 0.
void AppendBigEndian(Bytes& bytes, std::uint32_t number, int byteCount)
{
    while (byteCount-- > 0)
        bytes.push_back(static_cast<std::uint8_t>(number >> 8 * byteCount));
}

Bytes EncodePackedAscii(std::string text, std::size_t characterCount)
{
    // Cuts off longer text, too.
    text.resize(characterCount, ' ');
    Bytes packed;
    for (std::size_t i = 0; i < characterCount; i += 4) {
        // Four characters fill 24 bits: "MUX " gives 0x0D, 0x15, 0x18, 0x20, so the group is
        // 0x355620.
        std::uint32_t group = 0;
        for (const char c : text.substr(i, 4))
            group = group << 6 | (static_cast<std::uint8_t>(c) & 0x3F);
        AppendBigEndian(packed, group, 3);
    }
    return packed;
}

Bytes PackTagDescriptorDate(const std::string& tag, const std::string& descriptor)
{
    Bytes packed = EncodePackedAscii(tag, 8);
    const Bytes more = EncodePackedAscii(descriptor, 16);
    packed.insert(packed.end(), more.begin(), more.end());
    packed.insert(packed.end(), {1, 1, 109}); // The date: day, month, years since 1900.
    return packed;
}
