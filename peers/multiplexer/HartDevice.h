// The identity of a simulated HART device, and functions that encode HART data.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

using Bytes = std::vector<std::uint8_t>;

struct HartIdentity
{
    std::uint8_t manufacturer;
    std::uint8_t type;
    std::array<std::uint8_t, 3> id;
    std::uint8_t preambles = 5;
    std::uint8_t universalRevision = 5;
    std::uint8_t deviceRevision = 1;
    std::uint8_t softwareRevision = 1;
    std::uint8_t hardwareAndSignaling = 1; // Hardware revision (upper 5 bits) and physical signaling (lower 3 bits).
    std::uint8_t flags = 0;

    Bytes GetCommand0Response() const;
    std::array<std::uint8_t, 5> LongAddress() const;

    // Ignores the upper two bits of the manufacturer code, because HART frames do not contain them.
    bool HasAddress(std::span<const std::uint8_t> longAddress) const;
};

// Appends the lowest `byteCount` bytes of a number, in big-endian order.
void AppendBigEndian(Bytes& bytes, std::uint32_t number, int byteCount);

// Encodes a string with six bits per character, and pads it with spaces. `characterCount` must be a multiple of 4.
Bytes EncodePackedAscii(std::string text, std::size_t characterCount);

// Returns the response data of command 13: the tag, the descriptor and a fixed date.
Bytes PackTagDescriptorDate(const std::string& tag, const std::string& descriptor = {});
