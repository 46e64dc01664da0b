// The program's strings are UTF-16. Always count and compare code units, not characters, because saved data depends on
// the length and the sort order of strings.
#pragma once

#include <string>
#include <string_view>

using Text = std::u16string;

// These functions replace invalid input with U+FFFD.
Text FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// These functions also handle non-ASCII letters such as "É".
Text ToLower(std::u16string_view text);
bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right);

// Like strcmp, but ignores the case of the letters A to Z.
int CompareIgnoringAsciiCase(std::u16string_view left, std::u16string_view right);

// Cuts the string off at the first NUL, because devices pad their strings with NULs.
std::u16string_view TruncateAtNul(std::u16string_view text);
