// What the program does to texts, again and again. None of it changes its arguments.
#pragma once

#include "platform/Text.h"

#include <cstddef>

struct IStream;

class CStringUtilities
{
public:
    // Ignoring the case folds A to Z, no more.
    static bool Compare(std::u16string_view left, std::u16string_view right, bool ignoreCase);
    static Text ToLower(std::u16string_view text);

    // White space is a space, a tab, a carriage return or a line feed.
    static Text TrimLeft(std::u16string_view text);
    static Text TrimRight(std::u16string_view text);
    static Text Trim(std::u16string_view text);

    // Any of the separators counts. Without one the text stays whole.
    static Text AfterLastOf(std::u16string_view text, std::u16string_view separators);
    static Text BeforeFirstOf(std::u16string_view text, std::u16string_view separators);

    // Empty if the text is too short to hold all of it.
    static Text Mid(std::u16string_view text, std::size_t start, std::size_t count);

    // Fills the first occurrence of a placeholder such as "{0}".
    static Text Replace(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value);

    static bool Contains(std::u16string_view text, std::u16string_view part);
    static bool StartsWith(std::u16string_view text, std::u16string_view part);
    static bool EndsWith(std::u16string_view text, std::u16string_view part);

    // Texts in streams: the number of bytes in 32 bits, then the UTF-16 code units without a terminator. Throw
    // std::invalid_argument without a stream and std::runtime_error with the HRESULT of a stream that fails.
    static void WriteToStream(std::u16string_view text, IStream* stream);
    static Text ReadFromStream(IStream* stream);
};
