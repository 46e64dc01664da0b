// The icons that all user interfaces share.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    // Call AddRef() when a window is created, and Release() when the window is destroyed. The last Release() removes
    // all icons.
    static void AddRef();
    static void Release();

    static QIcon GetIcon(int id);

    // Returns the id of the new icon, or 0 if `id` is already in use. Pass 0 to use the next free id.
    static int AddIcon(const QIcon& icon, int id);

    // Like AddIcon(), but returns -1 if the file can't be read.
    static int AddIconFromFile(std::u16string_view path, int id);
};
