#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>

namespace FileHandling {

// Information about the file or folder at a path.
struct FileInfo
{
    bool exists = false;
    bool isFolder = false;
    Text directory;
    Text name;              // Includes the extension.
    Text extension;         // The part of the name after the last dot. Empty if the name has no dot.
    std::uint64_t size = 0; // 0 for a folder.

    // Throws file_exception if the path is empty or invalid, but not if the file does not exist.
    static FileInfo GetFileInfo(const std::filesystem::path& path);

    // Returns the absolute path without "." and "..".
    static std::filesystem::path ResolvePath(const std::filesystem::path& path);

    // Sets `directory`, `name` and `extension` from `path`. Ignores trailing separators.
    void SplitPath(std::filesystem::path path);
};

} // namespace FileHandling
