// Formats numbers for the user. `format` is a printf-like format such as "0x%04X". If it is empty, integers are shown
// with all digits. Real numbers are shown with two decimal places, or with an exponent if their absolute value is
// greater than 10^9.
//
// FormatInteger and FormatReal convert `format` to lowercase. They also look for letters such as "d" or "f" in the
// whole format to choose between an integer and a real number. Therefore a format must not contain a unit.
#pragma once

#include "platform/Text.h"

#include <cstdint>

Text FormatInteger(Text& format, double value, bool isSigned);
Text FormatIntegerDefault(double value, bool isSigned);
Text FormatReal(Text& format, double value);
Text FormatRealDefault(double value);

// Rounds toward zero. If the value does not fit into 64 bits, returns the nearest limit. Returns 0 for NaN.
std::int64_t TruncateToInteger(double value);
