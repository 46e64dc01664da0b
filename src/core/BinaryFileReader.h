#pragma once

#include "core/IBinaryReader.h"
#include "platform/Descriptor.h"

#include <filesystem>
#include <vector>

namespace FileHandling {

// Reads the bytes of a file through a cache. All functions throw file_exception on failure.
class BinaryFileReader final : public IBinaryReader
{
public:
    explicit BinaryFileReader(std::size_t cacheSize);

    void Open(const std::filesystem::path& file); // Closes the previous file.

    std::uint8_t Read() override;
    std::uint8_t Peek() const override;
    bool IsEndOfFile() const override { return m_isEndOfFile; }
    std::size_t ReadChunk(std::span<std::uint8_t> buffer) override;

private:
    void UpdateCache(); // If all cached bytes have been read, refills the cache from the file.
    std::size_t ReadFile(std::span<std::uint8_t> buffer, std::u16string_view errorLocation);

    Descriptor m_file;
    std::vector<std::uint8_t> m_cache;
    std::span<const std::uint8_t> m_unreadBytes; // The part of m_cache that has not been read yet.
    bool m_isEndOfFile = true;
};

} // namespace FileHandling
