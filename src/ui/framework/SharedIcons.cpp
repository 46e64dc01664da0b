#include "ui/framework/SharedIcons.h"

#include "platform/Library.h"
#include "platform/Settings.h"
#include "ui/framework/QtText.h"

#include <filesystem>
#include <map>

namespace {

struct IconCache
{
    int openUserInterfaceCount = 0;
    std::map<int, QIcon> icons;
};
IconCache& GetIconCache()
{
    // Never destroy the cache, because icons cannot be deleted after the QApplication has been destroyed.
    static IconCache& cache = *new IconCache;
    return cache;
}

// Loads each icon file only once, because Qt would keep another copy of the pixels for each new QIcon.
QIcon LoadIcon(const std::filesystem::path& file)
{
    static std::map<std::filesystem::path, QIcon>& icons = *new std::map<std::filesystem::path, QIcon>;
    QIcon& icon = icons[file];
    if (icon.isNull() && std::filesystem::exists(file)) icon = QIcon(QString::fromStdString(file));
    return icon;
}

} // namespace

void CSharedIcons::AddRef()
{
    IconCache& cache = GetIconCache();
    if (++cache.openUserInterfaceCount > 1) return;
    std::filesystem::path folder = FolderOfThisLibrary() / "Icons";
    if (!std::filesystem::exists(folder)) folder = Settings::SystemFolder() / "Icons";
    for (int id = 1; id <= 37; ++id)
        cache.icons[id] = LoadIcon(folder / (std::to_string(id) + ".svg"));
}

void CSharedIcons::Release()
{
    if (--GetIconCache().openUserInterfaceCount == 0) GetIconCache().icons.clear();
}

QIcon CSharedIcons::GetIcon(int id)
{
    const auto found = GetIconCache().icons.find(id);
    return found == GetIconCache().icons.end() ? QIcon() : found->second;
}

int CSharedIcons::AddIcon(const QIcon& icon, int id)
{
    std::map<int, QIcon>& icons = GetIconCache().icons;
    if (id == 0) id = icons.empty() ? 1 : icons.rbegin()->first + 1;
    return icons.emplace(id, icon).second ? id : 0;
}

int CSharedIcons::AddIconFromFile(std::u16string_view path, int id)
{
    const QIcon icon(ToQtPath(path));
    return icon.pixmap(16).isNull() ? -1 : AddIcon(icon, id);
}
