#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace FileHandling {

class IBinaryReader
{
public:
    virtual ~IBinaryReader() = default;

    // Read() and Peek() throw file_exception if there are no more bytes.
    virtual std::uint8_t Read() = 0;
    virtual std::uint8_t Peek() const = 0;

    virtual bool IsEndOfFile() const = 0; // True after the last byte has been read.

    // Returns the number of bytes read. Fills `buffer`, unless the file ends first.
    virtual std::size_t ReadChunk(std::span<std::uint8_t> buffer) = 0;
};

} // namespace FileHandling
