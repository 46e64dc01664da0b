#include "DeviceModel/parameters/NumberFormat.h"

#include "platform/Format.h"

#include <cmath>
#include <limits>

namespace {
// Which letter decides how a value is shown counts from the second character on.
bool HasLetter(std::u16string_view format, char16_t letter) { return format.find(letter, 1) != format.npos; }
} // namespace

Text FormatInteger(Text& format, double value, bool isSigned)
{
    if (format.empty()) return FormatIntegerDefault(value, isSigned);
    format = ToLower(format);
    return HasLetter(format, u'f') ? Format(format, value) : Format(format, TruncateToInteger(value));
}

Text FormatIntegerDefault(double value, bool isSigned)
{
    return Format(isSigned ? u"%d" : u"%u", TruncateToInteger(value));
}

Text FormatReal(Text& format, double value)
{
    if (format.empty()) return FormatRealDefault(value);
    format = ToLower(format);
    if (HasLetter(format, u'g')) return FormatRealDefault(value);
    if (HasLetter(format, u'f')) return Format(format, value);
    const bool isInteger = HasLetter(format, u'd') || HasLetter(format, u'u') || HasLetter(format, u'x');
    return isInteger ? Format(format, TruncateToInteger(value)) : Format(format, value);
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
