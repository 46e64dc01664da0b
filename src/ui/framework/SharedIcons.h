// The icons that all user interfaces share. Those that were added with AddIcon() are removed when the last user
// interface is closed.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    // Each user interface calls AddRef() when its window is created and Release() when its window is destroyed. The
    // first AddRef() loads the icons, and the last Release() removes all icons.
    static void AddRef();
    static void Release();

    static QIcon GetIcon(int id); // Returns a null icon if the id is unknown or the file is missing.

    // Adds an icon and returns its id, or 0 if `id` is already in use. Pass 0 to use the next free id.
    static int AddIcon(const QIcon& icon, int id);
    // Like AddIcon(), but reads the icon from a file. Returns -1 if the file can't be read.
    static int AddIconFromFile(std::u16string_view path, int id);
};
