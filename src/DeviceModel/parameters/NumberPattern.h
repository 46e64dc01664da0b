// Parses dates and times. Ignores spaces before each number, and any text after the last number.
#pragma once

#include "platform/Text.h"

#include <vector>

// Returns the numbers in `text`, or {} if `text` does not match `pattern`. For example, the pattern "4-2-2" matches
// three numbers with up to 4, 2 and 2 digits, separated by "-":
//
//     ParseNumbers(u"2024-2-9", u"4-2-2")    // Returns {2024, 2, 9}.
std::vector<int> ParseNumbers(std::u16string_view text, std::u16string_view pattern);
