// Converts numbers to the text that the user sees.
#pragma once

#include "platform/Text.h"

#include <cstdint>

// `inOutFormat` is a printf format, and is converted to lowercase. The format must not contain a unit: in "%d ft", the
// "f" would be taken for %f.
Text FormatInteger(Text& inOutFormat, double value, bool isSigned);
Text FormatIntegerDefault(double value, bool isSigned);
Text FormatReal(Text& inOutFormat, double value);
Text FormatRealDefault(double value);

std::int64_t TruncateToInteger(double value);
