/*
 * Checks the owners of COM strings and variants, and the conversions between variants, text and
 * numbers. Most conversions are tested in both directions, and ResultOf turns a ComError into its
 * result code so that failures can be compared. The remaining tests cover ownership: copies have
 * their own strings and arrays but share objects, which stay alive until the last variant lets go
 * of them.
 */
#include "platform/Variant.h"

#include "platform/ComObject.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>

namespace {
class TestObject final : public ComObject<IDispatch>
{
public:
    // The flag belongs to the test and must outlive the object, because the destructor writes to
    // it.
    explicit TestObject(bool& isAlive) : m_isAlive(isAlive) { m_isAlive = true; }
    ~TestObject() override { m_isAlive = false; }

private:
    bool& m_isAlive;
};

// Returns S_OK if nothing is thrown. Exceptions other than ComError pass through and fail the
// test.
HRESULT ResultOf(const std::function<void()>& work)
{
    try {
        work();
        return S_OK;
    } catch (const ComError& error) {
        return error.Result();
    }
}
} // namespace

TEST(Bstr, DistinguishesNullFromEmpty)
{
    const Bstr null, empty(u""), text(u"FT\0x");
    EXPECT_TRUE(null.IsNull());
    EXPECT_TRUE(Bstr(null).IsNull());
    EXPECT_FALSE(empty.IsNull());
    EXPECT_FALSE(Bstr(empty).IsNull());
    // Both have the same text, so IsNull() is needed to tell them apart.
    EXPECT_EQ(null.View(), empty.View());
}

TEST(Bstr, CanContainNulsAndEndsWithOne)
{
    // Without the length, the view would end at the first NUL.
    const std::u16string_view text(u"FT\0x", 4);
    Bstr owner(text);
    EXPECT_EQ(BstrLength(owner.Get()), 4u);
    // The terminating NUL follows the 4 characters and is not part of the length.
    EXPECT_EQ(owner.Get()[4], u'\0');
    EXPECT_EQ(Text(owner), text);
    *owner.Out() = AllocateBstr(u"new");
    EXPECT_EQ(owner.View(), u"new");
}

TEST(Variant, ConvertsToTextAndBack)
{
    // True is -1 because a VARIANT_BOOL has all bits set. In the unsigned types, -1 gives the
    // greatest value for the same reason. A currency is a 64-bit integer in units of 1/10000,
    // which explains its limits, and a decimal has 96 bits for its digits. A VT_R4 has to be
    // written with the precision of a float, otherwise 0.1 would show extra digits.
    const struct
    {
        Variant value;
        const char16_t* text;
    } cases[] = {
        {{}, u""},
        {u"FT-100", u"FT-100"},
        {true, u"-1"},
        {-5, u"-5"},
        {4294967295u, u"4294967295"},
        {0.1, u"0.1"},
        {1e20, u"1E+20"},
        {Variant::FromInteger(VT_I1, -128), u"-128"},
        {Variant::FromInteger(VT_UI1, 255), u"255"},
        {Variant::FromInteger(VT_I2, -32768), u"-32768"},
        {Variant::FromInteger(VT_UI2, 65535), u"65535"},
        {Variant::FromInteger(VT_I8, INT64_MIN), u"-9223372036854775808"},
        {Variant::FromInteger(VT_UI8, -1), u"18446744073709551615"},
        {Variant::FromInteger(VT_INT, -1), u"-1"},
        {Variant::FromInteger(VT_UINT, -1), u"4294967295"},
        {Variant::FromInteger(VT_ERROR, E_FAIL), u"-2147467259"},
        {VariantFromText(VT_R4, u"0.1"), u"0.1"},
        {VariantFromText(VT_CY, u"-12.34"), u"-12.34"},
        {VariantFromText(VT_CY, u"-922337203685477.5808"), u"-922337203685477.5808"},
        {VariantFromText(VT_DECIMAL, u"-79228162514264337593543950335"), u"-79228162514264337593543950335"},
        {VariantFromText(VT_DECIMAL, u"0.050"), u"0.05"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(VariantToText(c.value), c.text);
        // Reads the text back as the same type. Comparing the text again also finds values that
        // lost digits.
        const Variant back = VariantFromText(c.value.Type(), c.text);
        EXPECT_EQ(back.Type(), c.value.Type());
        EXPECT_EQ(VariantToText(back), c.text);
    }
}

TEST(Variant, WritesDatesInTheUsersLocale)
{
    // Fixes the locale, so that the expected text does not depend on the computer. Dates are read
    // as year-month-day regardless of it.
    setenv("LC_ALL", "C", 1);
    const Variant date = VariantFromText(VT_DATE, u"2009-03-07");
    // Variant dates count the days since 30 December 1899.
    EXPECT_EQ(date.Get().r8, 39879);
    EXPECT_EQ(VariantToText(date), u"03/07/09");
    // Rejects a day that does not exist and a month with one digit, in addition to other formats.
    for (const char16_t* text : {u"", u"2009-02-30", u"07.03.2009", u"2009-3-07"})
        EXPECT_EQ(ResultOf([&] { VariantFromText(VT_DATE, text); }), DISP_E_TYPEMISMATCH);
}

TEST(Variant, ConvertsToNumbersWithinTheirRange)
{
    EXPECT_EQ(VariantToByte(Variant(u"255")), 255);
    EXPECT_EQ(VariantToUInt(Variant(4294967295u)), 4294967295u);
    EXPECT_EQ(VariantToInt(Variant::FromInteger(VT_I8, INT32_MIN)), INT32_MIN);
    // An empty variant counts as zero, whereas an empty string and VT_NULL below are not numbers.
    EXPECT_EQ(VariantToInt(Variant()), 0);
    EXPECT_EQ(VariantToInt(VariantFromText(VT_DECIMAL, u"-7.0")), -7);

    const Variant invalidValues[] = {u"256", u"-1", u"no number", u"", 256, 1e300, Variant::ZeroOrNull(VT_NULL)};
    for (const Variant& value : invalidValues)
        EXPECT_EQ(ResultOf([&] { VariantToByte(value); }), DISP_E_TYPEMISMATCH);
}

TEST(Variant, RejectsImpossibleConversions)
{
    const std::uint8_t bytes[] = {1, 2};
    EXPECT_EQ(ResultOf([] { VariantToText(Variant::ZeroOrNull(VT_NULL)); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(ResultOf([&] { VariantToText(Variant(bytes)); }), DISP_E_TYPEMISMATCH);
    // One more than the greatest decimal, 2^96 - 1.
    EXPECT_EQ(ResultOf([&] { VariantFromText(VT_DECIMAL, u"79228162514264337593543950336"); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(ResultOf([&] { VariantFromText(VT_I4, u"12a"); }), DISP_E_TYPEMISMATCH);
    // The greatest float is about 3.4e38.
    EXPECT_EQ(ResultOf([&] { VariantFromText(VT_R4, u"1e39"); }), DISP_E_TYPEMISMATCH);
    // The positive limit ends in .5807, so this is too large by one unit, although the same digits
    // with a minus sign are valid.
    EXPECT_EQ(ResultOf([&] { VariantFromText(VT_CY, u"922337203685477.5808"); }), DISP_E_TYPEMISMATCH);
}

TEST(Variant, CopiesAreDeep)
{
    const std::uint8_t bytes[] = {1, 2, 3};
    Variant array{bytes};
    const Variant copy = array;
    // Changes the original in place; the copy must not see it.
    array.Get().array->bytes[0] = 9;
    EXPECT_EQ(VariantToBytes(copy), std::vector<std::uint8_t>({1, 2, 3}));

    // VariantToBytes() ignores the lower bound of the array.
    array.Get().array->lowerBound = 1;
    EXPECT_EQ(VariantToBytes(array), std::vector<std::uint8_t>({9, 2, 3}));

    const Variant text = u"a";
    EXPECT_NE(Variant(text).Get().bstr, text.Get().bstr);
    const Variant nullText = Variant::ZeroOrNull(VT_BSTR);
    // A null string stays null when it is copied and does not become an empty one.
    EXPECT_EQ(Variant(nullText).Get().bstr, nullptr);
}

TEST(Variant, KeepsItsObjectAlive)
{
    bool isAlive = false;
    // The pointer from MakeObject is gone after this statement, so the variant must hold its own
    // reference.
    Variant value(MakeObject<TestObject>(isAlive).Get());
    Variant copy = value;
    value = {};
    EXPECT_TRUE(isAlive);
    *copy.Out() = Variant(1).Detach();
    // Out() has released the object that `copy` held, which was the last reference. Detach() hands
    // over the content of the temporary variant, so that its destructor does not free it.
    EXPECT_FALSE(isAlive);
    EXPECT_EQ(VariantToInt(copy), 1);
}
