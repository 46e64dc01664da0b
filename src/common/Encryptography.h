// Scrambles files to prevent accidental edits, not to keep secrets. To restore a file, scramble it again with the same
// key.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

// The default key for scrambling the file that lists the allowed multiplexers. The settings can override it.
constexpr std::array<std::uint8_t, 7> c_defaultScrambleKey = {1, 2, 3, 4, 5, 6, 7};

class Encryptography
{
public:
    void SetKey(std::span<const std::uint8_t> key);  // Throws std::invalid_argument if `key` is empty.
    void Crypt(std::span<std::uint8_t> bytes) const; // Throws std::logic_error if no key is set.

private:
    std::vector<std::uint8_t> m_key;
};
