#include "ui/framework/SharedIcons.h"

#include "platform/Library.h"
#include "platform/Settings.h"
#include "ui/framework/QtText.h"

#include <filesystem>
#include <map>

namespace {

struct Cache
{
    int users = 0;
    std::map<int, QIcon> icons;
};
Cache& TheCache()
{
    static Cache& cache = *new Cache; // Never destroyed: at the program's end pictures cannot be freed any more.
    return cache;
}

// Pictures stay loaded. Qt keeps what it has drawn of each, and would do so again for those of the next window.
QIcon LoadPicture(const std::filesystem::path& file)
{
    static std::map<std::filesystem::path, QIcon>& pictures = *new std::map<std::filesystem::path, QIcon>;
    QIcon& picture = pictures[file];
    if (picture.isNull() && std::filesystem::exists(file)) picture = QIcon(QString::fromStdString(file));
    return picture;
}

} // namespace

void CSharedIcons::AddRef()
{
    Cache& cache = TheCache();
    if (++cache.users > 1) return;
    std::filesystem::path folder = FolderOfThisLibrary() / "Icons";
    if (!std::filesystem::exists(folder)) folder = Settings::SystemFolder() / "Icons";
    for (int id = 1; id <= 37; ++id)
        cache.icons[id] = LoadPicture(folder / (std::to_string(id) + ".svg"));
}

void CSharedIcons::Release()
{
    if (--TheCache().users == 0) TheCache().icons.clear();
}

QIcon CSharedIcons::GetIcon(int id)
{
    const auto found = TheCache().icons.find(id);
    return found == TheCache().icons.end() ? QIcon() : found->second;
}

int CSharedIcons::AddIcon(const QIcon& icon, int id)
{
    std::map<int, QIcon>& icons = TheCache().icons;
    if (id == 0) id = icons.empty() ? 1 : icons.rbegin()->first + 1;
    return icons.emplace(id, icon).second ? id : 0;
}

int CSharedIcons::AddIconFromFile(std::u16string_view path, int id)
{
    const QIcon icon(ToQtPath(path));
    return icon.pixmap(16).isNull() ? -1 : AddIcon(icon, id);
}
