/*
 * Parses integers in stages: ReadSpaceAndSign() skips white space and one sign, ReadDigits()
 * collects the magnitude in 64 bits, and the ReadNumber() overload for the type applies the sign
 * and checks the range. Doubles share the first stage and then use std::from_chars. ReadNumber()
 * reports problems through `length` and `inRange`, which the public parsers turn into exceptions.
 * ParseUnsignedOrZero() builds on the same stages but returns a substitute value instead.
 */
#include "platform/Numbers.h"

#include <array>
#include <charconv>
#include <limits>
#include <stdexcept>
#include <string>

namespace {
constexpr bool IsSpace(char16_t c) { return c == u' ' || (c >= u'\t' && c <= u'\r'); }

struct SpaceAndSign
{
    std::size_t length = 0;
    bool negative = false;
};

SpaceAndSign ReadSpaceAndSign(std::u16string_view text)
{
    SpaceAndSign leading;
    while (leading.length < text.size() && IsSpace(text[leading.length]))
        ++leading.length;
    // The text may be empty or all white space, so check before reading the sign.
    if (leading.length == text.size()) return leading;
    const char16_t sign = text[leading.length];
    leading.negative = sign == u'-';
    if (sign == u'-' || sign == u'+') ++leading.length;
    return leading;
}

// Returns a value above every base for other characters, so that the test against the base also
// ends the number.
int GetDigitValue(char16_t c)
{
    if (c >= u'0' && c <= u'9') return c - u'0';
    if (c >= u'a' && c <= u'z') return c - u'a' + 10;
    if (c >= u'A' && c <= u'Z') return c - u'A' + 10;
    return std::numeric_limits<int>::max();
}

struct Digits
{
    std::uint64_t value = 0;
    std::size_t length = 0; // 0 if there are no digits.
    bool isTooLarge = false;
};

Digits ReadDigits(std::u16string_view text, int base)
{
    // The prefix counts only if a hexadecimal digit follows. "0xg" is therefore read as the number
    // 0 with length 1, and the "x" is left over.
    const bool hexadecimal =
        text.size() > 2 && text[0] == u'0' && (text[1] | 0x20) == u'x' && GetDigitValue(text[2]) < 16;
    const std::size_t prefix = hexadecimal && (base == 0 || base == 16) ? 2 : 0;
    // With base 0, the text decides: "0x1F" is hexadecimal, "017" is octal and "17" is decimal.
    if (base == 0) base = hexadecimal ? 16 : text.starts_with(u'0') ? 8 : 10;

    // Starting at the prefix length keeps the rule that 0 means no digits, because a prefix is
    // accepted only with a digit after it.
    Digits digits{0, prefix, false};
    for (; digits.length < text.size() && GetDigitValue(text[digits.length]) < base; ++digits.length) {
        const auto digit = static_cast<std::uint64_t>(GetDigitValue(text[digits.length]));
        const auto radix = static_cast<std::uint64_t>(base);
        // Tests before multiplying, because the product could wrap around unnoticed. After
        // 1844674407370955161, the digit 5 still fits, but for 6 the limit drops to
        // 1844674407370955160. The loop goes on after an overflow, so that `length` covers all
        // digits.
        if (digits.value > (std::numeric_limits<std::uint64_t>::max() - digit) / radix) digits.isTooLarge = true;
        digits.value = digits.value * radix + digit;
    }
    return digits;
}

// Use `value` only if `length` is not 0 and `inRange` is true.
template <typename T>
struct ParsedNumber
{
    T value = 0;
    std::size_t length = 0; // 0 if the text does not begin with a number.
    bool inRange = true;
};

template <std::signed_integral T>
ParsedNumber<T> ReadNumber(std::u16string_view text, int base)
{
    const SpaceAndSign leading = ReadSpaceAndSign(text);
    const Digits digits = ReadDigits(text.substr(leading.length), base);
    if (digits.length == 0) return {};

    // The limit is higher by one for negative numbers: std::int8_t can hold -128, but not 128.
    const auto limit = static_cast<std::uint64_t>(std::numeric_limits<T>::max()) + leading.negative;
    // Negates in unsigned arithmetic, which cannot overflow. For std::int8_t, "-128" gives 2^64 -
    // 128, which the cast turns into -128.
    const std::uint64_t value = leading.negative ? 0 - digits.value : digits.value;
    return {static_cast<T>(value), leading.length + digits.length, !digits.isTooLarge && digits.value <= limit};
}

// Rejects a minus sign at the start of the text, but not after white space: " -1" wraps around to the largest 32-bit or
// 64-bit number, as in strtoul().
template <std::unsigned_integral T>
ParsedNumber<T> ReadNumber(std::u16string_view text, int base)
{
    // front() needs a non-empty text, which ReadNumberOrThrow() ensures.
    if (text.front() == u'-') return {};
    const SpaceAndSign leading = ReadSpaceAndSign(text);
    const Digits digits = ReadDigits(text.substr(leading.length), base);
    if (digits.length == 0) return {};

    using Wide = std::conditional_t<sizeof(T) == 8, std::uint64_t, std::uint32_t>;
    // Smaller types also wrap around in 32 bits and are checked afterwards: " -1" read as
    // std::uint8_t becomes 4294967295, which is above 255 and so out of range.
    const auto value = static_cast<Wide>(leading.negative ? 0 - digits.value : digits.value);
    const bool fitsWide = !digits.isTooLarge && digits.value <= std::numeric_limits<Wide>::max();
    return {static_cast<T>(value), leading.length + digits.length, fitsWide && value <= std::numeric_limits<T>::max()};
}

template <std::same_as<double> T>
ParsedNumber<T> ReadNumber(std::u16string_view text, int)
{
    const SpaceAndSign leading = ReadSpaceAndSign(text);
    std::string characters;
    for (const char16_t c : text.substr(leading.length)) {
        // Leaving out other letters rejects "inf" and "nan", which from_chars would accept. All
        // characters kept are ASCII, so the cast loses nothing.
        if (std::u16string_view(u"0123456789.eE+-").find(c) == std::u16string_view::npos) break;
        characters += static_cast<char>(c);
    }
    ParsedNumber<T> reading;
    const char* const begin = characters.data();
    // May stop before the end of `characters`: from "1.5e+" it reads "1.5", and `length` becomes
    // 3.
    const auto [end, error] = std::from_chars(begin, begin + characters.size(), reading.value);
    // The sign has already been read, but from_chars would accept another minus, as in "--1".
    if (error == std::errc::invalid_argument || characters.starts_with('-')) return {};
    if (leading.negative) reading.value = -reading.value;
    reading.length = leading.length + static_cast<std::size_t>(end - begin);
    // The error left here is a number that a double cannot hold, such as "1e999". `length` is set
    // even then, so callers report the range and not the format.
    reading.inRange = error == std::errc();
    return reading;
}

template <typename T>
ParsedNumber<T> ReadNumberOrThrow(std::u16string_view text, int base)
{
    if (text.empty()) throw std::invalid_argument("Input is empty");
    const ParsedNumber<T> reading = ReadNumber<T>(text, base);
    if (reading.length == 0) throw std::runtime_error("Input format is not valid");
    return reading;
}

template <typename T>
T RequireInRange(const ParsedNumber<T>& reading)
{
    if (!reading.inRange) throw std::runtime_error("Value is out of range");
    return reading.value;
}
} // namespace

template <Number T>
T ParseNumber(std::u16string_view text, int base)
{
    const ParsedNumber<T> reading = ReadNumberOrThrow<T>(text, base);
    // Comes before the range check, so "300x" read as std::uint8_t is a format error.
    if (reading.length != text.size()) throw std::runtime_error("Input format is not valid");
    return RequireInRange(reading);
}

template <Number T>
NumberPrefix<T> ParseNumberPrefix(std::u16string_view text, int base)
{
    const ParsedNumber<T> reading = ReadNumberOrThrow<T>(text, base);
    return {RequireInRange(reading), reading.length};
}

// Without digits, the value stays 0, even for an empty text. "-1" becomes 4294967295, and a
// magnitude above that gives 4294967295 with either sign.
std::uint32_t ParseUnsignedOrZero(std::u16string_view text)
{
    constexpr std::uint32_t largest = std::numeric_limits<std::uint32_t>::max();
    const SpaceAndSign leading = ReadSpaceAndSign(text);
    const Digits digits = ReadDigits(text.substr(leading.length), 10);
    if (digits.isTooLarge || digits.value > largest) return largest;
    return static_cast<std::uint32_t>(leading.negative ? 0 - digits.value : digits.value);
}

template <Integer T>
Text NumberToText(T number)
{
    // The longest results, such as "-9223372036854775808", have 20 characters, so to_chars cannot
    // run out of space.
    std::array<char, 24> digits;
    const char* const end = std::to_chars(digits.begin(), digits.end(), number).ptr;
    return Text(digits.cbegin(), end);
}

// The header only declares the templates, so each supported type must be instantiated here, or its
// callers fail to link.
#define DTM_NUMBER(T)                                                                                                  \
    template T ParseNumber<T>(std::u16string_view, int);                                                               \
    template NumberPrefix<T> ParseNumberPrefix<T>(std::u16string_view, int);
#define DTM_INTEGER(T)                                                                                                 \
    DTM_NUMBER(T)                                                                                                      \
    template Text NumberToText<T>(T);

DTM_INTEGER(std::int8_t)
DTM_INTEGER(std::int16_t)
DTM_INTEGER(std::int32_t)
DTM_INTEGER(std::int64_t)
DTM_INTEGER(std::uint8_t)
DTM_INTEGER(std::uint16_t)
DTM_INTEGER(std::uint32_t)
DTM_INTEGER(std::uint64_t)
DTM_NUMBER(double)
