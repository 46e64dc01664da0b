// A growable byte buffer, e.g. for HART requests and responses.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <cstdint>
#include <vector>

enum class ByteOrder
{
    Native,
    BigEndian, // High byte first, as in HART frames.
};

class CBinaryData
{
public:
    CBinaryData() = default;
    CBinaryData(const std::uint8_t* bytes, std::size_t count);

    // Sets the byte order for AppendWord() and ReadWord().
    void SetByteOrder(ByteOrder order) { m_order = order; }

    std::size_t GetSize() const { return m_bytes.size(); }
    const std::uint8_t* GetData() const { return m_bytes.data(); }
    std::uint8_t* GetData() { return m_bytes.data(); }

    void Reserve(std::size_t capacity) { m_bytes.reserve(capacity); }
    void Allocate(std::size_t capacity); // Clears the buffer and reserves memory.
    void Clear() { m_bytes.clear(); }    // Keeps the memory allocated.
    void Free() { m_bytes = std::vector<std::uint8_t>(); }

    // `bytes` may point into this buffer. If `offset` is past the end, Write() fills the gap with zeros.
    void SetData(const std::uint8_t* bytes, std::size_t count);
    void Write(const std::uint8_t* bytes, std::size_t count, std::size_t offset);

    // Both functions return the offset of the appended value.
    std::size_t AppendByte(std::uint8_t value);
    std::size_t AppendWord(std::uint16_t value);

    // These functions throw an exception if `offset` or `index` is too large. Read() returns the number of bytes read.
    std::size_t Read(std::uint8_t* destination, std::size_t count, std::size_t offset) const;
    std::uint8_t ReadByte(std::size_t offset) const;
    std::uint16_t ReadWord(std::size_t offset) const; // A missing second byte is read as 0.
    std::uint8_t& operator[](std::size_t index);
    const std::uint8_t& operator[](std::size_t index) const;

    static void ReverseBytes(std::uint8_t* bytes, std::size_t count);

    // Hexadecimal strings have the form "0AFF".
    void FromHexString(std::u16string_view text, bool removeBlanks); // `removeBlanks` allows spaces.
    Text ToHexString() const;                                        // The buffer must not be empty.

private:
    std::vector<std::uint8_t> m_bytes;
    ByteOrder m_order = ByteOrder::Native;
};
