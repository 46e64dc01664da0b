// Functions that compare, trim, split and search strings, and store them in streams.
#pragma once

#include "platform/Text.h"

#include <cstddef>

struct IStream;

class CStringUtilities
{
public:
    // Returns true if the strings are equal. `ignoreCase` affects only the letters A to Z.
    static bool Compare(std::u16string_view left, std::u16string_view right, bool ignoreCase);
    static Text ToLower(std::u16string_view text);

    // Remove spaces, tabs, carriage returns and line feeds from the start or the end of the text.
    static Text TrimLeft(std::u16string_view text);
    static Text TrimRight(std::u16string_view text);
    static Text Trim(std::u16string_view text);

    // Return the part of the text after its last separator, or before its first one. Each character in `separators` is
    // a separator. If the text contains no separator, both functions return the whole text.
    static Text AfterLastOf(std::u16string_view text, std::u16string_view separators);
    static Text BeforeFirstOf(std::u16string_view text, std::u16string_view separators);

    // Returns an empty string if the text has fewer than `start` + `count` characters.
    static Text Mid(std::u16string_view text, std::size_t start, std::size_t count);

    // Replaces only the first occurrence of a placeholder, such as "{0}".
    static Text Replace(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value);

    static bool Contains(std::u16string_view text, std::u16string_view part);
    static bool StartsWith(std::u16string_view text, std::u16string_view part);
    static bool EndsWith(std::u16string_view text, std::u16string_view part);

    // Write a string to a stream and read it back. The stream contains the length of the string in bytes as a 32-bit
    // integer, followed by the UTF-16 code units without a terminator. Both functions throw std::invalid_argument if
    // `stream` is null, and std::runtime_error if the stream returns an error.
    static void WriteToStream(std::u16string_view text, IStream* stream);
    static Text ReadFromStream(IStream* stream);
};
