// General string functions.
#pragma once

#include "platform/Text.h"

#include <cstddef>

struct IStream;

class CStringUtilities
{
public:
    // `ignoreCase` affects only the letters A to Z.
    static bool Compare(std::u16string_view left, std::u16string_view right, bool ignoreCase);
    static Text ToLower(std::u16string_view text);

    // Remove white space: spaces, tabs, carriage returns and line feeds.
    static Text TrimLeft(std::u16string_view text);
    static Text TrimRight(std::u16string_view text);
    static Text Trim(std::u16string_view text);

    // Each character in `separators` is a separator. If the text contains no separator, both functions return the whole
    // text.
    static Text AfterLastOf(std::u16string_view text, std::u16string_view separators);
    static Text BeforeFirstOf(std::u16string_view text, std::u16string_view separators);

    // Returns an empty string if the text has fewer than `start` + `count` characters.
    static Text Mid(std::u16string_view text, std::size_t start, std::size_t count);

    // Replaces only the first occurrence of the placeholder, for example "{0}".
    static Text Replace(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value);

    static bool Contains(std::u16string_view text, std::u16string_view part);
    static bool StartsWith(std::u16string_view text, std::u16string_view part);
    static bool EndsWith(std::u16string_view text, std::u16string_view part);

    // Write a string to a stream, or read a string from a stream. The format is the number of bytes as a 32-bit
    // integer, followed by the UTF-16 code units without a terminator. Both functions throw std::invalid_argument if
    // `stream` is null. If the stream fails, they throw std::runtime_error with the HRESULT in the message.
    static void WriteToStream(std::u16string_view text, IStream* stream);
    static Text ReadFromStream(IStream* stream);
};
