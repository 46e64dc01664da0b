// Numbers as users see them, by a printf-like display format such as "0x%04X". The format is turned to lower case in
// place: "0x12ab". Letters around the placeholder count, too, so a format holds no unit. Without a format integers show
// all digits, reals two decimals or, beyond 10^9, an exponent.
#pragma once

#include "platform/Text.h"

#include <cstdint>

Text FormatInteger(Text& format, double value, bool isSigned);
Text FormatIntegerDefault(double value, bool isSigned);
Text FormatReal(Text& format, double value);
Text FormatRealDefault(double value);

// Toward zero. Beyond 64 bits the nearest limit; 0 for what is no number.
std::int64_t TruncateToInteger(double value);
