/*
 * Checks the text functions: conversion between UTF-8 and UTF-16, comparison without regard to
 * case, and truncation. Both conversions accept malformed input and put U+FFFD in its place, so
 * they have a result for broken text too.
 */
#include "platform/Text.h"

#include <gtest/gtest.h>

TEST(Text, ConvertsToUtf8AndBack)
{
    // The "C" is a separate literal because it is a hexadecimal digit and would otherwise become
    // part of the escape sequence before it.
    const struct
    {
        const char16_t* utf16;
        const char* utf8;
    } cases[] = {
        {u"", ""},
        {u"Gerät 20 °C", "Ger\xC3\xA4t 20 \xC2\xB0"
                         "C"},
        {u"\u20AC", "\xE2\x82\xAC"},
        {u"\U0001F600", "\xF0\x9F\x98\x80"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ToUtf8(c.utf16), c.utf8);
        EXPECT_EQ(FromUtf8(c.utf8), c.utf16);
    }
}

TEST(Text, InvalidSequencesBecomeReplacementCharacters)
{
    // Each byte of an invalid sequence gives its own replacement character: the truncated E2 82
    // becomes two, the surrogate ED A0 80 three.
    const struct
    {
        std::string_view utf8;
        std::u16string_view utf16;
    } cases[] = {
        {"a\xE4z", u"a\uFFFDz"},                           // Latin-1
        {"a\xE2\x82", u"a\uFFFD\uFFFD"},                   // Truncated
        {"\xC0\xAF", u"\uFFFD\uFFFD"},                     // Overlong encoding
        {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},           // A surrogate
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"}, // Above U+10FFFF
    };
    for (const auto& c : cases)
        EXPECT_EQ(FromUtf8(c.utf8), c.utf16);

    // A low surrogate before a high one is not a pair, so both are replaced, as is the high
    // surrogate at the end.
    const char16_t unpairedSurrogates[] = {u'a', 0xDC00, 0xD800, u'z', 0xD800};
    EXPECT_EQ(ToUtf8({unpairedSurrogates, 5}), "a\xEF\xBF\xBD\xEF\xBF\xBDz\xEF\xBF\xBD");
}

TEST(Text, IgnoresTheCaseOfAllLettersOrOnlyOfAsciiLetters)
{
    EXPECT_EQ(ToLower(u"Ä\u0416Z[1]"), u"ä\u0436z[1]");
    EXPECT_TRUE(EqualsIgnoringCase(u"GERÄT", u"gerät"));
    EXPECT_FALSE(EqualsIgnoringCase(u"gerät", u"gerät "));

    EXPECT_EQ(CompareIgnoringAsciiCase(u"Tag", u"tAG"), 0);
    // Letters outside ASCII keep their case here: U+00E4 is greater than U+00C4.
    EXPECT_GT(CompareIgnoringAsciiCase(u"ä", u"Ä"), 0);
    EXPECT_LT(CompareIgnoringAsciiCase(u"Tag", u"TAG1"), 0); // The shorter string comes first.
    EXPECT_GT(CompareIgnoringAsciiCase(u"B", u"a"), 0);
    // U+1F600 starts with the code unit 0xD83D, which is less than 0xFFFD.
    EXPECT_GT(CompareIgnoringAsciiCase(u"\uFFFD", u"\U0001F600"), 0); // Compares UTF-16 code units, not characters.
}

TEST(Text, IsTruncatedAtTheFirstNul)
{
    // The explicit length of 7 keeps the NULs and the x in the view.
    EXPECT_EQ(TruncateAtNul({u"FT-1\0\0x", 7}), u"FT-1");
    EXPECT_EQ(TruncateAtNul(u"FT-1"), u"FT-1");
}
