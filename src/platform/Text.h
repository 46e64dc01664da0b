// The program's strings are UTF-16. Lengths and sort order, including the lengths in saved data, are based on code
// units rather than characters.
#pragma once

#include <string>
#include <string_view>

using Text = std::u16string;

// Both functions replace invalid bytes and code units with U+FFFD instead of failing.
Text FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Both functions also handle non-ASCII letters such as "É". Use them to compare ids and file name extensions.
Text ToLower(std::u16string_view text);
bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right);

// Compares strings like strcmp, but ignores the case of the letters A to Z.
int CompareIgnoringAsciiCase(std::u16string_view left, std::u16string_view right);

// Returns the part of the string before the first NUL. Devices pad their strings with NULs, which must not get into XML
// documents or comparisons.
std::u16string_view TruncateAtNul(std::u16string_view text);
