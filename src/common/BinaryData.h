// Bytes that grow as they are written, such as a HART request or a response.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <cstdint>
#include <vector>

enum class ByteOrder
{
    Machine,
    HighFirst, // As HART sends its values.
};

class CBinaryData
{
public:
    CBinaryData() = default;
    CBinaryData(const std::uint8_t* bytes, std::size_t count);

    // How 16-bit values are kept from now on.
    void SetByteOrder(ByteOrder order) { m_order = order; }

    std::size_t GetSize() const { return m_bytes.size(); }
    const std::uint8_t* GetData() const { return m_bytes.data(); }
    std::uint8_t* GetData() { return m_bytes.data(); }

    void Reserve(std::size_t capacity) { m_bytes.reserve(capacity); }
    void Allocate(std::size_t capacity); // Empty, with room for so many bytes.
    void Clear() { m_bytes.clear(); }    // Keeps the memory.
    void Free() { m_bytes = std::vector<std::uint8_t>(); }

    // Bytes may come from this very buffer. What lies between the old end and the offset is 0.
    void SetData(const std::uint8_t* bytes, std::size_t count);
    void Write(const std::uint8_t* bytes, std::size_t count, std::size_t offset);

    // Both return the offset of what they wrote.
    std::size_t AppendByte(std::uint8_t value);
    std::size_t AppendWord(std::uint16_t value);

    // Reads what there is, `count` bytes at most, and returns their number. An offset behind the last byte throws
    // std::runtime_error. A word of which only one byte is there has 0 for the other.
    std::size_t Read(std::uint8_t* destination, std::size_t count, std::size_t offset) const;
    std::uint8_t ReadByte(std::size_t offset) const;
    std::uint16_t ReadWord(std::size_t offset) const;

    // Throws std::invalid_argument behind the last byte.
    std::uint8_t& operator[](std::size_t index);
    const std::uint8_t& operator[](std::size_t index) const;

    static void ReverseBytes(std::uint8_t* bytes, std::size_t count);

    // The text forms of CConversions. A buffer that has memory but no bytes has none and throws.
    void FromHexString(std::u16string_view text, bool removeBlanks);
    Text ToHexString() const;

private:
    std::vector<std::uint8_t> m_bytes;
    ByteOrder m_order = ByteOrder::Machine;
};
