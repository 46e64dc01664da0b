// Scrambles files to prevent accidental changes. This is not encryption: scrambling a file twice restores it.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

// The default key for scrambling the list of allowed multiplexers.
constexpr std::array<std::uint8_t, 7> c_defaultScrambleKey = {1, 2, 3, 4, 5, 6, 7};

class Encryptography
{
public:
    void SetKey(std::span<const std::uint8_t> key); // Throws std::invalid_argument if `key` is empty.

    // Scrambles `bytes` in place. A second call restores them. Throws std::logic_error if no key is set.
    void Crypt(std::span<std::uint8_t> bytes) const;

private:
    std::vector<std::uint8_t> m_key;
};
