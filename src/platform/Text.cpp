/*
 * Converts text between UTF-8 and UTF-16, and lowercases and compares UTF-16 strings one code unit
 * at a time. Convert() joins a reader, which decodes one character at the front of the text, to a
 * writer, which appends it to a buffer sized for the worst case. The readers turn bad input into
 * U+FFFD, so the writers receive valid code points.
 */
#include "platform/Text.h"

#include <algorithm>
#include <array>
#include <clocale>
#include <cstddef>
#include <cwctype>

namespace {
constexpr char32_t c_replacement = 0xFFFD;

constexpr bool IsHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
constexpr bool IsLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

struct Character
{
    // The defaults describe invalid input: one replacement character for one skipped byte or unit.
    // The readers return {} for this, and decoding resumes right after it.
    char32_t code = c_replacement;
    std::size_t length = 1; // In bytes (UTF-8) or code units (UTF-16).
};

// Describes UTF-8 sequences of `length` bytes.
struct Utf8Sequence
{
    // A sequence has `length` bytes if (firstByte & mask) == mark.
    unsigned char mask;
    unsigned char mark;
    std::size_t length;
    char32_t smallestCode; // Code points below this one must use a shorter sequence.
};
constexpr std::array<Utf8Sequence, 3> c_sequences = {{
    {0xE0, 0xC0, 2, 0x80},
    {0xF0, 0xE0, 3, 0x800},
    {0xF8, 0xF0, 4, 0x10000},
}};

Character ReadUtf8(std::string_view text)
{
    const auto first = static_cast<unsigned char>(text.front());
    if (first < 0x80) return {first, 1}; // Most text is ASCII, so skip the table for it.
    const auto* sequence =
        std::ranges::find_if(c_sequences, [&](const Utf8Sequence& s) { return (first & s.mask) == s.mark; });
    // A stray continuation byte such as 0x80 matches no row. The size check keeps the loop below
    // from accepting a sequence that the end of the text cuts off.
    if (sequence == c_sequences.end() || text.size() < sequence->length) return {};

    // Keeps the payload bits of the first byte. For C3 A9, 0xC3 & 0x1F is 3, and 3 << 6 | 0x29
    // then gives 0xE9, which is "é".
    char32_t code = first & static_cast<unsigned char>(~sequence->mask);
    for (const char next : text.substr(1, sequence->length - 1)) {
        if ((next & 0xC0) != 0x80) return {};
        code = code << 6 | (next & 0x3F);
    }
    if (code < sequence->smallestCode || code > 0x10FFFF || IsHighSurrogate(code) || IsLowSurrogate(code)) return {};
    return {code, sequence->length};
}

Character ReadUtf16(std::u16string_view text)
{
    const char32_t first = text.front();
    // Each half carries 10 bits: D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
    if (IsHighSurrogate(first) && text.size() > 1 && IsLowSurrogate(text[1]))
        return {0x10000 + ((first - 0xD800) << 10) + (text[1] - 0xDC00u), 2};
    if (IsHighSurrogate(first) || IsLowSurrogate(first)) return {};
    return {first, 1};
}

char16_t* WriteUtf16(char16_t* end, char32_t code)
{
    if (code < 0x10000) {
        *end++ = static_cast<char16_t>(code);
    } else {
        *end++ = static_cast<char16_t>(0xD800 + ((code - 0x10000) >> 10));
        *end++ = static_cast<char16_t>(0xDC00 + ((code - 0x10000) & 0x3FF));
    }
    return end;
}

char* WriteUtf8(char* end, char32_t code)
{
    if (code < 0x80) {
        *end++ = static_cast<char>(code);
        return end;
    }
    const Utf8Sequence& sequence = c_sequences[code < 0x800 ? 0 : code < 0x10000 ? 1 : 2];
    *end++ = static_cast<char>(sequence.mark | code >> 6 * (sequence.length - 1));
    // Writes the remaining bits six at a time, highest group first. `left` runs from length - 2
    // down to 0.
    for (std::size_t left = sequence.length - 1; left-- > 0;)
        *end++ = static_cast<char>(0x80 | (code >> 6 * left & 0x3F));
    return end;
}

// Converts between UTF-8 and UTF-16. Write() does not check the buffer, so `maxLength` must be large enough.
template <auto Read, auto Write, typename Result, typename Source>
Result Convert(Source text, std::size_t maxLength)
{
    Result result(maxLength, 0);
    auto* end = result.data();
    while (!text.empty()) {
        const Character character = Read(text);
        end = Write(end, character.code);
        text.remove_prefix(character.length);
    }
    result.resize(static_cast<std::size_t>(end - result.data()));
    return result;
}

char16_t ToLowerAscii(char16_t unit) { return unit >= u'A' && unit <= u'Z' ? static_cast<char16_t>(unit + 32) : unit; }

char16_t ToLowerUnit(char16_t unit)
{
    if (unit < 0x80) return ToLowerAscii(unit);
    // A fixed locale, so that the result does not depend on the user's settings.
    static const locale_t locale = [] {
        const locale_t utf8 = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return utf8 ? utf8 : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return static_cast<char16_t>(towlower_l(unit, locale));
}
} // namespace

// The size of the input is enough, because a sequence of up to 3 bytes gives one unit and a
// sequence of 4 bytes gives two.
Text FromUtf8(std::string_view text) { return Convert<ReadUtf8, WriteUtf16, Text>(text, text.size()); }

std::string ToUtf8(std::u16string_view text)
{
    // One unit needs at most 3 bytes, and a surrogate pair needs 4 for its two units.
    return Convert<ReadUtf16, WriteUtf8, std::string>(text, 3 * text.size());
}

Text ToLower(std::u16string_view text)
{
    Text result(text);
    std::ranges::transform(result, result.begin(), ToLowerUnit);
    return result;
}

bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right)
{
    return std::ranges::equal(left, right, {}, ToLowerUnit, ToLowerUnit);
}

int CompareIgnoringAsciiCase(std::u16string_view left, std::u16string_view right)
{
    // Finds the first units that differ after lowercasing. This decides the sort order too: "_"
    // (0x5F) comes before "A", which counts as "a" (0x61).
    const auto [l, r] = std::ranges::mismatch(left, right, {}, ToLowerAscii, ToLowerAscii);
    if (l != left.end() && r != right.end()) return ToLowerAscii(*l) < ToLowerAscii(*r) ? -1 : 1;
    // One string is a prefix of the other, or both are equal. "ab" against "abc" gives 0 - 1 = -1.
    return (l != left.end()) - (r != right.end());
}

std::u16string_view TruncateAtNul(std::u16string_view text) { return text.substr(0, text.find(u'\0')); }
