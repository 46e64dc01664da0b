#include "DeviceModel/parameters/NumberFormat.h"

#include "platform/Format.h"

#include <cmath>
#include <limits>

namespace {
bool HasOneOf(std::u16string_view format, std::u16string_view letters)
{
    // Skip the first character, which is usually "%".
    return format.find_first_of(letters, 1) != format.npos;
}

// Formats the value as a real number if the format contains "f", or if it contains "e" but none of "d", "u" and "x".
// Otherwise formats the value as an integer.
Text FormatByLetter(std::u16string_view format, double value)
{
    const bool isReal = HasOneOf(format, u"f") || (!HasOneOf(format, u"dux") && HasOneOf(format, u"e"));
    return isReal ? Format(format, value) : Format(format, TruncateToInteger(value));
}
} // namespace

Text FormatInteger(Text& format, double value, bool isSigned)
{
    if (format.empty()) return FormatIntegerDefault(value, isSigned);
    format = ToLower(format);
    return FormatByLetter(format, value);
}

Text FormatIntegerDefault(double value, bool isSigned)
{
    return Format(isSigned ? u"%d" : u"%u", TruncateToInteger(value));
}

Text FormatReal(Text& format, double value)
{
    if (format.empty()) return FormatRealDefault(value);
    format = ToLower(format);
    return HasOneOf(format, u"g") ? FormatRealDefault(value) : FormatByLetter(format, value);
}

Text FormatRealDefault(double value)
{
    if (std::abs(value) > 1e9) return Format(u"%G", value);
    const Text text = Format(u"%.2f", value);
    return text == u"-0.00" ? u"0.00" : text;
}

std::int64_t TruncateToInteger(double value)
{
    if (std::isnan(value)) return 0;
    if (value >= 0x1p63) return std::numeric_limits<std::int64_t>::max();
    if (value < -0x1p63) return std::numeric_limits<std::int64_t>::min();
    return static_cast<std::int64_t>(value);
}
