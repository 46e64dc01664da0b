#include "core/FileInfo.h"

#include "core/FileException.h"
#include "platform/Files.h"

namespace fs = std::filesystem;

namespace FileHandling {

FileInfo FileInfo::GetFileInfo(const fs::path& path)
{
    const fs::path resolved = ResolvePath(path);
    FileInfo info;
    info.SplitPath(resolved);

    std::error_code ignored;
    const fs::file_status status = fs::status(resolved, ignored);
    info.exists = fs::exists(status);
    info.isFolder = fs::is_directory(status);
    if (fs::is_regular_file(status)) {
        const std::uintmax_t size = fs::file_size(resolved, ignored);
        if (!ignored) info.size = size;
    }
    return info;
}

fs::path FileInfo::ResolvePath(const fs::path& path)
{
    std::error_code error;
    const fs::path absolute = fs::absolute(path, error);
    if (error)
        throw file_exception(u"FileInfo::ResolvePath", u"Failed resolving path: " + Files::ToText(path), error.value());
    return absolute.lexically_normal();
}

void FileInfo::SplitPath(fs::path path)
{
    if (!path.has_filename()) path = path.parent_path();
    directory = Files::ToText(path.parent_path());
    name = Files::ToText(path.filename());
    const std::size_t point = name.rfind(u'.');
    extension = point == Text::npos ? Text() : name.substr(point + 1);
}

} // namespace FileHandling
