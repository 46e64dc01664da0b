// The small icons that all user interfaces share. Each icon has an id. The icons are loaded from the folder "Icons"
// when the first user interface is opened. Icons that were added with AddIcon are removed when the last user interface
// is closed.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    static void AddRef(); // Each user interface must call this before it uses the icons.
    static void Release();

    static QIcon GetIcon(int id); // Returns a null icon if the id is unknown or the file is missing.

    // Both functions add an icon and return its id. If `id` is 0, the icon receives the next free id. The functions
    // return 0 if the id is already in use. AddIconFromFile returns -1 if the file cannot be read.
    static int AddIcon(const QIcon& icon, int id);
    static int AddIconFromFile(std::u16string_view path, int id);
};
