#include "platform/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <string>
#include <utility>

namespace {
struct Placeholder
{
    bool isLeftAligned = false;
    bool isPaddedWithZeros = false;
    bool hasHexPrefix = false; // Write "0x" in front of hexadecimal numbers.
    char16_t positiveSign = 0; // Written in front of non-negative numbers: u'+', u' ', or 0 for nothing.
    std::size_t width = 0;
    std::optional<std::size_t> precision;
    char16_t conversion = 0;
};

bool IsRealConversion(const Placeholder& placeholder)
{
    return std::u16string_view(u"feEgG").find(placeholder.conversion) != std::u16string_view::npos;
}

class PatternScanner
{
public:
    explicit PatternScanner(std::u16string_view text) : m_text(text) {}

    bool SkipIfNext(std::u16string_view part)
    {
        if (!m_text.substr(m_position).starts_with(part)) return false;
        m_position += part.size();
        return true;
    }
    char16_t ReadOneOf(std::u16string_view characters)
    {
        if (m_position == m_text.size() || characters.find(m_text[m_position]) == characters.npos) return 0;
        return m_text[m_position++];
    }
    std::size_t ReadNumber() // Reads at most three digits, so the number cannot overflow.
    {
        std::size_t number = 0;
        for (int digits = 0; digits < 3; ++digits) {
            const char16_t digit = ReadOneOf(u"0123456789");
            if (!digit) break;
            number = number * 10 + (digit - u'0');
        }
        return number;
    }
    std::u16string_view ReadPlainText() // Stops before the next percent sign.
    {
        const std::size_t start = std::exchange(m_position, std::min(m_text.find(u'%', m_position), m_text.size()));
        return GetTextSince(start);
    }
    std::size_t Position() const { return m_position; }
    std::u16string_view GetTextSince(std::size_t start) const { return m_text.substr(start, m_position - start); }
    bool IsAtEnd() const { return m_position == m_text.size(); }

private:
    std::u16string_view m_text;
    std::size_t m_position = 0;
};

std::optional<Placeholder> ReadPlaceholder(PatternScanner& scanner)
{
    Placeholder placeholder;
    while (const char16_t flag = scanner.ReadOneOf(u"-+0 #")) {
        if (flag == u'-')
            placeholder.isLeftAligned = true;
        else if (flag == u'0')
            placeholder.isPaddedWithZeros = true;
        else if (flag == u'#')
            placeholder.hasHexPrefix = true;
        else // A plus sign takes precedence over a space.
            placeholder.positiveSign = std::max(placeholder.positiveSign, flag);
    }
    placeholder.width = scanner.ReadNumber();
    if (scanner.SkipIfNext(u".")) placeholder.precision = scanner.ReadNumber();
    const bool hasSizePrefix = scanner.SkipIfNext(u"I64") || scanner.SkipIfNext(u"l");
    placeholder.conversion = scanner.ReadOneOf(hasSizePrefix ? u"diuxXfeEgG" : u"diuxXfeEgGs");
    if (!placeholder.conversion) return std::nullopt;
    if (placeholder.conversion == u'i') placeholder.conversion = u'd';
    return placeholder;
}

void MakeUpper(std::string& text)
{
    for (char& c : text)
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 32);
}

Text GetSign(const Placeholder& placeholder, bool negative)
{
    if (negative) return u"-";
    const bool hasSign = placeholder.conversion == u'd' || IsRealConversion(placeholder);
    return hasSign && placeholder.positiveSign ? Text(1, placeholder.positiveSign) : Text();
}

// Returns `front` (a sign or "0x") followed by `digits`. If `zeros` is true, inserts zeros between them until the
// result is as wide as the placeholder requires (8 characters for "%08d"), unless the placeholder is left-aligned.
Text JoinWithPadding(const Placeholder& placeholder, Text front, std::string digits, bool zeros)
{
    const std::size_t padding = placeholder.width - std::min(placeholder.width, digits.size() + front.size());
    if (zeros && !placeholder.isLeftAligned) digits.insert(0, padding, '0');
    return front.append(digits.begin(), digits.end());
}

Text FormatInteger(const Placeholder& placeholder, bool negative, std::uint64_t magnitude)
{
    std::string digits(24, '\0');
    const bool isHexadecimal = placeholder.conversion == u'x' || placeholder.conversion == u'X';
    const int base = isHexadecimal ? 16 : 10;
    const char* const end = std::to_chars(digits.data(), digits.data() + digits.size(), magnitude, base).ptr;
    digits.resize(static_cast<std::size_t>(end - digits.data()));
    if (placeholder.conversion == u'X') MakeUpper(digits);
    if (const std::size_t minLength = placeholder.precision.value_or(0); digits.size() < minLength)
        digits.insert(0, minLength - digits.size(), '0');
    const bool hasPrefix = placeholder.hasHexPrefix && isHexadecimal && magnitude != 0;
    const Text front = hasPrefix ? Text{u'0', placeholder.conversion} : GetSign(placeholder, negative);
    return JoinWithPadding(placeholder, front, std::move(digits),
                           placeholder.isPaddedWithZeros && !placeholder.precision);
}

Text FormatReal(const Placeholder& placeholder, double number)
{
    const int precision = static_cast<int>(placeholder.precision.value_or(6));
    const auto notation = placeholder.conversion == u'f' ? std::chars_format::fixed
                          : placeholder.conversion == u'e' || placeholder.conversion == u'E'
                              ? std::chars_format::scientific
                              : std::chars_format::general;
    std::string digits(std::numeric_limits<double>::max_exponent10 + 8 + static_cast<std::size_t>(precision), '\0');
    const char* const end =
        std::to_chars(digits.data(), digits.data() + digits.size(), std::abs(number), notation, precision).ptr;
    digits.resize(static_cast<std::size_t>(end - digits.data()));
    if (placeholder.conversion == u'G' || placeholder.conversion == u'E') MakeUpper(digits);
    return JoinWithPadding(placeholder, GetSign(placeholder, std::signbit(number)), std::move(digits),
                           placeholder.isPaddedWithZeros && std::isfinite(number));
}

Text FormatInteger(const Placeholder& placeholder, std::int64_t number)
{
    const auto bits = static_cast<std::uint64_t>(number);
    if (number >= 0) return FormatInteger(placeholder, false, bits);
    if (placeholder.conversion == u'd') return FormatInteger(placeholder, true, 0 - bits);
    // Use 32 bits if the number fits, so that %x prints -1 as "ffffffff".
    const bool fitsIn32Bits = number >= std::numeric_limits<std::int32_t>::min();
    return FormatInteger(placeholder, false, fitsIn32Bits ? static_cast<std::uint32_t>(bits) : bits);
}

// Returns the formatted argument, or nullopt if its type does not match the placeholder.
std::optional<Text> FormatArgumentAs(const Placeholder& placeholder, const FormatArgument& argument)
{
    const bool wantsText = placeholder.conversion == u's';
    const bool wantsReal = IsRealConversion(placeholder);
    if (const auto* text = std::get_if<std::u16string_view>(&argument)) {
        if (!wantsText) return std::nullopt;
        return Text(text->substr(0, placeholder.precision.value_or(text->size())));
    }
    if (const auto* real = std::get_if<double>(&argument)) {
        if (!wantsReal) return std::nullopt;
        return FormatReal(placeholder, *real);
    }
    if (wantsText || wantsReal) return std::nullopt;
    if (const auto* number = std::get_if<std::uint64_t>(&argument)) return FormatInteger(placeholder, false, *number);
    return FormatInteger(placeholder, std::get<std::int64_t>(argument));
}

void PadWithSpaces(const Placeholder& placeholder, Text& text)
{
    if (text.size() >= placeholder.width) return;
    text.insert(placeholder.isLeftAligned ? text.size() : 0, placeholder.width - text.size(), u' ');
}

// Formats the placeholder after a percent sign. Returns nullopt if the placeholder is invalid or has no matching
// argument.
std::optional<Text> FormatNext(PatternScanner& scanner, std::span<const FormatArgument>& arguments)
{
    if (scanner.SkipIfNext(u"%")) return u"%";
    const std::optional<Placeholder> placeholder = ReadPlaceholder(scanner);
    if (!placeholder || arguments.empty()) return std::nullopt;
    const FormatArgument& argument = arguments.front();
    arguments = arguments.subspan(1);
    std::optional<Text> text = FormatArgumentAs(*placeholder, argument);
    if (text) PadWithSpaces(*placeholder, *text);
    return text;
}
} // namespace

Text FormatWith(std::u16string_view pattern, std::span<const FormatArgument> arguments)
{
    Text result;
    PatternScanner scanner(pattern);
    while (!scanner.IsAtEnd()) {
        result += scanner.ReadPlainText();
        const std::size_t start = scanner.Position();
        if (!scanner.SkipIfNext(u"%")) break;
        const std::optional<Text> formatted = FormatNext(scanner, arguments);
        result += formatted ? *formatted : scanner.GetTextSince(start);
    }
    return result;
}
