#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>

namespace FileHandling {

// What there is at a path, and the parts of its name.
struct FileInfo
{
    bool exists = false;
    bool isFolder = false;
    Text directory;
    Text name;              // With its extension.
    Text extension;         // What follows the last point of the name; empty if it has none.
    std::uint64_t size = 0; // Of a file.

    // Throws file_exception for a path that means nothing, such as an empty one. A missing file is no error.
    static FileInfo GetFileInfo(const std::filesystem::path& path);

    static std::filesystem::path ResolvePath(const std::filesystem::path& path); // Absolute, without "." and "..".
    void SplitPath(std::filesystem::path path); // Into the three parts. Separators at the end don't count.
};

} // namespace FileHandling
