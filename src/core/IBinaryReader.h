#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace FileHandling {

// Bytes from the first to the last.
class IBinaryReader
{
public:
    virtual ~IBinaryReader() = default;

    // Both throw file_exception at the end.
    virtual std::uint8_t Read() = 0;
    virtual std::uint8_t Peek() const = 0; // The byte that comes next; it stays.

    virtual bool IsEndOfFile() const = 0; // True as soon as the last byte has been delivered.

    // As many bytes as there are, at most what the buffer holds. Answers their number.
    virtual std::size_t ReadChunk(std::span<std::uint8_t> buffer) = 0;
};

} // namespace FileHandling
