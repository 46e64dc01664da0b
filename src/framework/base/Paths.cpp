/*
 * Joins two parts of a file path or URL. A slash at the start of the second part stays, so "a/"
 * and "/b" give "a//b".
 */
#include "framework/base/Paths.h"

Text CombinePath(std::u16string_view folder, std::u16string_view name)
{
    if (folder.empty()) folder = u"./";
    const bool isSeparated = folder.ends_with(u'/') || folder.ends_with(u'\\');
    return Text(folder).append(isSeparated ? u"" : u"/").append(name);
}

Text CombineUrlPath(std::u16string_view base, std::u16string_view part)
{
    return Text(base).append(base.ends_with(u'/') ? u"" : u"/").append(part);
}
