// Scrambles bytes with a key that repeats, so that nobody edits them by accident. Scrambling them again gives them
// back.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

// Of the list of allowed multiplexers, unless the settings name another one.
constexpr std::array<std::uint8_t, 7> c_defaultScrambleKey = {1, 2, 3, 4, 5, 6, 7};

class Encryptography
{
public:
    void SetKey(std::span<const std::uint8_t> key);  // Throws std::invalid_argument for an empty one.
    void Crypt(std::span<std::uint8_t> bytes) const; // Throws std::logic_error without a key.

private:
    std::vector<std::uint8_t> m_key;
};
