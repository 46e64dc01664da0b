/*
 * Tests how parameters for text, bit strings, dates, times and Boolean values convert between the
 * text that a user enters and the bytes in a store. A test creates parameters with the store's
 * factory and passes text to EnterValue, which returns either all stored bytes or the error text.
 * Some values go through the value wrapper or WriteParameterData instead. These do not return an
 * error text: depending on the type, they shorten the value, convert it or throw an exception.
 */
#include "DeviceModel/parameters/Bool8Parameter.h"
#include "DeviceModel/parameters/DateParameter.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "tests/DeviceModel/TestParameterStore.h"

#include <array>

namespace {

// Enters a value. Returns the new content of the store in hexadecimal, or the error text.
std::string EnterValue(TestParameterStore& store, CParameterBase& parameter, std::u16string_view text)
{
    Text error;
    // The bytes and the error text share one return value, so a single comparison shows whether
    // the entry was accepted and what it stored.
    return parameter.SetFromEngineeringValue(text, error) ? store.ValuesAsHex() : ToUtf8(error);
}

} // namespace

TEST(TextParameters, PackedAsciiRejectsUnsupportedCharacters)
{
    TestParameterStore store;
    // Packed ASCII uses 6 bits for a character, so 8 characters take 48 bits, or 6 bytes. The
    // store therefore has 12 hexadecimal digits.
    CStringParameter& tag = *store.factory.CreateStringParameter(1, u"", ValueType::EPackedAscii, 8);
    EXPECT_EQ(tag.GetEngineeringValue(), u"????????");
    EXPECT_EQ(EnterValue(store, tag, u"a{"), "##EDMERROR_INVALID_PACKED_ASCII_STRING");
    EXPECT_EQ(EnterValue(store, tag, u"ä"), "##EDMERROR_INVALID_PACKED_ASCII_STRING");
    // '@' has the code 0 in packed ASCII, so this entry is valid and sets all six bytes to 0. The
    // parameter displays such bytes as question marks.
    EXPECT_EQ(EnterValue(store, tag, u"@@@@@@@@"), "000000000000");
    EXPECT_EQ(tag.GetEngineeringValue(), u"????????");
    EXPECT_THROW(tag.SetDefaultString(u"abc"), std::invalid_argument);

    CountingObserver::Counts counts;
    tag.AddObserver(std::make_unique<CountingObserver>(counts));
    // SetString cuts the string after the 8 characters that fit and does not report an error.
    tag.GetValueWrapper().SetString(u"12345678 and more");
    EXPECT_EQ(tag.GetEngineeringValue(), u"12345678");
    EXPECT_EQ(store.ValuesAsHex().size(), 12U);
    // The store already contains this value, so entering it again must not notify the observer a
    // second time.
    EnterValue(store, tag, u"12345678");
    EXPECT_EQ(counts.changed, 1);
}

TEST(TextParameters, AsciiRejectsStringsThatAreTooLong)
{
    TestParameterStore store;
    CStringParameter& text = *store.factory.CreateStringParameter(1, u"", ValueType::EAscii, 4);
    // This parameter occupies the fifth byte. If "abcde" were written without being cut to four
    // characters, the byte would become 65 instead of 00.
    store.factory.CreateNumericParameter(2, u"", ValueType::EUInt8);
    EXPECT_EQ(EnterValue(store, text, u"abcde"), "##EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED");
    // 'ä' is stored as the single byte E4, the Cyrillic letter becomes a question mark (3F), and
    // the unused fourth byte is filled with 00.
    EXPECT_EQ(EnterValue(store, text, u"aä\u0416"), "61E43F0000");
    text.GetValueWrapper().SetString(u"abcde");
    EXPECT_EQ(store.ValuesAsHex(), "6162636400");

    // The byte FF is left out of the displayed text, but the NUL in the middle is kept, so four
    // bytes give three characters.
    store.memory.WriteParameterData(1, std::array<std::uint8_t, 4>{'a', 0xFF, 0, 'b'});
    EXPECT_EQ(text.GetEngineeringValue(), Text(u"a\0b", 3));
    // The old and the new string are equal up to the first NUL, so the store keeps the old bytes.
    EXPECT_EQ(EnterValue(store, text, u"a"), "61FF006200");
}

TEST(TextParameters, BitStringNeedsOneDigitPerBit)
{
    TestParameterStore store;
    CStringParameter& bits = *store.factory.CreateStringParameter(1, u"", ValueType::EBitString, 12);
    EXPECT_EQ(bits.GetEngineeringValue(), u"00000000");
    EXPECT_EQ(EnterValue(store, bits, u"10000001"), "##EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED");
    EXPECT_EQ(EnterValue(store, bits, u"100000020000"), "##EDMERROR_INVALID_BIT_STRING_FORMAT");
    // An entry needs all 12 digits, but the store has one byte. It receives the first eight
    // digits: 10000001 is 81.
    EXPECT_EQ(EnterValue(store, bits, u"100000011111"), "81");
    // SetString does not check the digits: the 'x' counts as 0, so the byte becomes 10000000, or
    // 80. It does check the length, as the next call shows.
    bits.GetValueWrapper().SetString(u"1x0000000000");
    EXPECT_EQ(store.ValuesAsHex(), "80");
    EXPECT_THROW(bits.GetValueWrapper().SetString(u"1"), std::runtime_error);
    EXPECT_THROW(bits.SetDefaultString(u"1"), std::invalid_argument);
}

TEST(TextParameters, DateRejectsInvalidFormats)
{
    TestParameterStore store;
    CDateParameter& date = *store.factory.CreateDateParameter(1, u"");
    const std::string invalidFormat = "##DATEPARAMETER_INVALID_DATE_FORMAT";
    // The three bytes are the day, the month and the year minus 1900, so 2155 gives FF and 2024
    // gives 7C. The day is not compared with the length of the month. Spaces are accepted before a
    // number but not before a hyphen, and text after the date is ignored: "291" is read as day 29.
    const struct
    {
        std::u16string_view entered;
        std::string expected;
    } cases[] = {
        {u"2024-13-05", invalidFormat}, // The month is invalid, so no part of the date may be stored.
        {u"1900-01-01", invalidFormat},  {u"2156-01-01", invalidFormat},   {u"2024-02", invalidFormat},
        {u"2024 -02-03", invalidFormat}, {u"today", invalidFormat},        {u"2155-12-31", "1F0CFF"},
        {u"2024-02-31", "1F027C"},       {u" 2024- 1- 2 extra", "02017C"}, {u"2024-01-291", "1D017C"},
    };
    for (const auto& [entered, expected] : cases) {
        const std::string before = store.ValuesAsHex();
        EXPECT_EQ(EnterValue(store, date, entered), expected) << ToUtf8(entered);
        // A rejected entry must leave the bytes of the previous case untouched.
        if (expected == invalidFormat) {
            EXPECT_EQ(store.ValuesAsHex(), before);
        }
    }
    CValueWrapper& value = date.GetValueWrapper();
    value.SetYear(2000);
    value.SetMonth(12);
    // The exception leaves the day unchanged. It is still 29 from the last entry of the table,
    // which explains the date below.
    EXPECT_THROW(value.SetDay(32), std::range_error);
    EXPECT_EQ(value.GetYear(), 2000);
    EXPECT_EQ(date.GetEngineeringValue(), u"2000-12-29");
}

TEST(TextParameters, TimeSupportsDatesTimesAndDurations)
{
    // Dates are counted in days from 1984-01-01. 2163-06-06 is day 65535, the last one that fits
    // into 16 bits. The digits after the decimal point are a number of milliseconds, not a
    // fraction: "3.4" means 3 seconds and 4 milliseconds.
    const struct
    {
        TimeFormat display;
        // `displayed` is empty if it equals `entered`, and "-" if the parameter rejects the value.
        std::u16string_view entered, displayed;
    } cases[] = {
        {TimeFormat::DateAndTime, u"2024-02-29 13:05:00.250", u""},
        {TimeFormat::DateAndTime, u"2163-06-06 23:59:59.999", u""},
        {TimeFormat::DateAndTime, u"2163-06-07 00:00:00.000", u"-"}, // The day count would not fit into 16 bits.
        {TimeFormat::DateAndTime, u"1983-12-31 00:00:00.000", u"-"},
        {TimeFormat::DateAndTime, u"2023-02-29 00:00:00.000", u"-"},
        {TimeFormat::TimeOfDay, u"1:2:3.4", u"01:02:03.004"},
        {TimeFormat::TimeOfDay, u"24:00:00.000", u"-"},
        {TimeFormat::Duration, u"65535Days-23:59:59.999", u""},
        {TimeFormat::Duration, u"65536Days-00:00:00.000", u"-"},
    };
    for (const auto& [display, entered, displayed] : cases) {
        TestParameterStore store;
        CTimeParameter& time = *store.factory.CreateTimeParameter(1, u"", display);
        const std::string result = EnterValue(store, time, entered);
        if (displayed == u"-") {
            EXPECT_EQ(result, "##TIMEPARAMETER_INVALID_TIME_FORMAT") << ToUtf8(entered);
        } else {
            EXPECT_EQ(time.GetEngineeringValue(), displayed.empty() ? entered : displayed);
        }
    }
    TestParameterStore store;
    CTimeParameter& time = *store.factory.CreateTimeParameter(1, u"", TimeFormat::TimeOfDay);
    // 25 hours are 90000000 milliseconds. The setter accepts them, although an entered time of day
    // must be below 24:00:00.000. The 16-bit part does not appear in a time of day, only in
    // GetString.
    time.GetValueWrapper().SetTime32(90000001);
    time.GetValueWrapper().SetTime16(2);
    EXPECT_EQ(time.GetEngineeringValue(), u"25:00:00.001");
    EXPECT_EQ(time.GetValueWrapper().GetString(), u"90000001-2");
}

TEST(TextParameters, BoolIsStoredAsZeroOrFF)
{
    TestParameterStore store;
    CBool8Parameter& flag = *store.factory.CreateBoolParameter(1, u"");
    EXPECT_EQ(flag.GetEngineeringValue(), u"false");
    EXPECT_EQ(EnterValue(store, flag, u"True"), "FF");
    EXPECT_EQ(EnterValue(store, flag, u"yes"), "##EDMERROR_INVALID_NUMBER_FORMAT");
    EXPECT_EQ(EnterValue(store, flag, u"0"), "00");
    // Any byte other than 0 would be read as true, but the store must contain FF. The byte 1 from
    // outside is therefore converted when it is written.
    store.memory.WriteParameterData(1, std::array<std::uint8_t, 1>{1});
    EXPECT_EQ(store.ValuesAsHex(), "FF");
    EXPECT_EQ(flag.GetEngineeringValue(), u"true");
}
