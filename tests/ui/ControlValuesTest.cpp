// Tests the validators of input fields and the choices of drop-down lists, without opening a window.
#include "platform/Xml.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/controls/ChoiceCollection.h"
#include "ui/framework/controls/ValidatorFactory.h"

#include <gtest/gtest.h>

namespace {

constexpr std::u16string_view c_good = u"good";

// Check() builds a small XML element for each case and has the factory create the validator from
// it, so a case covers both the reading of the attributes and the validation.
struct ValidatorTest : testing::Test
{
    ValidatorTest() { factory.SetTextResource(&texts); }

    // Returns c_good if `text` is valid, otherwise the error message. `owner` contains the XML attributes of the
    // validator's control.
    Text Check(std::u16string_view validator, std::u16string_view text, std::u16string_view owner = {}) const
    {
        // The validator text follows "type=" directly, so callers supply the quotes and can append
        // attributes. For example, 'numericRange' min='1' becomes <Validator type='numericRange'
        // min='1'/>.
        const XmlDocument element =
            LoadXml(u"<Control " + Text(owner) + u"><Validator type=" + Text(validator) + u"/></Control>").document;
        // The factory gets the Control element, not the Validator inside it, because the valueType
        // of the control also affects the result.
        const std::unique_ptr<IValidator> created = factory.CreateValidator(element.RootElement());
        if (!created) return u"no validator";
        // The error message is appended on success too. A validator that accepts a text but still
        // reports a message therefore does not yield c_good.
        return created->Validate(Variant(text)) ? Text(c_good) + created->GetErrorMessage()
                                                : created->GetErrorMessage();
    }

    // Declared before the factory, which receives a pointer to it. Members are destroyed in
    // reverse order, so the texts outlive the factory.
    const CTextProvider texts;
    CValidatorFactory factory;
};

} // namespace

TEST_F(ValidatorTest, ChecksNumbersByTypeRangeAndStep)
{
    constexpr std::u16string_view steps = u"'numericRange' min='1' max='10' step='3'", whole = u"'numericRange'",
                                  real = u"'numericRange_double' min='0.5' max='1.5'", uint32 = u"valueType='EUInt32'",
                                  notWhole = u"Input is not a valid whole number",
                                  notReal = u"Input is not a valid floating number";
    // The step counts from zero, not from the minimum: with min 1 and step 3, 9 is valid and 10 is
    // not, although 10 is 1 + 3 * 3. The range is inclusive, and a negative step is accepted. The
    // valueType decides about the sign: -1 passes as EInt32 and fails as EUInt32. A limit that is
    // not a number yields no validator at all, rather than one without limits.
    const struct
    {
        std::u16string_view validator, text, message, owner = {};
    } cases[] = {
        {steps, u"9", c_good},
        {steps, u"10", u"Input value must be divisible by 3"},
        {steps, u"0", u"Numeric value must be within 1 and 10"},
        {u"'numericRange' min='-10' max='10' step='-1'", u"-10", c_good},
        {whole, u"12 ", notWhole},
        {whole, u"", notWhole},
        {whole, u"-1", c_good, u"valueType='EInt32'"},
        {whole, u"-1", notWhole, uint32},
        {whole, u"18446744073709551615", c_good, uint32},
        {whole, u"18446744073709551615", notWhole},
        {real, u"1.5", c_good},
        {real, u"1.50001", u"Numeric value must be within 0.5 and 1.5"},
        {real, u"1,2", notReal},
        {u"'numericRange' min='one'", u"1", u"no validator"},
        {u"'dateRange'", u"1", u"no validator"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Check(each.validator, each.text, each.owner), each.message)
            << ToUtf8(each.validator) << " " << ToUtf8(each.text);
    EXPECT_FALSE(factory.CreateValidator(LoadXml(u"<Control/>").document.RootElement()));
}

TEST_F(ValidatorTest, UsesTheCustomFactoryForUnknownValidatorTypes)
{
    // One type plays both roles: the object on the stack is the factory, and the objects that it
    // creates are the validators. It returns null for types other than dateRange, which Check()
    // reports as "no validator" for 'other'.
    struct RejectingValidator final : IValidator, ICustomValidatorFactory
    {
        bool Validate(const VARIANT&) override { return false; }
        Text GetErrorMessage() const override { return u"custom"; }
        std::unique_ptr<IValidator> CreateValidator(const XmlNode& validator) override
        {
            return validator.AttributeValue(u"type") == Text(u"dateRange") ? std::make_unique<RejectingValidator>()
                                                                           : nullptr;
        }
    } custom;
    factory.SetCustomValidatorFactory(&custom);
    // Passing null does not remove the custom factory: the next check still gets its message.
    factory.SetCustomValidatorFactory(nullptr);
    EXPECT_EQ(Check(u"'dateRange'", u"1"), u"custom");
    EXPECT_EQ(Check(u"'numericRange'", u"1"), c_good);
    EXPECT_EQ(Check(u"'other'", u"1"), u"no validator");
}

TEST(ChoiceCollection, SelectsByTag)
{
    CChoiceCollection choices;
    EXPECT_TRUE(choices.GetSelectedChoice().IsEmpty());
    choices.AddChoice(CChoice(u"One", u"a"));
    choices.AddChoice(CChoice(u"Two", u"b"));
    // A tag may occur twice. The new choice is still added, at index 2, but SelectByTag() below
    // finds the first match, at index 1.
    EXPECT_EQ(choices.AddChoice(CChoice(u"Three", u"b")), 2);

    EXPECT_EQ(choices.SelectByTag(u"b"), 1);
    // Tags are case-sensitive. When nothing matches, TrySelectByTag() keeps the selection, whereas
    // SelectByTag() clears it, as the copy shows below.
    EXPECT_EQ(choices.TrySelectByTag(u"B"), -1);
    EXPECT_EQ(choices.GetSelectedChoice().GetCaption(), u"Two");
    CChoiceCollection copy = choices;
    EXPECT_EQ(copy.GetSelectedIndex(), 1);
    EXPECT_EQ(copy.SelectByTag(u"B"), -1);
    EXPECT_TRUE(copy.GetSelectedChoice().IsEmpty());
    EXPECT_EQ(copy, choices); // The comparison ignores the selection.
    copy.SelectIndex(3);
    EXPECT_EQ(copy.GetSelectedIndex(), -1);
    // Unlike SelectIndex(), which turns an index out of range into -1, this keeps the 3. No choice
    // is there yet, but the one added next gets index 3 and is then selected.
    copy.SetSelectedIndex(3);
    EXPECT_TRUE(copy.GetSelectedChoice().IsEmpty());
    copy.AddChoice(CChoice(u"", u""));
    EXPECT_NE(copy, choices);
    EXPECT_FALSE(copy.GetSelectedChoice().IsEmpty());
}
