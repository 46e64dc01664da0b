/*
 * Decides whether a text is a valid value of a schema data type. FindFormatTest() looks up a type
 * name in a constant table of stateless functions, and Accepts() applies either the stored
 * function or the list of values. The text is tested exactly as given, so surrounding blanks make
 * a number or date invalid.
 */
#include "platform/XmlDataType.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

namespace {
constexpr std::string_view Digits = "0123456789";
constexpr std::string_view HexDigits = "0123456789abcdefABCDEF";

// Also true for an empty text, so callers that need at least one character must check that
// themselves.
bool ConsistsOf(std::string_view text, std::string_view characters)
{
    return text.find_first_not_of(characters) == text.npos;
}

// The whole text must be one number in the range of T. For std::int8_t, "127" passes, "128" fails
// with a range error, and "1e2" fails because parsing stops at the "e".
template <typename T>
bool IsNumber(std::string_view text)
{
    if (!ConsistsOf(text, "0123456789+-.eE")) return false; // from_chars would also accept "nan" and "inf".
    // from_chars accepts no leading plus sign, so remove one. In "+-5" it stays, so that the text
    // is rejected instead of being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

// Returns true if the text has a two-digit number from `low` to `high` at `position`.
bool IsTwoDigitNumber(std::string_view text, std::size_t position, std::string_view low, std::string_view high)
{
    // substr() throws if `position` is beyond the end, so callers check the length of the text
    // first.
    const std::string_view part = text.substr(position, 2);
    // Digit strings of equal length sort like their numbers, so no conversion is needed.
    return part.size() == 2 && ConsistsOf(part, Digits) && part >= low && part <= high;
}

// Accepts dates such as "2001-12-31".
bool IsDate(std::string_view text)
{
    return text.size() == 10 && ConsistsOf(text.substr(0, 4), Digits) && text[4] == '-' && text[7] == '-' &&
           IsTwoDigitNumber(text, 5, "01", "12") && IsTwoDigitNumber(text, 8, "01", "31");
}

// Accepts times such as "23:59:59" and "23:59:59.5".
bool IsTime(std::string_view text)
{
    if (text.size() < 8 || text[2] != ':' || text[5] != ':') return false;
    const std::string_view fraction = text.substr(8);
    return IsTwoDigitNumber(text, 0, "00", "23") && IsTwoDigitNumber(text, 3, "00", "59") &&
           IsTwoDigitNumber(text, 6, "00", "59") &&
           (fraction.empty() || (fraction.size() > 1 && fraction[0] == '.' && ConsistsOf(fraction.substr(1), Digits)));
}

// Accepts 32 hexadecimal digits. Hyphens are optional in the schema language (XDR) and are ignored.
bool IsUuid(std::string_view text)
{
    const auto hyphens = static_cast<std::size_t>(std::count(text.begin(), text.end(), '-'));
    return text.size() - hyphens == 32 && text.find_first_not_of("-0123456789abcdefABCDEF") == text.npos;
}

struct NamedTest
{
    std::string_view type;
    XmlDataType::FormatTest test;
};

constexpr NamedTest Tests[] = {
    {"boolean", [](std::string_view text) { return text == "0" || text == "1"; }},
    {"i1", IsNumber<std::int8_t>},
    {"i2", IsNumber<std::int16_t>},
    {"i4", IsNumber<std::int32_t>},
    {"i8", IsNumber<std::int64_t>},
    {"int", IsNumber<std::int64_t>},
    {"ui1", IsNumber<std::uint8_t>},
    {"ui2", IsNumber<std::uint16_t>},
    {"ui4", IsNumber<std::uint32_t>},
    {"ui8", IsNumber<std::uint64_t>},
    {"r4", IsNumber<float>},
    {"r8", IsNumber<double>},
    {"float", IsNumber<double>},
    {"date", IsDate},
    {"time", IsTime},
    {"uuid", IsUuid},
    {"bin.hex", [](std::string_view text) { return text.size() % 2 == 0 && ConsistsOf(text, HexDigits); }},
};
} // namespace

XmlDataType::FormatTest XmlDataType::FindFormatTest(std::string_view typeName)
{
    const auto* found = std::ranges::find(Tests, typeName, &NamedTest::type);
    return found == std::end(Tests) ? nullptr : found->test;
}

bool XmlDataType::Accepts(std::string_view text) const
{
    // A list of values takes precedence: `formatTest` is not called then, and the comparison is
    // exact.
    if (!values.empty()) return std::ranges::find(values, text) != values.end();
    return !formatTest || formatTest(text);
}
