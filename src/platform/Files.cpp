#include "platform/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <set>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

std::vector<fs::path> ListFolder(const fs::path& folder)
{
    std::vector<fs::path> entries;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        entries.push_back(entry->path());
    std::ranges::sort(entries);
    return entries;
}

fs::path FindIgnoringCase(const fs::path& folder, std::u16string_view name)
{
    const fs::path asWritten = folder / ToUtf8(name);
    if (Files::Exists(asWritten)) return asWritten;
    for (const fs::path& entry : ListFolder(folder)) {
        if (EqualsIgnoringCase(Files::ToText(entry.filename()), name)) return entry;
    }
    return asWritten;
}

// Skips folders in `visited`, because a link to a parent folder would cause an endless loop.
void AddFilesRecursively(const fs::path& folder, std::set<fs::path>& visited, std::vector<fs::path>& files)
{
    std::error_code error;
    if (const fs::path real = fs::canonical(folder, error); error || !visited.insert(real).second) return;

    for (const fs::path& entry : ListFolder(folder)) {
        if (entry.filename().native().starts_with('.')) continue;
        if (fs::is_directory(entry, error))
            AddFilesRecursively(entry, visited, files);
        else
            files.push_back(entry);
    }
}

} // namespace

fs::path Files::Resolve(std::u16string_view text, const fs::path& baseFolder)
{
    const bool isNative = text.starts_with(u'/');
    const std::size_t drive = isNative ? text.npos : text.find(u":\\");
    if (drive != text.npos) text.remove_prefix(drive + 1);
    fs::path path = isNative || drive != text.npos ? "/" : baseFolder;

    while (!text.empty()) {
        const std::size_t length = std::min(text.find_first_of(u"/\\"), text.size());
        const std::u16string_view name = text.substr(0, length);
        text.remove_prefix(std::min(length + 1, text.size()));
        if (!name.empty() && name != u".") path = FindIgnoringCase(path, name);
    }
    return path;
}

Text Files::ToText(const fs::path& path) { return FromUtf8(path.native()); }

bool Files::Exists(const fs::path& path)
{
    std::error_code ignored;
    return fs::exists(path, ignored);
}

std::vector<std::uint8_t> Files::Read(const fs::path& file, std::error_code& error)
{
    error.clear();
    constexpr std::size_t c_piece = 64 * 1024;
    std::vector<std::uint8_t> content;
    std::size_t length = 0;

    const Descriptor descriptor(::open(file.c_str(), O_RDONLY | O_CLOEXEC));
    ssize_t count = descriptor ? 1 : -1;
    while (count > 0) {
        content.resize(length + c_piece);
        count = ::read(descriptor.Get(), content.data() + length, c_piece);
        if (count > 0) length += static_cast<std::size_t>(count);
    }
    if (count < 0) {
        error.assign(errno, std::generic_category());
        length = 0;
    }
    content.resize(length);
    return content;
}

bool Files::CreateFolder(const fs::path& folder)
{
    std::error_code error;
    const bool existed = fs::exists(folder, error);
    fs::create_directories(folder, error);
    return !existed && !error;
}

std::vector<fs::path> Files::ListFilesRecursively(const fs::path& folder)
{
    std::set<fs::path> visited;
    std::vector<fs::path> files;
    AddFilesRecursively(folder, visited, files);
    return files;
}

Text Files::GetErrnoText(int errnoValue) { return FromUtf8(std::generic_category().message(errnoValue)); }

FileAppender::FileAppender(const fs::path& file, bool truncate)
    : m_file(::open(file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC | (truncate ? O_TRUNC : 0), 0666))
{
    if (!m_file) throw std::system_error(errno, std::generic_category(), file.native());
}

// Writes the record as a whole, because other processes may write to the same file.
void FileAppender::Write(std::u16string_view record) { m_file.Write(ToUtf8(record)); }
