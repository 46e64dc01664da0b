// The program's strings are UTF-16. Measure and compare them by code unit, not by character, because saved data depends
// on it.
#pragma once

#include <string>
#include <string_view>

using Text = std::u16string;

// FromUtf8 and ToUtf8 replace invalid input with U+FFFD instead of failing.
Text FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// ToLower and EqualsIgnoringCase also handle non-ASCII letters such as "É". Use them to compare ids and file name
// extensions.
Text ToLower(std::u16string_view text);
bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right);

// Compares strings like strcmp, but ignores the case of the letters A to Z.
int CompareIgnoringAsciiCase(std::u16string_view left, std::u16string_view right);

// Returns the part of the string before the first NUL. Devices pad their strings with NULs, which XML does not allow
// and which would make comparisons fail.
std::u16string_view TruncateAtNul(std::u16string_view text);
