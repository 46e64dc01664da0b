// Functions for files and folders. Paths from configuration files and documents may contain backslashes, so pass them
// to Resolve first.
#pragma once

#include "platform/Descriptor.h"
#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <system_error>
#include <vector>

namespace Files {

// Converts a Windows path to a Linux path: "C:\a" becomes "/a". Also accepts Linux paths. Relative paths start at
// `baseFolder`. If no file or folder has the exact name, looks for a name that differs only in case.
std::filesystem::path Resolve(std::u16string_view text, const std::filesystem::path& baseFolder);

// Converts a path to a string. Use this function instead of path::u16string, which throws if the path is not valid
// UTF-8.
Text ToText(const std::filesystem::path& path);

bool Exists(const std::filesystem::path& path); // True for files and folders.

// Returns the content of the file. On failure, returns an empty vector and sets `error`.
std::vector<std::uint8_t> Read(const std::filesystem::path& file, std::error_code& error);

// Creates the folder and its parent folders. Returns false if the folder already exists or cannot be created.
bool CreateFolder(const std::filesystem::path& folder);

// Lists all files in the folder and its subfolders, sorted by path. Skips names that begin with a dot, and returns an
// empty list if the folder does not exist.
std::vector<std::filesystem::path> ListFilesRecursively(const std::filesystem::path& folder);

// Returns the system's message for an errno value.
Text GetErrnoText(int errnoValue);

} // namespace Files

// Appends records to a file, such as a log. Writes each record in a single step, so that other processes can read the
// file or append to it at the same time.
class FileAppender
{
public:
    // Creates the file if necessary, but the folder must exist. Throws std::system_error if the file cannot be opened.
    FileAppender(const std::filesystem::path& file, bool truncate);

    void Write(std::u16string_view record); // Writes the record as UTF-8, without buffering. Ignores errors.

private:
    Descriptor m_file;
};
