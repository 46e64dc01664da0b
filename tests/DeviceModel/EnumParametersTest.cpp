/*
 * Checks which inputs enumeration and bit enumeration parameters accept, and which value, label
 * and error text result. An enumeration takes only values from its list, while a bit enumeration
 * takes any number that fits its width. Each type is tested on a fresh store, so a parameter
 * starts in its initial state.
 */
#include "DeviceModel/parameters/EnumParameters.h"

#include "tests/DeviceModel/TestParameterStore.h"

TEST(EnumParameters, AcceptOnlyTheirPossibleValues)
{
    for (const ValueType type : {ValueType::EEnum8, ValueType::EEnum16, ValueType::EEnum24, ValueType::EEnum32}) {
        TestParameterStore store;
        CEnumParameter& parameter = *store.factory.CreateEnumParameter(1, u"", type);
        parameter.SetToDefaultValue();
        // Without possible values the default is 0.
        EXPECT_EQ(parameter.GetEngineeringValue(), u"0");
        parameter.AddPossibleValue(3, u"three", u"help");
        parameter.AddPossibleValue(5, u"five", u"");
        // The value 5 is already in the list, so this label is ignored and "five" remains.
        parameter.AddPossibleValue(5, u"again", u"");
        // Adding possible values does not change the current value. It is still 0, which has no
        // label.
        EXPECT_EQ(parameter.GetLabelForCurrentValue(), u"UNKNOWN_VALUE");
        // As no default was set explicitly, the first possible value, 3, is used.
        parameter.SetToDefaultValue();
        EXPECT_EQ(parameter.GetHelpForCurrentValue(), u"help");

        Text error;
        EXPECT_TRUE(parameter.SetFromEngineeringValue(u"5", error));
        EXPECT_EQ(parameter.GetLabelForCurrentValue(), u"five");
        // Indexes start at zero: value 3 has index 0 and value 5 has index 1.
        EXPECT_EQ(parameter.GetIndexOfCurrentValue(), 1U);
        const bool isByte = type == ValueType::EEnum8;
        // Only the 8-bit type records the user as the source of an entered value. The wider types
        // keep the initial state.
        EXPECT_EQ(parameter.GetTransmitState(), isByte ? ValueSource::User : ValueSource::Initial);

        // The last entry is 2^32 + 5. If it were cut to 32 bits it would become the permitted
        // value 5, so the overflow must be detected before the list is searched.
        const std::pair<std::u16string_view, std::u16string_view> rejected[] = {
            {u"", u"##ENUMPARAMETER_EMPTY_STRING"},
            {u"4", u"##ENUMPARAMETER_VALUE_NOT_DEFINED"},
            {u"5x", u"##ENUMPARAMETER_INVALID_VALUE"},
            {u"-5", u"##ENUMPARAMETER_INVALID_VALUE"},
            {u"4294967301", u"##ENUMPARAMETER_INVALID_VALUE"},
        };
        for (const auto& [entered, reason] : rejected) {
            EXPECT_FALSE(parameter.SetFromEngineeringValue(entered, error)) << ToUtf8(entered);
            EXPECT_EQ(error, reason);
        }
        // None of the rejected inputs has changed the value.
        EXPECT_EQ(parameter.GetEngineeringValue(), u"5");
        parameter.SetDefaultValue(3);
        parameter.SetToDefaultValue();
        EXPECT_EQ(parameter.GetEngineeringValue(), u"3");
    }
}

TEST(BitEnumParameters, AcceptAnyBitsWithinTheirWidth)
{
    // The highest value of n bits is 2^n - 1, for example 16777215 for 24 bits. The next number
    // must be refused and must leave the previous value in place.
    const struct
    {
        ValueType type;
        std::u16string_view highest, tooHigh;
    } cases[] = {
        {ValueType::EBitEnum8, u"255", u"256"},
        {ValueType::EBitEnum16, u"65535", u"65536"},
        {ValueType::EBitEnum24, u"16777215", u"16777216"},
        {ValueType::EBitEnum32, u"4294967295", u"4294967296"},
    };
    for (const auto& [type, highest, tooHigh] : cases) {
        TestParameterStore store;
        CBitEnumParameter& parameter = *store.factory.CreateBitEnumParameter(1, u"", type);
        Text error;
        EXPECT_TRUE(parameter.SetFromEngineeringValue(highest, error)) << ToUtf8(highest);
        EXPECT_FALSE(parameter.SetFromEngineeringValue(tooHigh, error)) << ToUtf8(tooHigh);
        EXPECT_EQ(error, u"##ENUMPARAMETER_INVALID_VALUE");
        EXPECT_EQ(parameter.GetEngineeringValue(), highest);
        parameter.SetToDefaultValue();
        EXPECT_EQ(parameter.GetEngineeringValue(), u"0");
    }

    TestParameterStore store;
    CBitEnumParameter& parameter = *store.factory.CreateBitEnumParameter(1, u"", ValueType::EBitEnum8);
    parameter.AddPossibleValue(4, u"hot", u"");
    parameter.SetStatusForValue(4, BitStatus::Warning);
    EXPECT_EQ(parameter.GetStatusForValue(4), BitStatus::Warning);
    // A value without a status of its own counts as an error.
    EXPECT_EQ(parameter.GetStatusForValue(1), BitStatus::Error);
    EXPECT_EQ(parameter.GetValueAtIndex(0), 4U);
    // There is one possible value, so index 1 is already past the end.
    EXPECT_THROW(parameter.GetValueAtIndex(1), std::runtime_error);
}
