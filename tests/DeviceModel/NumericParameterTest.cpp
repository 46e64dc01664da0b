/*
 * Checks the path of a number between text and stored bytes: formatting, entry, limits, ranges and
 * storage. Apart from the formatting test, the tests create parameters in a store of their own.
 * SetFromEngineeringValue applies scaling and ranges to an entry, while the value wrapper and
 * assignments set the raw value directly. The language texts are shared state, so a test that
 * compares an out-of-range message sets that text first.
 */
#include "DeviceModel/parameters/NumericParameter.h"

#include "DeviceModel/parameters/NumberFormat.h"
#include "DeviceModel/parameters/NumberParameters.h"
#include "framework/base/LanguageSupport.h"
#include "tests/DeviceModel/TestParameterStore.h"

#include <cmath>
#include <limits>

namespace {

constexpr double c_infinity = std::numeric_limits<double>::infinity();

} // namespace

TEST(NumberFormat, SupportsTheUsualPrintfFormats)
{
    // An empty format selects a default. An integer then loses its fraction, and a negative one
    // wraps to 32 bits when shown as unsigned: -3.9 becomes -3, then 4294967296 - 3 = 4294967293.
    // FormatInteger returns %.3g unconverted, although it accepts f and e formats.
    const struct
    {
        Text format;
        double value;
        std::u16string_view asUnsigned, asSigned, asReal;
    } cases[] = {
        {u"", -3.9, u"4294967293", u"-3", u"-3.90"},
        {u"", -0.001, u"0", u"0", u"0.00"},
        {u"", 1e9, u"1000000000", u"1000000000", u"1000000000.00"},
        {u"", 1.5e9, u"1500000000", u"1500000000", u"1.5E+09"},
        {u"", 1e30, u"9223372036854775807", u"9223372036854775807", u"1E+30"},
        {u"0x%04X", 0x12AB, u"0x12ab", u"0x12ab", u"0x12ab"},
        {u"%04d", 7.9, u"0007", u"0007", u"0007"},
        {u"%.1F", 2.25, u"2.2", u"2.2", u"2.2"},
        {u"%u", -1, u"4294967295", u"4294967295", u"4294967295"},
        {u"%.3g", 3.14159, u"%.3g", u"%.3g", u"3.14"},
        {u"%i", 7.9, u"7", u"7", u"7"},
        {u"%.2lf", 7.9, u"7.90", u"7.90", u"7.90"},
        {u"%.1e", 7.9, u"7.9e+00", u"7.9e+00", u"7.9e+00"},
        {u"%#06x", 171, u"0x00ab", u"0x00ab", u"0x00ab"},
    };
    for (const auto& [format, value, asUnsigned, asSigned, asReal] : cases) {
        // A copy is needed because formatting rewrites its format argument in lower case: %.1F
        // becomes %.1f, and 0x%04X produces the digits 12ab.
        Text used = format;
        EXPECT_EQ(FormatInteger(used, value, false), asUnsigned) << ToUtf8(format) << value;
        EXPECT_EQ(used, ToLower(format));
        EXPECT_EQ(FormatInteger(used, value, true), asSigned) << ToUtf8(format) << value;
        EXPECT_EQ(FormatReal(used, value), asReal) << ToUtf8(format) << value;
    }
}

TEST(NumericParameter, AcceptsOnlyValuesThatFitIntoItsType)
{
    const struct
    {
        ValueType type;
        // The fraction is dropped before integer limits are tested, so a byte takes -0.9 as 0 and
        // 255.9 as 255.
        std::u16string_view lowest, highest; // The smallest and the largest valid entry.
        std::u16string_view tooLow, tooHigh;
        // These are hex digits with the low byte first: -8388608 is 800000 in 24 bits and is
        // stored as 000080.
        std::string_view bytes; // The content of the store after entering `lowest`.
    } cases[] = {
        {ValueType::EUInt8, u"-0.9", u"255.9", u"-1", u"256", "00"},
        {ValueType::EUInt16, u"0", u"65535", u"-1", u"65536", "0000"},
        {ValueType::EUInt24, u"0", u"16777215", u"-1", u"16777216", "000000"},
        {ValueType::EUInt32, u"0", u"4294967295", u"-1", u"4294967296", "00000000"},
        {ValueType::EInt8, u"-128", u"127", u"-129", u"128", "80"},
        {ValueType::EInt16, u"-32768", u"32767", u"-32769", u"40000", "0080"},
        {ValueType::EInt24, u"-8388608", u"8388607", u"-8388609", u"8388608", "000080"},
        {ValueType::EInt32, u"-2147483648", u"2147483647", u"-2147483649", u"1e300", "00000080"},
        {ValueType::EFloat, u"-3.40282347e38", u"3.40282347e38", u"-1e39", u"1e39", "FFFF7FFF"},
    };
    GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE", u"%.0f to %.0f");
    for (const auto& [type, lowest, highest, tooLow, tooHigh, bytes] : cases) {
        TestParameterStore store;
        CNumericParameter& parameter = *store.factory.CreateNumericParameter(1, u"", type);
        Text error;
        EXPECT_TRUE(parameter.SetFromEngineeringValue(highest, error)) << ToUtf8(highest);
        // The highest value is now stored, for example FF for a byte, so a refused entry must
        // leave exactly this content.
        const std::string before = store.ValuesAsHex();
        EXPECT_FALSE(parameter.SetFromEngineeringValue(tooHigh, error)) << ToUtf8(tooHigh);
        if (type != ValueType::EFloat) {
            EXPECT_EQ(error, parameter.GetMinimumText() + u" to " + parameter.GetMaximumText());
        }
        EXPECT_FALSE(parameter.SetFromEngineeringValue(tooLow, error)) << ToUtf8(tooLow);
        for (const std::u16string_view text : {u"", u"12abc", u"nan", u"inf", u"0x10"}) {
            EXPECT_FALSE(parameter.SetFromEngineeringValue(text, error)) << ToUtf8(text);
            // No text is set here for this key, so the message is the key itself after ##.
            EXPECT_EQ(error, u"##EDMERROR_INVALID_NUMBER_FORMAT");
        }
        EXPECT_EQ(store.ValuesAsHex(), before);
        EXPECT_TRUE(parameter.SetFromEngineeringValue(lowest, error)) << ToUtf8(lowest);
        EXPECT_EQ(store.ValuesAsHex(), bytes);
    }
}

TEST(NumericParameter, ScalesValuesAndLimitsExceptInErrorTexts)
{
    GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE", u"%.0f to %.0f");
    TestParameterStore store;
    CNumericParameter& parameter = *store.factory.CreateNumericParameter(1, u"", ValueType::EUInt16);
    EXPECT_TRUE(parameter.IsInRanges(1e100));
    parameter.SetUpperRangeAt(20, 0); // Has no effect, because range 0 does not exist yet.
    EXPECT_EQ(parameter.GetMaximumText(), u"65535");
    // Unlike an upper limit, a lower limit for a missing range creates one. Index 5 does not leave
    // gaps: the new range is range 0.
    parameter.SetLowerRangeAt(100, 5);
    EXPECT_EQ(parameter.GetRanges().size(), 1U);
    parameter.SetScalingFactor(0.1);
    EXPECT_EQ(parameter.GetMinimumText(), u"10");
    EXPECT_EQ(parameter.GetMaximumText(), u"65535"); // The type's own limit is not scaled.

    parameter.SetUpperRangeAt(200, 0);
    parameter.AddRange(250, 300);
    Text error;
    EXPECT_TRUE(parameter.SetFromEngineeringValue(u"25", error));
    // The entry is divided by the factor before it is tested and stored: 25 / 0.1 = 250, which is
    // 00FA, low byte first.
    EXPECT_EQ(store.ValuesAsHex(), "FA00");
    EXPECT_EQ(parameter.GetEngineeringValue(), u"25");
    // 22 stands for the raw value 220, which lies in the gap between 200 and 250. The message
    // gives unscaled limits.
    EXPECT_FALSE(parameter.SetFromEngineeringValue(u"22", error));
    EXPECT_EQ(error, u"100 to 200");

    EXPECT_TRUE(parameter.Validate(error));
    // The wrapper stores 220 without testing the ranges, so only the later Validate call reports
    // it.
    parameter.GetValueWrapper().SetUInt8(220);
    EXPECT_FALSE(parameter.Validate(error));

    EXPECT_FALSE(parameter.HasTypeRange());
    parameter.SetRanges({{0, 65535}});
    EXPECT_TRUE(parameter.HasTypeRange());
}

// Entering the displayed value must store the same value again, despite rounding errors: 0.3 / 0.1 is slightly below 3.
TEST(NumericParameter, AcceptsEveryValueThatItDisplays)
{
    for (const ValueType type : {ValueType::EUInt8, ValueType::EDouble}) {
        TestParameterStore store;
        CNumericParameter& parameter = *store.factory.CreateNumericParameter(1, u"", type);
        parameter.SetScalingFactor(0.1);
        parameter.SetFormat(u"%.1f");
        for (std::uint8_t value = 0; value < 100; ++value) {
            // The lower limit is the value itself, so even a tiny error downwards would be
            // refused. For 3, the display is 0.3, and plain truncation of the quotient would give
            // 2 in a byte.
            parameter.SetRanges({{static_cast<double>(value), 100}});
            parameter.GetValueWrapper().SetUInt8(value);
            Text error;
            EXPECT_TRUE(parameter.SetFromEngineeringValue(parameter.GetEngineeringValue(), error)) << ToUtf8(error);
            EXPECT_EQ(parameter.GetValueWrapper().GetDouble(), value);
        }
    }
}

TEST(NumericParameter, ShowsSymbolsForInfinityAndNaN)
{
    TestParameterStore store;
    // The typed assignments below need the concrete classes. A wrong class from the factory makes
    // this cast throw std::bad_cast.
    auto& single = dynamic_cast<CFloatParameter&>(*store.factory.CreateNumericParameter(1, u"", ValueType::EFloat));
    auto& wide = dynamic_cast<CDoubleParameter&>(*store.factory.CreateNumericParameter(2, u"", ValueType::EDouble));
    CountingObserver::Counts counts;
    wide.AddObserver(std::make_unique<CountingObserver>(counts));
    Text error;

    single = 0.1F;
    EXPECT_EQ(single.GetValueWrapper().GetString(), u"0.100000001490116119");
    EXPECT_TRUE(single.Validate(error));
    single = static_cast<float>(c_infinity);
    // An assignment lets infinity through, unlike the entry of inf as text. Validate then refuses
    // it for a float but accepts it for a double.
    EXPECT_EQ(single.GetEngineeringValue(), u">>>");
    EXPECT_FALSE(single.Validate(error));

    wide = c_infinity;
    EXPECT_TRUE(wide.Validate(error));
    wide = std::nan("");
    wide = std::nan(""); // NaN does not equal NaN, so this is a change.
    EXPECT_EQ(counts.changed, 3);
    EXPECT_EQ(wide.GetEngineeringValue(), u"-/-");
    EXPECT_FALSE(wide.Validate(error));
}

TEST(ValueWrapper, AcceptsOnlyTheValuesAndOperationsOfItsType)
{
    TestParameterStore store;
    const auto create = [&](ValueType type) -> CValueWrapper& {
        return store.factory.CreateNumericParameter(1, u"", type)->GetValueWrapper();
    };
    CValueWrapper& byte = create(ValueType::EUInt8);
    byte.SetUInt32(255);
    EXPECT_THROW(byte.SetUInt32(256), std::range_error);
    byte.SetInt8(-1);
    EXPECT_EQ(byte.GetInt32(), 255);

    CValueWrapper& word = create(ValueType::EUInt16);
    // The value 1 would fit, but a 16-bit wrapper does not offer this operation, hence logic_error
    // instead of range_error.
    EXPECT_THROW(word.SetUInt32(1), std::logic_error);
    word.SetUInt16(0x1234);

    CValueWrapper& threeBytes = create(ValueType::EUInt24);
    threeBytes.SetUInt32(0xFFFFFF);
    EXPECT_THROW(threeBytes.SetUInt32(0x1000000), std::range_error);
    threeBytes.SetUInt8(5);
    // The values lie in order of creation: FF, then 1234 as 3412, then 5 filling all three bytes
    // as 050000.
    EXPECT_EQ(store.ValuesAsHex(), "FF3412050000");

    CValueWrapper& signedByte = create(ValueType::EInt8);
    signedByte.SetInt32(-5);
    // For this type, a value that does not fit raises no exception and leaves -5 in place.
    signedByte.SetInt32(300);
    EXPECT_EQ(signedByte.GetInt8(), -5);

    CValueWrapper& signedThreeBytes = create(ValueType::EInt24);
    signedThreeBytes.SetInt32(-8388608);
    EXPECT_THROW(signedThreeBytes.SetInt32(8388608), std::range_error);
    EXPECT_EQ(signedThreeBytes.GetInt32(), -8388608);
    EXPECT_THROW(signedThreeBytes.GetDay(), std::logic_error);
}

// A float stores 0.7 as a slightly smaller number. The range from 0.7 to 10.1 must still accept this number.
TEST(NumericParameter, AcceptsValuesAtItsRangeLimits)
{
    TestParameterStore store;
    CNumericParameter& parameter = *store.factory.CreateNumericParameter(1, u"", ValueType::EFloat);
    // The upper limit has the opposite problem: as a float, 10.1 is about 10.1000004, slightly
    // above the limit given as a double.
    parameter.SetRanges({{0.7, 10.1}});
    Text error;
    for (const auto& [entered, isValid] : {std::pair{u"0.7", true}, {u"10.1", true}, {u"0.69", false}}) {
        EXPECT_EQ(parameter.SetFromEngineeringValue(entered, error), isValid);
        // This also holds after 0.69 is refused, because the store still contains 10.1.
        EXPECT_TRUE(parameter.Validate(error)) << ToUtf8(entered);
    }
}
