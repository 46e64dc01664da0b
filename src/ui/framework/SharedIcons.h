// The small icons that all user interfaces share, by their numbers. They are pictures beside the library: the first
// user interface that opens loads them, the last one that goes lets go of them. One that is missing is empty.
#pragma once

#include <QIcon>

#include <string_view>

class CSharedIcons
{
public:
    static void AddRef();
    static void Release();

    static QIcon GetIcon(int id);

    // Give the number of the new icon. With 0 it gets the next free one.
    static int AddIcon(const QIcon& icon, int id);                // 0 if the number is taken.
    static int AddIconFromFile(std::u16string_view path, int id); // -1 if it cannot be read.
};
