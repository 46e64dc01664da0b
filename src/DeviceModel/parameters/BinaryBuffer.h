// A growable byte buffer with functions to read and write numbers. Used for parameter stores and HART commands.
#pragma once

#include "common/BinaryData.h"

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

class CBinaryBuffer
{
public:
    CBinaryBuffer() = default;
    explicit CBinaryBuffer(std::uint32_t capacity) { EnsureSize(capacity); }

    // Does not convert existing bytes.
    void SetByteOrder(ByteOrder order) { m_byteOrder = order; }

    // The memory at GetData() can be larger than GetSize(). The extra bytes are always zero.
    std::uint8_t* GetData() { return m_memory.data(); }
    const std::uint8_t* GetData() const { return m_memory.data(); }
    std::uint32_t GetSize() const { return m_size; }

    void EnsureSize(std::uint32_t capacity); // Allocates memory, but does not change GetSize().
    void Clear();                            // Also frees the memory.
    void Assign(std::span<const std::uint8_t> bytes);

    // Enlarges the buffer if necessary, and fills any gap before `offset` with zeros.
    void Write(std::span<const std::uint8_t> bytes, std::uint32_t offset);

    // Returns the number of bytes copied. Throws std::runtime_error if `offset` is not less than GetSize().
    std::uint32_t Read(std::span<std::uint8_t> destination, std::uint32_t offset) const;

    // Each Append function returns the offset of the new value.

    // Appends a single number. `bytes` must be little-endian, even if this buffer is big-endian.
    std::uint32_t AppendBytes(std::span<const std::uint8_t> bytes);

    std::uint32_t AppendDouble(double value) { return AppendValue(value); }
    std::uint32_t AppendFloat(float value) { return AppendValue(value); }
    std::uint32_t AppendUInt32(std::uint32_t value) { return AppendValue(value); }
    std::uint32_t AppendInt32(std::int32_t value) { return AppendValue(value); }
    std::uint32_t AppendUInt24(std::uint32_t value); // Throws std::range_error if `value` does not fit.
    std::uint32_t AppendInt24(std::int32_t value);   // Throws std::range_error if `value` does not fit.
    std::uint32_t AppendUInt16(std::uint16_t value) { return AppendValue(value); }
    std::uint32_t AppendInt16(std::int16_t value) { return AppendValue(value); }
    std::uint32_t AppendUInt8(std::uint8_t value) { return AppendValue(value); }
    std::uint32_t AppendInt8(std::int8_t value) { return AppendValue(value); }

    void WriteDouble(double value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteFloat(float value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteUInt32(std::uint32_t value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteInt32(std::int32_t value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteUInt24(std::uint32_t value, std::uint32_t offset); // Throws std::range_error if `value` does not fit.
    void WriteInt24(std::int32_t value, std::uint32_t offset);   // Throws std::range_error if `value` does not fit.
    void WriteUInt16(std::uint16_t value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteInt16(std::int16_t value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteUInt8(std::uint8_t value, std::uint32_t offset) { WriteValue(value, offset); }
    void WriteInt8(std::int8_t value, std::uint32_t offset) { WriteValue(value, offset); }

    double ReadDouble(std::uint32_t offset) const { return ReadValue<double>(offset); }
    float ReadFloat(std::uint32_t offset) const { return ReadValue<float>(offset); }
    std::uint32_t ReadUInt32(std::uint32_t offset) const { return ReadValue<std::uint32_t>(offset); }
    std::int32_t ReadInt32(std::uint32_t offset) const { return ReadValue<std::int32_t>(offset); }
    std::uint32_t ReadUInt24(std::uint32_t offset) const { return ReadValue<std::uint32_t, 3>(offset); }
    std::int32_t ReadInt24(std::uint32_t offset) const;
    std::uint16_t ReadUInt16(std::uint32_t offset) const { return ReadValue<std::uint16_t>(offset); }
    std::int16_t ReadInt16(std::uint32_t offset) const { return ReadValue<std::int16_t>(offset); }
    std::uint8_t ReadUInt8(std::uint32_t offset) const { return ReadValue<std::uint8_t>(offset); }
    std::int8_t ReadInt8(std::uint32_t offset) const { return ReadValue<std::int8_t>(offset); }

    // Replaces the content with the bytes of a hexadecimal string such as "0AFF".
    void SetFromHexString(std::u16string_view text, bool removeBlanks);
    Text ToHexString() const;

    // Compares the data, but not the capacity or the byte order.
    bool operator==(const CBinaryBuffer& other) const;

private:
    // `c_size` is the size of the value in the buffer, for example 3 for a 24-bit integer.
    template <typename T, std::size_t c_size = sizeof(T)>
    void WriteValue(T value, std::uint32_t offset)
    {
        auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
        WriteInByteOrder(std::span(bytes).template first<c_size>(), offset);
    }

    template <typename T, std::size_t c_size = sizeof(T)>
    T ReadValue(std::uint32_t offset) const
    {
        std::array<std::uint8_t, sizeof(T)> bytes{};
        ReadInByteOrder(std::span(bytes).template first<c_size>(), offset);
        return std::bit_cast<T>(bytes);
    }

    template <typename T>
    std::uint32_t AppendValue(T value)
    {
        const std::uint32_t offset = m_size;
        WriteValue(value, offset);
        return offset;
    }

    void WriteInByteOrder(std::span<std::uint8_t> bytes, std::uint32_t offset);
    void ReadInByteOrder(std::span<std::uint8_t> bytes, std::uint32_t offset) const;

    std::vector<std::uint8_t> m_memory; // Its size is the capacity of this buffer.
    std::uint32_t m_size = 0;
    ByteOrder m_byteOrder = ByteOrder::Native;
};
