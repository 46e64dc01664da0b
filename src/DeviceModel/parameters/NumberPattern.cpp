/*
 * Reads numbers from text by following a pattern. A digit in the pattern stands for a number with
 * at most that many digits, and other characters must match exactly. With the pattern "2.2.4",
 * "5.11.2024" gives 5, 11 and 2024. A mismatch gives an empty result, and text after the last
 * match is ignored.
 */
#include "DeviceModel/parameters/NumberPattern.h"

#include <algorithm>

namespace {
constexpr std::u16string_view c_digits = u"0123456789";
constexpr std::u16string_view c_whiteSpace = u" \t\r\n\v\f";
} // namespace

std::vector<int> ParseNumbers(std::u16string_view text, std::u16string_view pattern)
{
    std::vector<int> numbers;
    for (const char16_t part : pattern) {
        // The position in c_digits equals the digit's value, so "4" gives 4.
        const std::size_t maxDigitCount = c_digits.find(part);
        if (maxDigitCount == c_digits.npos) {
            if (!text.starts_with(part)) return {};
            text.remove_prefix(1);
            continue;
        }
        // If only white space is left, the search returns npos, and min() limits the removal to
        // the whole text.
        text.remove_prefix(std::min(text.find_first_not_of(c_whiteSpace), text.size()));
        const std::u16string_view digits = text.substr(0, std::min(text.find_first_not_of(c_digits), maxDigitCount));
        if (digits.empty()) return {};
        // At most nine digits are read, so the number can't exceed 999999999 and fits into 32
        // bits.
        int number = 0;
        for (const char16_t digit : digits)
            number = 10 * number + (digit - u'0');
        numbers.push_back(number);
        text.remove_prefix(digits.size());
    }
    return numbers;
}
