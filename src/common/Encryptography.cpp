#include "common/Encryptography.h"

#include <stdexcept>

void Encryptography::SetKey(std::span<const std::uint8_t> key)
{
    if (key.empty()) throw std::invalid_argument("Invalid key at Encryptography::SetKey");
    m_key.assign(key.begin(), key.end());
}

void Encryptography::Crypt(std::span<std::uint8_t> bytes) const
{
    if (m_key.empty()) throw std::logic_error("No key at Encryptography::Crypt");
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] ^= m_key[i % m_key.size()];
}
