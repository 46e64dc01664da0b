// Bytes with typed values in them: all values of a parameter store, or the data of a HART command.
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

    // How typed values and appended blocks are kept from now on.
    void SetByteOrder(ByteOrder order) { m_order = order; }

    // Behind the last byte, up to the capacity, lie zeros.
    std::uint8_t* GetData() { return m_memory.data(); }
    const std::uint8_t* GetData() const { return m_memory.data(); }
    std::uint32_t GetSize() const { return m_size; }

    void EnsureSize(std::uint32_t capacity);
    void Clear(); // Gives the memory back.
    void Assign(std::span<const std::uint8_t> bytes);

    // Writing behind the end grows the buffer, with zeros in the gap. Reading gets as many bytes as there are and
    // returns their number; behind the last byte it throws std::runtime_error.
    void Write(std::span<const std::uint8_t> bytes, std::uint32_t offset);
    std::uint32_t Read(std::span<std::uint8_t> destination, std::uint32_t offset) const;
    std::uint32_t AppendBytes(std::span<const std::uint8_t> bytes); // Returns their offset, as all that follow.

    std::uint32_t AppendDouble(double value) { return Append(value); }
    std::uint32_t AppendFloat(float value) { return Append(value); }
    std::uint32_t AppendUInt32(std::uint32_t value) { return Append(value); }
    std::uint32_t AppendInt32(std::int32_t value) { return Append(value); }
    std::uint32_t AppendUInt24(std::uint32_t value); // Values that are too large for 24 bits throw std::range_error.
    std::uint32_t AppendInt24(std::int32_t value);
    std::uint32_t AppendUInt16(std::uint16_t value) { return Append(value); }
    std::uint32_t AppendInt16(std::int16_t value) { return Append(value); }
    std::uint32_t AppendUInt8(std::uint8_t value) { return Append(value); }
    std::uint32_t AppendInt8(std::int8_t value) { return Append(value); }

    void WriteDouble(double value, std::uint32_t offset) { Put(value, offset); }
    void WriteFloat(float value, std::uint32_t offset) { Put(value, offset); }
    void WriteUInt32(std::uint32_t value, std::uint32_t offset) { Put(value, offset); }
    void WriteInt32(std::int32_t value, std::uint32_t offset) { Put(value, offset); }
    void WriteUInt24(std::uint32_t value, std::uint32_t offset);
    void WriteInt24(std::int32_t value, std::uint32_t offset);
    void WriteUInt16(std::uint16_t value, std::uint32_t offset) { Put(value, offset); }
    void WriteInt16(std::int16_t value, std::uint32_t offset) { Put(value, offset); }
    void WriteUInt8(std::uint8_t value, std::uint32_t offset) { Put(value, offset); }
    void WriteInt8(std::int8_t value, std::uint32_t offset) { Put(value, offset); }

    double ReadDouble(std::uint32_t offset) const { return Get<double>(offset); }
    float ReadFloat(std::uint32_t offset) const { return Get<float>(offset); }
    std::uint32_t ReadUInt32(std::uint32_t offset) const { return Get<std::uint32_t>(offset); }
    std::int32_t ReadInt32(std::uint32_t offset) const { return Get<std::int32_t>(offset); }
    std::uint32_t ReadUInt24(std::uint32_t offset) const { return Get<std::uint32_t, 3>(offset); }
    std::int32_t ReadInt24(std::uint32_t offset) const;
    std::uint16_t ReadUInt16(std::uint32_t offset) const { return Get<std::uint16_t>(offset); }
    std::int16_t ReadInt16(std::uint32_t offset) const { return Get<std::int16_t>(offset); }
    std::uint8_t ReadUInt8(std::uint32_t offset) const { return Get<std::uint8_t>(offset); }
    std::int8_t ReadInt8(std::uint32_t offset) const { return Get<std::int8_t>(offset); }

    // The text forms of CConversions.
    void SetFromHexString(std::u16string_view text, bool removeBlanks);
    Text ToHexString() const;

    // Only the bytes count.
    bool operator==(const CBinaryBuffer& other) const;

private:
    // The low `c_size` bytes of a value, in the order of the buffer.
    template <typename T, std::size_t c_size = sizeof(T)>
    void Put(T value, std::uint32_t offset)
    {
        auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
        WriteOrdered(std::span(bytes).template first<c_size>(), offset);
    }

    template <typename T, std::size_t c_size = sizeof(T)>
    T Get(std::uint32_t offset) const
    {
        std::array<std::uint8_t, sizeof(T)> bytes{};
        ReadOrdered(std::span(bytes).template first<c_size>(), offset);
        return std::bit_cast<T>(bytes);
    }

    template <typename T>
    std::uint32_t Append(T value)
    {
        const std::uint32_t offset = m_size;
        Put(value, offset);
        return offset;
    }

    void WriteOrdered(std::span<std::uint8_t> bytes, std::uint32_t offset);
    void ReadOrdered(std::span<std::uint8_t> bytes, std::uint32_t offset) const;

    std::vector<std::uint8_t> m_memory; // As large as the capacity.
    std::uint32_t m_size = 0;
    ByteOrder m_order = ByteOrder::Machine;
};
