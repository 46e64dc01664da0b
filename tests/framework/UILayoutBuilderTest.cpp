/*
 * Checks the XML that CUILayoutBuilder produces by comparing it with exact text, including the
 * attribute order. The builder works with a current view, which receives new controls, and a last
 * control, which SetGroupType() and SetOverwriteSize() change. The first test follows these
 * through two builders that share one document; the second calls the static functions on an
 * element outside any layout.
 */
#include "framework/frame/UILayoutBuilder.h"

#include "tests/framework/Failure.h"

#include <gtest/gtest.h>

TEST(UILayoutBuilder, WritesViewsAndControls)
{
    CUILayoutBuilder layout(XmlDocument::CreateEmpty());
    EXPECT_EQ(ToUtf8(layout.GetXML()), "<UILayoutDescription/>");
    // A control needs a view, so adding one before AddGenericView() fails.
    EXPECT_EQ(Failure([&] { layout.AddButtonControl(1, u"", u""); }), "E_POINTER");
    EXPECT_FALSE(layout.SetGroupType(1));
    // Without a control this has no effect: the XML expected below shows no trace of the size 1 x
    // 1.
    layout.SetOverwriteSize(1, 1);

    // False and 0 mean "not set" in these calls. The expected XML has no autoSizeLables,
    // helpContextId or stringLength, and the height 0 leaves only controlWidth.
    layout.AddGenericView(1, UILayoutManager::SingleColumn, false, 0);
    layout.AddTextControl(7, u"t", u"L", 0);
    layout.SetOverwriteSize(400, 0);
    EXPECT_TRUE(layout.SetGroupType(1));
    EXPECT_EQ(ToUtf8(layout.GetXML()),
              "<UILayoutDescription><ApplicationArea><GenericView layoutManager=\"SingleColumnLayout\" viewId=\"1\">"
              "<FdtTextControl controlId=\"7\" label=\"L\" tag=\"t\" groupType=\"1\">"
              "<OverwriteSize controlWidth=\"400\"/></FdtTextControl>"
              "</GenericView></ApplicationArea></UILayoutDescription>");

    // Continues in the same document, whose existing view stays in place. The current view and
    // last control belong to each builder, so `second` starts without either.
    CUILayoutBuilder second(layout.AddTextControl(8, u"", u"", 12).Document());
    // 3000000000 is more than the largest signed 32-bit number, 2147483647, so it must be written
    // as unsigned.
    second.AddGenericView(2, UILayoutManager::KeepPositions, true, 3000000000);
    EXPECT_FALSE(second.SetGroupType(2)); // Fails, because `second` has not added a control yet.
    second.AddStaticTextControl(1, u"", u"S");
    second.AddGenericView(3, UILayoutManager{2}, false, 0);
    // Adding a view does not reset the last control.
    EXPECT_TRUE(second.SetGroupType(2)); // Changes the control that was added last, which is "S" in view 2.
    second.AddButtonControl(2, u"", u"B");
    second.AddCaptionControl(3, u"C");
    const std::string xml = ToUtf8(second.GetXML());
    // Skips the part that was already compared above, and starts at the control with id 8.
    EXPECT_EQ(xml.substr(xml.find("<FdtTextControl controlId=\"8\"")),
              "<FdtTextControl controlId=\"8\" label=\"\" tag=\"\" stringLength=\"12\"/></GenericView>"
              "<GenericView layoutManager=\"DummyLayout\" autoSizeLables=\"1\" helpContextId=\"3000000000\" "
              "viewId=\"2\"><FdtStaticTextControl controlId=\"1\" label=\"S\" groupType=\"2\"/></GenericView>"
              "<GenericView layoutManager=\"SingleColumnLayout\" viewId=\"3\">"
              "<FdtButtonControl controlId=\"2\" label=\"B\" tag=\"\"/><FdtCaptionControl controlId=\"3\" label=\"C\"/>"
              "</GenericView></ApplicationArea></UILayoutDescription>");
}

TEST(UILayoutBuilder, AddsValidatorsAndChoicesToAnyControlElement)
{
    const XmlNode control = XmlNode::CreateElement(u"Control");
    // Does not appear in the result, because the next call replaces it: a control has one
    // validator. Choices, in contrast, are collected in one ChoiceCollection in the order of the
    // calls.
    CUILayoutBuilder::AddValidator(control, UIValidatorType::IntegerRange, u"0", u"1");
    CUILayoutBuilder::AddValidator(control, UIValidatorType::DoubleRange, u"0.5", u"");
    CUILayoutBuilder::AddChoiceCollection(control, u"On", u"1");
    CUILayoutBuilder::AddChoiceCollection(control, u"Off", u"0");
    // 2147483648 is 2^31, the top bit of a 32-bit value, and must not turn negative in the text.
    CUILayoutBuilder::AddBitEnumeratorList(control, u"Bit", 2147483648, u"Tip", u"");
    EXPECT_EQ(
        ToUtf8(control.ToXml()),
        "<Control><Validator type=\"numericRange_double\" min=\"0.5\" max=\"\"/>"
        "<ChoiceCollection><Choice caption=\"On\" tag=\"1\"/><Choice caption=\"Off\" tag=\"0\"/></ChoiceCollection>"
        "<BitEnumeratorList><BitEnumerator label=\"Bit\" value=\"2147483648\" tooltip=\"Tip\" status=\"\"/>"
        "</BitEnumeratorList></Control>");
    EXPECT_EQ(Failure([] { CUILayoutBuilder::AddChoiceCollection({}, u"", u""); }), "E_POINTER");
}
