/*
 * Checks the conversion of UTF-16 text to numbers and back at the limits of the integer types.
 * ParseNumber must consume its whole input and throws otherwise, ParseNumberPrefix stops after the
 * number and reports how far it got, and ParseUnsignedOrZero returns a value for the text that the
 * others reject. FailureOf turns a thrown exception into text, so the tests can tell empty input,
 * a wrong format and a value out of range apart.
 */
#include "platform/Numbers.h"

#include "tests/platform/FailureOf.h"

#include <gtest/gtest.h>

#include <limits>
#include <optional>

namespace {
constexpr auto c_emptyInput = "invalid_argument: Input is empty";
constexpr auto c_invalidFormat = "Input format is not valid";
constexpr auto c_outOfRange = "Value is out of range";
} // namespace

TEST(Numbers, ParsesIntegersAndRealNumbers)
{
    // Blanks and tabs before the number are skipped. The digits 2147483648 alone do not fit into
    // an int32_t, so the sign must be taken into account before the range is checked.
    EXPECT_EQ(ParseNumber<std::int32_t>(u" \t-2147483648"), std::numeric_limits<std::int32_t>::min());
    EXPECT_EQ(ParseNumber<std::int8_t>(u"+127"), 127);
    EXPECT_EQ(ParseNumber<std::uint32_t>(u"4294967295"), 4294967295u);
    EXPECT_EQ(ParseNumber<std::int64_t>(u"-9223372036854775808"), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(ParseNumber<std::uint64_t>(u"18446744073709551615"), std::numeric_limits<std::uint64_t>::max());
    EXPECT_EQ(ParseNumber<double>(u" -1.5e-3"), -0.0015);
    EXPECT_EQ(ParseNumber<double>(u"+.5"), 0.5);
}

TEST(Numbers, ParsesHexadecimalAndOctalNumbers)
{
    EXPECT_EQ(ParseNumber<std::uint8_t>(u"fF", 16), 255);
    EXPECT_EQ(ParseNumber<std::int32_t>(u"-0x1F", 16), -31);
    // Base 0 takes the base from the prefix: 0x means 16, and a leading 0 means 8, so 017 is 1 * 8
    // + 7 = 15. A single 0 is still a number.
    EXPECT_EQ(ParseNumber<std::int32_t>(u"0x1F", 0), 31);
    EXPECT_EQ(ParseNumber<std::int32_t>(u"017", 0), 15);
    EXPECT_EQ(ParseNumber<std::int32_t>(u"0", 0), 0);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::int32_t>(u"0x", 16); }), c_invalidFormat);
    // 8 is not an octal digit, so parsing ends after the 0 and leaves a rest.
    EXPECT_EQ(FailureOf([] { ParseNumber<std::int32_t>(u"08", 0); }), c_invalidFormat);
}

TEST(Numbers, ReportsWhyAStringIsNotANumber)
{
    EXPECT_EQ(FailureOf([] { ParseNumber<std::int32_t>(u""); }), c_emptyInput);
    EXPECT_EQ(FailureOf([] { ParseNumber<double>(u""); }), c_emptyInput);
    // Blanks are accepted before a number but not after it. The last text is both too large and
    // followed by a letter; the wrong format takes precedence over the range.
    for (const char16_t* text : {u" ", u"-", u"12a", u"12 ", u"--1", u"+-1", u"99999999999999999999x"})
        EXPECT_EQ(FailureOf([&] { ParseNumber<std::int32_t>(text); }), c_invalidFormat) << ToUtf8(text);
    for (const char16_t* text : {u"nan", u"inf", u"-inf", u"0x10", u"1,5", u"1.5 ", u"+-1", u"e5", u"."})
        EXPECT_EQ(FailureOf([&] { ParseNumber<double>(text); }), c_invalidFormat) << ToUtf8(text);
    // A minus sign makes the format of an unsigned number invalid; it is not a range error.
    EXPECT_EQ(FailureOf([] { ParseNumber<std::uint32_t>(u"-1"); }), c_invalidFormat);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::uint64_t>(u"-1"); }), c_invalidFormat);

    EXPECT_EQ(FailureOf([] { ParseNumber<std::int32_t>(u"2147483648"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::uint32_t>(u"4294967296"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::uint8_t>(u"256"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::int16_t>(u"-32769"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::uint64_t>(u"18446744073709551616"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { ParseNumber<std::int64_t>(u"99999999999999999999999"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { ParseNumber<double>(u"1e999"); }), c_outOfRange);
}

TEST(Numbers, ReportsTheLengthOfANumberInALongerString)
{
    // The length includes the skipped blank: " -12" has 4 characters.
    const auto number = ParseNumberPrefix<std::int32_t>(u" -12.5 mA");
    EXPECT_EQ(number.value, -12);
    EXPECT_EQ(number.length, 4u);
    // An "e" without digits after it is not an exponent, so the number ends before it.
    const auto real = ParseNumberPrefix<double>(u"12.5e mA");
    EXPECT_EQ(real.value, 12.5);
    EXPECT_EQ(real.length, 4u);
    EXPECT_EQ(FailureOf([] { ParseNumberPrefix<std::int32_t>(u"mA"); }), c_invalidFormat);
}

TEST(Numbers, AcceptsAnyStringIfParsedLeniently)
{
    EXPECT_EQ(ParseUnsignedOrZero(u" 17 mA"), 17u);
    EXPECT_EQ(ParseUnsignedOrZero(u""), 0u);
    EXPECT_EQ(ParseUnsignedOrZero(u"mA"), 0u);
    // Negative and too large numbers both give the maximum, not zero.
    EXPECT_EQ(ParseUnsignedOrZero(u"-1"), 4294967295u);
    EXPECT_EQ(ParseUnsignedOrZero(u"4294967296"), 4294967295u);
    EXPECT_EQ(ParseUnsignedOrZero(u"99999999999999999999999"), 4294967295u);
}

TEST(Numbers, ConvertsNumbersToText)
{
    EXPECT_EQ(NumberToText(std::int8_t{-128}), u"-128");
    EXPECT_EQ(NumberToText(std::uint64_t{18446744073709551615u}), u"18446744073709551615");
}
