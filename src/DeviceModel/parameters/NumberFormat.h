// Converts numbers to the text that the user sees.
#pragma once

#include "platform/Text.h"

#include <cstdint>

// FormatInteger and FormatReal convert the printf-like format `inOutFormat` to lowercase before they use it. The format
// must not contain a unit: the "d" in "rad" would be taken for %d.
Text FormatInteger(Text& inOutFormat, double value, bool isSigned);
Text FormatIntegerDefault(double value, bool isSigned);
Text FormatReal(Text& inOutFormat, double value);
Text FormatRealDefault(double value); // Two decimal places, or an exponent for absolute values above 10^9.

// Rounds toward zero, or to the nearest limit if the value does not fit into 64 bits. Returns 0 for NaN.
std::int64_t TruncateToInteger(double value);
