// The string type of the program. Strings are UTF-16, and their lengths, sort order and sizes in streams are based on
// code units.
#pragma once

#include <string>
#include <string_view>

using Text = std::u16string;

// Convert between UTF-8 and UTF-16. These functions never fail: they replace invalid bytes and code units with U+FFFD.
Text FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Case-insensitive for all letters. Use these functions for ids, references and file name extensions.
Text ToLower(std::u16string_view text);
bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right);

// Case-insensitive for the letters A to Z only. Use this function for sorted lists. Returns a negative number, 0 or a
// positive number.
int CompareIgnoringCaseAToZ(std::u16string_view left, std::u16string_view right);

// Returns the part of the string before the first NUL. Devices pad their strings with NULs, which must not get into XML
// documents or comparisons.
std::u16string_view UpToNul(std::u16string_view text);
