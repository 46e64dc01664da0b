// The icons that all user interfaces share.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    // Call AddRef() when a window is created, and Release() when the window is destroyed.
    static void AddRef();  // Loads the icons if no other window is open.
    static void Release(); // Removes all icons if no other window is open.

    static QIcon GetIcon(int id); // Returns a null icon if the id is unknown or the file is missing.

    // Adds an icon and returns its id, or 0 if `id` is already in use. If `id` is 0, the next free id is used.
    static int AddIcon(const QIcon& icon, int id);

    // Like AddIcon(), but reads the icon from a file. Returns -1 if the file can't be read.
    static int AddIconFromFile(std::u16string_view path, int id);
};
