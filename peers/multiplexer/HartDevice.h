// What HART devices of all kinds have in common.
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
    std::uint8_t maker;
    std::uint8_t type;
    std::array<std::uint8_t, 3> id;
    std::uint8_t preambles = 5;
    std::uint8_t universalRevision = 5;
    std::uint8_t deviceRevision = 1;
    std::uint8_t softwareRevision = 1;
    std::uint8_t hardware = 1; // Five bits for its revision, three for the kind of signals.
    std::uint8_t flags = 0;

    Bytes Answer() const; // To command 0.
    std::array<std::uint8_t, 5> LongAddress() const;
    bool HasAddress(std::span<const std::uint8_t> longAddress) const; // A frame carries six bits of the maker.
};

// The highest byte first.
void AppendNumber(Bytes& bytes, std::uint32_t number, int size);

// Six bits a character, filled up with blanks. The number of characters is a multiple of 4.
Bytes PackText(std::string text, std::size_t characters);

// The answer to command 13.
Bytes PackTag(const std::string& tag, const std::string& descriptor = {});
