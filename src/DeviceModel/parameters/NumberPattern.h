// Reads dates and times as users type them. In the pattern a digit stands for a number of that many digits at most, and
// everything else for itself: "4-2-2" reads "2024-02-29" and "2024-2-9". White space may lead each number, and what
// follows the last one does not matter.
#pragma once

#include "platform/Text.h"

#include <vector>

// Empty if the text is another one.
std::vector<int> ReadNumbers(std::u16string_view text, std::u16string_view pattern);
