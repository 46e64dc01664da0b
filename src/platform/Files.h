// Functions for files and folders. Use Resolve() for paths that may contain backslashes.
#pragma once

#include "platform/Descriptor.h"
#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <system_error>
#include <vector>

namespace Files {

// Converts a Windows path such as "C:\a" to a Linux path ("/a"). Ignores case if no exact match exists.
std::filesystem::path Resolve(std::u16string_view text, const std::filesystem::path& baseFolder);

// Use this function instead of path::u16string(), which throws if the path is not valid UTF-8.
Text ToText(const std::filesystem::path& path);

bool Exists(const std::filesystem::path& path);
std::vector<std::uint8_t> Read(const std::filesystem::path& file, std::error_code& error);

// Creates a folder and its parent folders. Returns false if the folder already exists or cannot be created.
bool CreateFolder(const std::filesystem::path& folder);

// Returns the files sorted by path. Skips hidden files and folders.
std::vector<std::filesystem::path> ListFilesRecursively(const std::filesystem::path& folder);

Text GetErrnoText(int errnoValue);

} // namespace Files

// Appends records to a file, such as a log. Several processes can write to the same file.
class FileAppender
{
public:
    // The folder must exist. Throws std::system_error if the file cannot be opened.
    FileAppender(const std::filesystem::path& file, bool truncate);

    void Write(std::u16string_view record); // Writes the record as UTF-8, without buffering. Ignores errors.

private:
    Descriptor m_file;
};
