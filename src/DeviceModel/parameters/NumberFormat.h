// Converts numbers to the text that the user sees.
#pragma once

#include "platform/Text.h"

#include <cstdint>

// `inOutFormat` is a printf format, and is converted to lowercase. The format must not contain a unit, as in "%d ft",
// because the "f" of "ft" would be mistaken for the "f" of "%f".
Text FormatInteger(Text& inOutFormat, double value, bool isSigned);
Text FormatIntegerDefault(double value, bool isSigned);
Text FormatReal(Text& inOutFormat, double value);
Text FormatRealDefault(double value);

std::int64_t TruncateToInteger(double value);
