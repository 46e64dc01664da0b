// The small icons that all user interfaces share. Icons from AddIcon are removed when the last user interface closes.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    // The first AddRef loads the icons, and the last Release removes them. Each user interface calls both once.
    static void AddRef();
    static void Release();

    static QIcon GetIcon(int id); // Returns a null icon if the id is unknown or the file is missing.

    // Returns the id of the new icon, or 0 if `id` is already in use. If `id` is 0, uses the next free id.
    static int AddIcon(const QIcon& icon, int id);
    // Like AddIcon, but reads the icon from a file. Returns -1 if the file cannot be read.
    static int AddIconFromFile(std::u16string_view path, int id);
};
