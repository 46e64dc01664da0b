#include "common/Conversions.h"

#include "tests/platform/FailureOf.h"

#include <gtest/gtest.h>

#include <clocale>
#include <locale>

namespace {
using Bytes = std::vector<std::uint8_t>;

constexpr auto c_invalidFormat = "Input format is not valid";
constexpr auto c_outOfRange = "Value is out of range";
constexpr auto c_invalidAddress = "invalid_argument: Invalid IP address";

struct GermanNumbers final : std::numpunct<char>
{
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
};
} // namespace

TEST(Conversions, ConvertsBools)
{
    EXPECT_EQ(CConversions::bool_to_string(true), u"1");
    EXPECT_EQ(CConversions::variant_bool_to_string(-1), u"VARIANT_TRUE");
    EXPECT_EQ(CConversions::variant_bool_to_string(1), u"VARIANT_FALSE");
    EXPECT_EQ(CConversions::bool_to_variant_bool(true), -1);
    EXPECT_FALSE(CConversions::variant_bool_to_bool(1));

    EXPECT_TRUE(CConversions::to_bool(u"1") && CConversions::to_bool(u"true"));
    EXPECT_FALSE(CConversions::to_bool(u"0") || CConversions::to_bool(u"false") || CConversions::to_bool(u""));
    EXPECT_EQ(FailureOf([] { CConversions::to_bool(u"TRUE"); }), c_invalidFormat);
    EXPECT_TRUE(CConversions::to_bool_uppercase(u"TRUE"));
    EXPECT_FALSE(CConversions::to_bool_uppercase(u"FALSE"));
    EXPECT_EQ(FailureOf([] { CConversions::to_bool_uppercase(u"true"); }), c_invalidFormat);
}

TEST(Conversions, ConvertsIntegersWithinTheirRange)
{
    EXPECT_EQ(CConversions::char_to_string(-5), u"-5");
    EXPECT_EQ(CConversions::uchar_to_string(250), u"250");
    EXPECT_EQ(CConversions::ulong_to_string(4294967295u), u"4294967295");
    EXPECT_EQ(CConversions::to_char(u"7F", 16), 127);
    EXPECT_EQ(FailureOf([] { CConversions::to_char(u"80", 16); }), c_outOfRange);
    EXPECT_EQ(CConversions::to_uchar(u"255"), 255);
    EXPECT_EQ(FailureOf([] { CConversions::to_uchar(u"256"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { CConversions::to_long(u"2147483648"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { CConversions::to_ulong(u"-1"); }), c_invalidFormat);
    EXPECT_EQ(CConversions::bstr_to_uchar(Bstr(u"17").Get()), 17);
    EXPECT_EQ(FailureOf([] { CConversions::bstr_to_uchar(nullptr); }), "invalid_argument: Input is empty");

    std::size_t end = 0;
    EXPECT_EQ(CConversions::to_long_prefix(u"12 mA", end), 12);
    EXPECT_EQ(end, 2u);
}

TEST(Conversions, ConvertsRealNumbersIndependentlyOfTheLocale)
{
    std::setlocale(LC_ALL, "de_DE.UTF-8"); // Has no effect if the machine lacks this locale.
    const std::locale before = std::locale::global(std::locale(std::locale::classic(), new GermanNumbers));
    EXPECT_EQ(CConversions::double_to_string(0.1), u"0.100000000000000006");
    EXPECT_EQ(CConversions::double_to_string(1e100), u"1.00000000000000002e+100");
    EXPECT_EQ(CConversions::double_to_fixed_string(1234567.125, 2), u"1234567.12");
    EXPECT_EQ(CConversions::double_to_fixed_string(-0.5, 0), u"-0");
    EXPECT_EQ(CConversions::to_double(CConversions::double_to_string(0.1)), 0.1);
    std::locale::global(before);
}

TEST(Conversions, ConvertsTimesToText)
{
    const Clock::LocalTime time = {2009, 3, 5, 7, 4, 9, 5};
    EXPECT_EQ(CConversions::datetime_to_string(&time, true), u"2009-03-05T07:04:09.005");
    EXPECT_EQ(CConversions::datetime_to_string(&time, false), u"2009-03-05");
    EXPECT_EQ(FailureOf([] { CConversions::datetime_to_string(nullptr, true); }), "invalid_argument: Input is empty");
}

TEST(Conversions, ConvertsBytesToHexadecimalTextAndBack)
{
    const Bytes bytes = {0x0A, 0xFF};
    EXPECT_EQ(CConversions::to_hex_string(bytes.data(), 2), u"0AFF");
    EXPECT_EQ(CConversions::to_hex_string(nullptr, 0), u"");
    EXPECT_EQ(FailureOf([&] { CConversions::to_hex_string(bytes.data(), 0); }),
              "invalid_argument: Input values are inconsistent");
    EXPECT_EQ(FailureOf([&] { CConversions::to_hex_string(nullptr, 2); }),
              "invalid_argument: Input values are inconsistent");

    EXPECT_EQ(CConversions::to_byte_array(u"0aFF", false), bytes);
    EXPECT_EQ(CConversions::to_byte_array(u"0A FF", true), bytes);
    EXPECT_EQ(CConversions::to_byte_array(u"", false), Bytes());
    EXPECT_EQ(FailureOf([] { CConversions::to_byte_array(u"0A FF", false); }),
              "invalid_argument: Invalid argument at CConversions::to_byte_array");
    for (const char16_t* text : {u"0G", u"0x", u"-1", u"\u0130\u0130"})
        EXPECT_EQ(FailureOf([&] { CConversions::to_byte_array(text, false); }), c_invalidFormat);
}

TEST(Conversions, ConvertsIpAddresses)
{
    EXPECT_EQ(CConversions::ip_to_string(0xC0A80001), u"192.168.0.1");
    EXPECT_EQ(CConversions::to_ip(u"192.168.0.1"), 0xC0A80001);
    EXPECT_EQ(CConversions::to_ip(u"10-0-0-1"), 0x0A000001u);
    EXPECT_EQ(CConversions::to_ip(u""), 0u);

    EXPECT_EQ(FailureOf([] { CConversions::to_ip(u"10.0.256.1"); }), c_outOfRange);
    EXPECT_EQ(FailureOf([] { CConversions::to_ip(u"10.0.0.-1"); }), c_outOfRange);
    for (const char16_t* text : {u"10", u"10.0", u"10.0.0.", u"10.0.0.1x", u"10.0.0.1.2"})
        EXPECT_EQ(FailureOf([&] { CConversions::to_ip(text); }), c_invalidAddress) << ToUtf8(text);
}
