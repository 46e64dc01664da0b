#include "DeviceModel/parameters/BinaryBuffer.h"

#include "common/Conversions.h"

#include <algorithm>
#include <limits>
#include <new>
#include <stdexcept>

static_assert(std::endian::native == std::endian::little, "24-bit values are the first three bytes of 32-bit ones");

namespace {
constexpr std::uint32_t c_maxUInt24 = 0xFFFFFF;
constexpr std::int32_t c_maxInt24 = 0x7FFFFF;

class NoMemory final : public std::bad_alloc
{
    const char* what() const noexcept override { return "No memory at CBinaryBuffer::EnsureSize"; }
};

template <typename T>
void CheckRange(T value, T highest, const char* message)
{
    const T lowest = std::is_signed_v<T> ? -highest - 1 : 0;
    if (value < lowest || value > highest) throw std::range_error(message);
}
} // namespace

void CBinaryBuffer::EnsureSize(std::uint32_t capacity)
{
    if (capacity <= m_memory.size()) return;
    try {
        m_memory.resize(capacity);
    } catch (const std::bad_alloc&) {
        throw NoMemory();
    }
}

void CBinaryBuffer::Clear()
{
    m_memory = std::vector<std::uint8_t>();
    m_size = 0;
}

void CBinaryBuffer::Assign(std::span<const std::uint8_t> bytes)
{
    if (bytes.empty()) return Clear();
    Write(bytes, 0);
    m_size = static_cast<std::uint32_t>(bytes.size());
    std::fill(m_memory.begin() + m_size, m_memory.end(), 0);
}

void CBinaryBuffer::Write(std::span<const std::uint8_t> bytes, std::uint32_t offset)
{
    const std::uint64_t end = std::uint64_t{offset} + bytes.size();
    if (end > std::numeric_limits<std::uint32_t>::max()) throw NoMemory();
    EnsureSize(static_cast<std::uint32_t>(end));
    std::ranges::copy(bytes, m_memory.begin() + offset);
    m_size = std::max(m_size, static_cast<std::uint32_t>(end));
}

std::uint32_t CBinaryBuffer::Read(std::span<std::uint8_t> destination, std::uint32_t offset) const
{
    if (offset >= m_size) throw std::runtime_error("Invalid index at CBinaryBuffer::Read");
    const std::size_t count = std::min<std::size_t>(destination.size(), m_size - offset);
    std::copy_n(m_memory.begin() + offset, count, destination.begin());
    return static_cast<std::uint32_t>(count);
}

std::uint32_t CBinaryBuffer::AppendBytes(std::span<const std::uint8_t> bytes)
{
    const std::uint32_t offset = m_size;
    Write(bytes, offset);
    if (m_byteOrder == ByteOrder::BigEndian) CBinaryData::ReverseBytes(m_memory.data() + offset, bytes.size());
    return offset;
}

std::uint32_t CBinaryBuffer::AppendUInt24(std::uint32_t value)
{
    CheckRange(value, c_maxUInt24, "Value is too large for an UInt24");
    const std::uint32_t offset = m_size;
    WriteUInt24(value, offset);
    return offset;
}

std::uint32_t CBinaryBuffer::AppendInt24(std::int32_t value)
{
    CheckRange(value, c_maxInt24, "Value is too large for an Int24");
    const std::uint32_t offset = m_size;
    WriteInt24(value, offset);
    return offset;
}

void CBinaryBuffer::WriteUInt24(std::uint32_t value, std::uint32_t offset)
{
    CheckRange(value, c_maxUInt24, "Value is too large for UInt24");
    WriteValue<std::uint32_t, 3>(value, offset);
}

void CBinaryBuffer::WriteInt24(std::int32_t value, std::uint32_t offset)
{
    CheckRange(value, c_maxInt24, "Value is too large for Int24");
    WriteValue<std::int32_t, 3>(value, offset);
}

std::int32_t CBinaryBuffer::ReadInt24(std::uint32_t offset) const
{
    const auto value = ReadValue<std::int32_t, 3>(offset);
    return value > c_maxInt24 ? value - 0x1000000 : value;
}

void CBinaryBuffer::SetFromHexString(std::u16string_view text, bool removeBlanks)
{
    Assign(CConversions::to_byte_array(text, removeBlanks));
}

Text CBinaryBuffer::ToHexString() const
{
    // to_hex_string throws if the size is 0 and the pointer is not null.
    return m_size == 0 ? Text() : CConversions::to_hex_string(m_memory.data(), m_size);
}

bool CBinaryBuffer::operator==(const CBinaryBuffer& other) const
{
    return std::ranges::equal(std::span(m_memory).first(m_size), std::span(other.m_memory).first(other.m_size));
}

void CBinaryBuffer::WriteInByteOrder(std::span<std::uint8_t> bytes, std::uint32_t offset)
{
    if (m_byteOrder == ByteOrder::BigEndian) std::ranges::reverse(bytes);
    Write(bytes, offset);
}

void CBinaryBuffer::ReadInByteOrder(std::span<std::uint8_t> bytes, std::uint32_t offset) const
{
    Read(bytes, offset);
    if (m_byteOrder == ByteOrder::BigEndian) std::ranges::reverse(bytes);
}
