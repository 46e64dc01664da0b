// Parses dates and times. Ignores spaces before each number, and any text after the last number.
#pragma once

#include "platform/Text.h"

#include <vector>

// Each digit in `pattern` is the maximum length of a number. Returns {} if `text` does not match.
//
//     ParseNumbers(u"2024-2-9", u"4-2-2")    // {2024, 2, 9}: numbers with up to 4, 2 and 2 digits.
std::vector<int> ParseNumbers(std::u16string_view text, std::u16string_view pattern);
