// String helpers: compare, trim, split, search, and save to a stream.
#pragma once

#include "platform/Text.h"

#include <cstddef>

struct IStream;

class CStringUtilities
{
public:
    // Returns true if the strings are equal. `ignoreCase` only works for the letters A to Z.
    static bool Compare(std::u16string_view left, std::u16string_view right, bool ignoreCase);
    static Text ToLower(std::u16string_view text);

    // These functions remove spaces, tabs, carriage returns and line feeds.
    static Text TrimLeft(std::u16string_view text);
    static Text TrimRight(std::u16string_view text);
    static Text Trim(std::u16string_view text);

    // If `text` contains none of the characters in `separators`, these functions return the whole text.
    static Text AfterLastOf(std::u16string_view text, std::u16string_view separators);
    static Text BeforeFirstOf(std::u16string_view text, std::u16string_view separators);

    // Returns `count` characters from `start`, or an empty string if fewer characters are left.
    static Text Mid(std::u16string_view text, std::size_t start, std::size_t count);

    // Replaces the first occurrence of `placeholder`, such as "{0}".
    static Text Replace(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value);

    static bool Contains(std::u16string_view text, std::u16string_view part);
    static bool StartsWith(std::u16string_view text, std::u16string_view part);
    static bool EndsWith(std::u16string_view text, std::u16string_view part);

    // These functions throw std::runtime_error if the stream fails, and std::invalid_argument if `stream` is null.
    static void WriteToStream(std::u16string_view text, IStream* stream);
    static Text ReadFromStream(IStream* stream);
};
