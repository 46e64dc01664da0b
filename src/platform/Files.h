// Files and folders. Paths are native; the texts that name them in configuration files and documents may come from
// elsewhere and use backslashes.
#pragma once

#include "platform/Descriptor.h"
#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <system_error>
#include <vector>

namespace Files {

// The path that a text means. Slashes and backslashes separate, "." names are skipped, "C:\a" means "/a". What neither
// begins with "/" nor contains ":\" lies below `folder`; an empty text means the folder itself. A name that is missing
// as written is looked up ignoring case.
std::filesystem::path Resolve(std::u16string_view text, const std::filesystem::path& folder);

// The way back. Do not use path::u16string: it throws for a name that is no UTF-8.
Text ToText(const std::filesystem::path& path);

bool Exists(const std::filesystem::path& path); // A file or a folder.

// The content. On failure it is empty and `error` says why.
std::vector<std::uint8_t> Read(const std::filesystem::path& file, std::error_code& error);

// Creates the folder with its parents. False if it exists already or cannot be made.
bool CreateFolder(const std::filesystem::path& folder);

// The files in a folder and in those below it, by name; none for a missing folder. Leaves out names that begin with a
// point. A folder that links lead to several times counts once.
std::vector<std::filesystem::path> ListTree(const std::filesystem::path& folder);

// The message of the system for an errno value.
Text ErrorText(int code);

} // namespace Files

// A file to which whole records are added, such as a log. Others may read it and add to it meanwhile.
class RecordFile
{
public:
    // Creates the file if it is missing, but not its folder. Throws std::system_error if it cannot be opened.
    RecordFile(const std::filesystem::path& file, bool truncate);

    void Write(std::u16string_view record); // As UTF-8, out of the process at once. A failure is not reported.

private:
    Descriptor m_file;
};
