/*
 * Checks the printf-like formatter, which knows the types of its arguments, and the conversion of
 * GUIDs to text and back. Placeholders that do not fit their argument must stay in the result as
 * they are, since format texts can come from outside the program.
 */
#include "platform/Format.h"

#include "platform/Guid.h"

#include <gtest/gtest.h>

#include <limits>

TEST(Format, FormatsNumbersLikePrintf)
{
    EXPECT_EQ(Format(u"%d|%4d|%-4d|%04d|%+d|% d|%.3d", 7, 7, 7, -7, 7, 7, 7), u"7|   7|7   |-007|+7| 7|007");
    EXPECT_EQ(Format(u"%u %lu %ld %I64d %I64u", 1u, 2u, -3, std::numeric_limits<std::int64_t>::min(),
                     std::numeric_limits<std::uint64_t>::max()),
              u"1 2 -3 -9223372036854775808 18446744073709551615");
    EXPECT_EQ(Format(u"0x%04X %x", 0x12ABu, 0x12ABu), u"0x12AB 12ab");
    // Negative numbers are shown as their 32-bit pattern: 4294967296 - 2147467259 = 2147500037,
    // which is 80004005 in hexadecimal.
    EXPECT_EQ(Format(u"%08X %u", std::int32_t{-2147467259}, std::int32_t{-1}), u"80004005 4294967295");
    // 171 is AB in hexadecimal. Zero gets no prefix, and the width of 6 includes the prefix: two
    // spaces or two zeros are added to "0xab".
    EXPECT_EQ(Format(u"%#x %#X %#x %#6x|%#06x|%#-6x|", 171, 171, 0, 171, 171, 171),
              u"0xab 0XAB 0   0xab|0x00ab|0xab  |");
    EXPECT_EQ(Format(u"%i %li %lf %.2e %E", 7, -7, 1.5, 1234.5, 0.25), u"7 -7 1.500000 1.23e+03 2.500000E-01");
    EXPECT_EQ(Format(u"%+u %X", 7u, INT64_MIN), u"7 8000000000000000");
    EXPECT_EQ(Format(u"%.18g", 0.1), u"0.100000000000000006");
    EXPECT_EQ(Format(u"%f %.2f %07.2f %g %G %.3g", 1.5, -1.005, -1.5, 1e20, 1.5e9, 1234.0),
              u"1.500000 -1.00 -001.50 1e+20 1.5E+09 1.23e+03");
    // 2.25 has an exact binary form and lies halfway between 2.2 and 2.3, so it is rounded to the
    // even digit.
    EXPECT_EQ(Format(u"%5.1f|%-7.1f|", 2.25, 2.25), u"  2.2|2.2    |");
    // 301 digits before the point, the point and 2 decimals make 304 characters, so the result
    // must not be cut off at a small fixed buffer size.
    EXPECT_EQ(Format(u"%.2f", 1e300).size(), 304u);
    EXPECT_EQ(Format(u"%05f", std::numeric_limits<double>::infinity()), u"  inf");
}

TEST(Format, FormatsStringsLikePrintf)
{
    const Text tag = u"FT-100";
    EXPECT_EQ(Format(u"%s: %8s|%-8s|%.2s 100%%", tag, tag, tag, u"abc"), u"FT-100:   FT-100|FT-100  |ab 100%");
}

// A language file may contain placeholders that do not match the arguments.
TEST(Format, KeepsPlaceholdersWithoutAMatchingArgument)
{
    EXPECT_EQ(Format(u"%s%n%999999d", 5, 6), u"%s%n%999999d");
    EXPECT_EQ(Format(u"%d %s", u"a", 1), u"%d %s");
    // A placeholder that does not match still uses up its argument: 1.0 and 1 are skipped, and the
    // last %d gets 2.
    EXPECT_EQ(Format(u"%d %f %d", 1.0, 1, 2), u"%d %f 2");
    EXPECT_EQ(Format(u"%d %d", 1), u"1 %d");
    EXPECT_EQ(Format(u"%*d %", 1), u"%*d %");
    EXPECT_EQ(Format(u"100 %"), u"100 %");
    EXPECT_EQ(Format(u"%d %s", 1, u"%s%d"), u"1 %s%d"); // Placeholders in arguments are not replaced.
}

TEST(Guid, ConvertsToTextAndBack)
{
    constexpr GUID id = u"036d1481-387B-11D4-86E1-00E0987270B9"_guid;
    EXPECT_EQ(GuidToText(id), u"{036D1481-387B-11D4-86E1-00E0987270B9}");
    EXPECT_EQ(ParseGuid(GuidToText(id)), id);
    // In order: empty, too short, a last character that is no hexadecimal digit, a missing closing
    // brace, and a plus sign in place of a hyphen.
    for (const char16_t* text : {u"", u"036D1481", u"036D1481-387B-11D4-86E1-00E0987270BX",
                                 u"{036D1481-387B-11D4-86E1-00E0987270B9", u"036D1481+387B-11D4-86E1-00E0987270B9"})
        EXPECT_FALSE(ParseGuid(text));

    const Text fresh = NewGuidText();
    EXPECT_TRUE(ParseGuid(fresh));
    // 32 digits and 4 hyphens. There are no braces here, unlike in the result of GuidToText(), and
    // ParseGuid() accepts both forms.
    EXPECT_EQ(fresh.size(), 36u);
    EXPECT_EQ(fresh, ToLower(fresh));
    EXPECT_NE(fresh, NewGuidText());
}
