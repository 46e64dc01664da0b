/*
 * Formats a number with a printf format, or with a default if the format is empty. The conversion
 * letter decides whether the value is passed as a double or as a 64-bit integer, because the
 * argument must match the format.
 */
#include "DeviceModel/parameters/NumberFormat.h"

#include "platform/Format.h"

#include <cmath>
#include <limits>

namespace {
bool HasOneOf(std::u16string_view format, std::u16string_view letters)
{
    return format.find_first_of(letters, 1) != format.npos; // Skips the "%" in formats such as "%d".
}

Text FormatByLetter(std::u16string_view format, double value)
{
    // An "f" takes precedence over "d", "u" and "x", and these over "e". For example, "%.1f"
    // receives 2.75 unchanged, but "%x" receives 255 for 255.9.
    const bool isReal = HasOneOf(format, u"f") || (!HasOneOf(format, u"dux") && HasOneOf(format, u"e"));
    return isReal ? Format(format, value) : Format(format, TruncateToInteger(value));
}
} // namespace

Text FormatInteger(Text& inOutFormat, double value, bool isSigned)
{
    if (inOutFormat.empty()) return FormatIntegerDefault(value, isSigned);
    inOutFormat = ToLower(inOutFormat);
    return FormatByLetter(inOutFormat, value);
}

Text FormatIntegerDefault(double value, bool isSigned)
{
    return Format(isSigned ? u"%d" : u"%u", TruncateToInteger(value));
}

Text FormatReal(Text& inOutFormat, double value)
{
    if (inOutFormat.empty()) return FormatRealDefault(value);
    inOutFormat = ToLower(inOutFormat);
    // A "g" format selects the default format, so its own width and precision have no effect.
    return HasOneOf(inOutFormat, u"g") ? FormatRealDefault(value) : FormatByLetter(inOutFormat, value);
}

Text FormatRealDefault(double value)
{
    if (std::abs(value) > 1e9) return Format(u"%G", value);
    const Text text = Format(u"%.2f", value);
    // Small negative values such as -0.001 round to "-0.00", so the sign is dropped.
    return text == u"-0.00" ? u"0.00" : text;
}

std::int64_t TruncateToInteger(double value)
{
    if (std::isnan(value)) return 0;
    // The cast below is undefined for values out of range. 2^63 itself is one too large for the
    // type, but -2^63 still fits, hence ">=" here and "<" in the next check.
    if (value >= 0x1p63) return std::numeric_limits<std::int64_t>::max();
    if (value < -0x1p63) return std::numeric_limits<std::int64_t>::min();
    return static_cast<std::int64_t>(value);
}
