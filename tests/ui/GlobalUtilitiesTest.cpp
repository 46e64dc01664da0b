/*
 * Checks the helpers that read and change XML nodes, convert text to numbers and round, and the
 * scope guard for a flag. The XML steps build on each other: one document is changed in turn, and
 * its text is compared after the attributes are set and again after its children are replaced.
 */
#include "ui/framework/views/GlobalUtilities.h"
#include "platform/ComError.h"
#include "ui/framework/views/AutoFlag.h"

#include <gtest/gtest.h>

using namespace CGlobalUtilities;

TEST(GlobalUtilities, ReadAndWriteXml)
{
    const XmlDocument document = CGlobalUtilities::LoadXml(u"<a x='1'><b/>text</a>");
    EXPECT_FALSE(CGlobalUtilities::LoadXml(u"<a>"));
    EXPECT_EQ(GetNodeValue(document, u"//@x", u"-"), u"1");
    EXPECT_EQ(GetNodeValue(document, u"//@y", u"-"), u"-");
    EXPECT_THROW(GetNodeValue(document, u"/a", u"-"), ComError); // An element has no value.
    EXPECT_THROW(GetNodeValue(XmlNode(), u"/a", u"-"), ComError);

    EXPECT_TRUE(SetNodeValue(document, u"//@x", u"2"));
    // A missing attribute is not created here, whereas SetAttributeValue() below adds y to the
    // element b.
    EXPECT_FALSE(SetNodeValue(document, u"//@y", u"2"));
    EXPECT_TRUE(SetAttributeValue(document, u"/a/b", u"y", u"3"));
    EXPECT_TRUE(SetAttributeValue(document.RootElement(), u"", u"z", u"4"));
    EXPECT_FALSE(SetAttributeValue(document, u"/c", u"y", u"3"));
    EXPECT_FALSE(SetAttributeValue(XmlNode(), u"", u"y", u"3"));
    EXPECT_EQ(document.ToXml(), u"<a x=\"2\" z=\"4\"><b y=\"3\"/>text</a>");

    const XmlDocument source = CGlobalUtilities::LoadXml(u"<s><c/>more</s>");
    // Copies the children, since the source still has them afterwards. The attributes of the
    // target remain.
    ReplaceChildren(document.RootElement(), source.RootElement());
    EXPECT_EQ(document.ToXml(), u"<a x=\"2\" z=\"4\"><c/>more</a>");
    EXPECT_EQ(source.ToXml(), u"<s><c/>more</s>");
}

TEST(GlobalUtilities, ReadAndRoundNumbers)
{
    // Reading skips leading blanks and stops at the first character that is not a digit. A value
    // of -1 wraps around to the largest 32-bit number, and one that is too large is limited to it.
    EXPECT_EQ(ToULong(u" 12abc"), 12u);
    EXPECT_EQ(ToULong(u"abc"), 0u);
    EXPECT_EQ(ToULong(u"-1"), 4294967295u);
    EXPECT_EQ(ToULong(u"99999999999"), 4294967295u);
    // Halves are rounded away from zero, so 2.5 gives 3 and -2.5 gives -3.
    EXPECT_EQ(RoundToDecimalPlaces(2.5, 0), 3);
    EXPECT_EQ(RoundToDecimalPlaces(-2.5, 0), -3);
    EXPECT_EQ(RoundToDecimalPlaces(1.234, 2), 1.23);
}

TEST(AutoFlag, IsClearedAtTheEndOfANestedScope)
{
    bool flag = false;
    // Both guards refer to the same variable. The end of the inner one clears it instead of
    // restoring the earlier value, so the outer guard also reports false while it still exists.
    const CAutoFlag outer(flag);
    {
        const CAutoFlag inner(flag);
        EXPECT_TRUE(inner.IsSet());
    }
    EXPECT_FALSE(outer.IsSet());
}
