// Parses dates and times. Each digit in `pattern` stands for a number with at most that many digits. All other
// characters must match exactly. For example, "4-2-2" matches "2024-02-29" and "2024-2-9".
//
// Ignores whitespace before a number, and any text after the match.
#pragma once

#include "platform/Text.h"

#include <vector>

// Returns one number for each digit in `pattern`, or an empty vector if `text` does not match.
std::vector<int> ParseNumbers(std::u16string_view text, std::u16string_view pattern);
