// Parses dates and times. Ignores whitespace before a number, and anything that follows the date or time.
#pragma once

#include "platform/Text.h"

#include <vector>

// Returns one number for each digit in `pattern`, or an empty vector if `text` does not match:
//
//     ParseNumbers(u"2024-2-9", u"4-2-2")    // {2024, 2, 9}: numbers with up to 4, 2 and 2 digits.
std::vector<int> ParseNumbers(std::u16string_view text, std::u16string_view pattern);
