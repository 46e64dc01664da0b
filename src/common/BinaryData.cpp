#include "common/BinaryData.h"

#include "common/Conversions.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <new>
#include <stdexcept>
#include <utility>

CBinaryData::CBinaryData(const std::uint8_t* bytes, std::size_t count) { SetData(bytes, count); }

void CBinaryData::Allocate(std::size_t capacity)
{
    Clear();
    Reserve(capacity);
}

void CBinaryData::SetData(const std::uint8_t* bytes, std::size_t count)
{
    m_bytes = bytes ? std::vector<std::uint8_t>(bytes, bytes + count) : std::vector<std::uint8_t>();
}

void CBinaryData::Write(const std::uint8_t* bytes, std::size_t count, std::size_t offset)
{
    const std::size_t end = offset + count;
    if (end < offset) throw std::bad_alloc();
    // `bytes` may point into m_bytes, so keep the old buffer until the data has been copied.
    std::vector<std::uint8_t> old;
    if (end > m_bytes.capacity()) {
        old.reserve(std::max(end, 2 * GetSize()));
        old = m_bytes;
        old.swap(m_bytes);
    }
    if (end > m_bytes.size()) m_bytes.resize(end);
    if (count != 0) std::memmove(&m_bytes[offset], bytes, count);
}

std::size_t CBinaryData::AppendByte(std::uint8_t value)
{
    m_bytes.push_back(value);
    return GetSize() - 1;
}

std::size_t CBinaryData::AppendWord(std::uint16_t value)
{
    auto bytes = std::bit_cast<std::array<std::uint8_t, 2>>(value);
    if (m_order == ByteOrder::BigEndian) ReverseBytes(bytes.data(), bytes.size());
    Write(bytes.data(), bytes.size(), GetSize());
    return GetSize() - bytes.size();
}

std::size_t CBinaryData::Read(std::uint8_t* destination, std::size_t count, std::size_t offset) const
{
    if (offset >= GetSize()) throw std::runtime_error("Invalid index at CBinaryData::Read");
    const std::size_t length = std::min(count, GetSize() - offset);
    std::copy_n(&m_bytes[offset], length, destination);
    return length;
}

std::uint8_t CBinaryData::ReadByte(std::size_t offset) const
{
    std::uint8_t value = 0;
    Read(&value, 1, offset);
    return value;
}

std::uint16_t CBinaryData::ReadWord(std::size_t offset) const
{
    std::array<std::uint8_t, 2> bytes{};
    Read(bytes.data(), bytes.size(), offset);
    if (m_order == ByteOrder::BigEndian) ReverseBytes(bytes.data(), bytes.size());
    return std::bit_cast<std::uint16_t>(bytes);
}

std::uint8_t& CBinaryData::operator[](std::size_t index)
{
    return const_cast<std::uint8_t&>(std::as_const(*this)[index]);
}

const std::uint8_t& CBinaryData::operator[](std::size_t index) const
{
    if (index >= GetSize()) throw std::invalid_argument("Invalid index at CBinaryData::operator[]");
    return m_bytes[index];
}

void CBinaryData::ReverseBytes(std::uint8_t* bytes, std::size_t count) { std::reverse(bytes, bytes + count); }

void CBinaryData::FromHexString(std::u16string_view text, bool removeBlanks)
{
    m_bytes = CConversions::to_byte_array(text, removeBlanks);
}

Text CBinaryData::ToHexString() const { return CConversions::to_hex_string(GetData(), GetSize()); }
