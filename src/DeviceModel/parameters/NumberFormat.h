// Formats numbers for the user. `format` is a printf-like format such as "0x%04X". It must not contain a unit, because
// the "d" in "rad" would be taken for %d. If the format is empty, integers are shown with all digits. Real numbers are
// shown with two decimal places, or with an exponent if their absolute value is greater than 10^9.
//
// FormatInteger and FormatReal also change the caller's format string to lowercase.
#pragma once

#include "platform/Text.h"

#include <cstdint>

Text FormatInteger(Text& inOutFormat, double value, bool isSigned);
Text FormatIntegerDefault(double value, bool isSigned);
Text FormatReal(Text& inOutFormat, double value);
Text FormatRealDefault(double value);

// Rounds toward zero. If the value does not fit into 64 bits, returns the nearest limit. Returns 0 for NaN.
std::int64_t TruncateToInteger(double value);
