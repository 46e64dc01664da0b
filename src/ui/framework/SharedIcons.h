// The small icons that all user interfaces share. Icons from AddIcon are removed when the last user interface closes.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    // The shared icons stay loaded while at least one user interface is open. Each one calls AddRef when its window is
    // created and Release when it is destroyed.
    static void AddRef();
    static void Release();

    static QIcon GetIcon(int id); // Returns a null icon if the id is unknown or the file is missing.

    // Returns the id of the new icon, or 0 if `id` is already in use. If `id` is 0, uses the next free id.
    static int AddIcon(const QIcon& icon, int id);
    // Like AddIcon, but reads the icon from a file. Returns -1 if the file cannot be read.
    static int AddIconFromFile(std::u16string_view path, int id);
};
