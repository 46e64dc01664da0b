// Files and folders. Paths are native; the texts that name them in configuration files and documents may come from
// elsewhere and use backslashes.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <system_error>
#include <vector>

namespace Files {

// A path from a configured text: backslashes separate, a leading ".\" goes, "C:\a" means "/a". What is not absolute
// lies below `folder`. A name that is missing as written is looked up ignoring case.
std::filesystem::path Resolve(std::u16string_view configured, const std::filesystem::path& folder);
bool IsAbsolute(std::u16string_view configured);

bool Exists(const std::filesystem::path& path); // A file or a folder.

// The content. On failure it is empty and `error` says why.
std::vector<std::uint8_t> Read(const std::filesystem::path& file, std::error_code& error);

// Creates the folder with its parents. False if it exists already or cannot be made.
bool CreateFolder(const std::filesystem::path& folder);

// What stands in a folder, by name; nothing for a missing one.
std::vector<std::filesystem::path> List(const std::filesystem::path& folder);

// The message of the system for one of its error codes.
Text ErrorText(int code);

} // namespace Files

// A file to which whole records are added, such as a log. Others may read it and add to it meanwhile.
class RecordFile
{
public:
    // Throws std::system_error if the file cannot be opened.
    RecordFile(const std::filesystem::path& file, bool truncate);

    void Write(std::u16string_view record); // As UTF-8, out of the process at once.

private:
    struct Close
    {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };
    std::unique_ptr<std::FILE, Close> m_file;
};
