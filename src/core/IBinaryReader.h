#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace FileHandling {

// Reads a sequence of bytes.
class IBinaryReader
{
public:
    virtual ~IBinaryReader() = default;

    // Read() and Peek() throw file_exception if there are no more bytes.
    virtual std::uint8_t Read() = 0;
    virtual std::uint8_t Peek() const = 0; // Returns the next byte without removing it.

    virtual bool IsEndOfFile() const = 0; // True after the last byte has been read.

    // Fills the buffer, or a part of it if there are fewer bytes left. Returns the number of bytes read.
    virtual std::size_t ReadChunk(std::span<std::uint8_t> buffer) = 0;
};

} // namespace FileHandling
