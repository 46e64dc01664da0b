#include "platform/Xml.h"

#include "platform/ComError.h"

#include <gtest/gtest.h>

namespace {
XmlDocument Load(std::u16string_view text)
{
    XmlLoad load = LoadXml(text);
    if (!load) ADD_FAILURE() << ToUtf8(load.error.reason);
    return load.document;
}

TEST(Xml, WritesWhatItLoaded)
{
    for (const Text text : {
             u"<a/>",
             u"<?xml version=\"1.0\"?><!--c--><a/>",
             u"<a x=\"1\" xmlns:p=\"u\" p:y=\"&amp;&lt;'&quot;&#10;&#9;&#13;\"><p:b>1 &lt; 2 \u00E4\U0001F600</p:b><?i "
             u"j?></a>",
             u"<a><![CDATA[<b>]]>c</a>",
         }) {
        EXPECT_EQ(ToUtf8(Load(text).Xml()), ToUtf8(text));
    }
}

TEST(Xml, NodesLiveAsLongAsAnyHandle)
{
    XmlNode inner = Load(u"<a><b><c x='1'/></b></a>").SelectOne(u"//c");
    EXPECT_EQ(inner.Document().Xml(), u"<a><b><c x=\"1\"/></b></a>");

    XmlNode b = inner.Parent();
    b.Remove();
    EXPECT_FALSE(inner.Document());
    b = {};
    EXPECT_EQ(inner.Parent().Xml(), u"<b><c x=\"1\"/></b>");

    XmlDocument other = Load(u"<d/>");
    other.Root().Append(inner.Parent());
    other = {};
    EXPECT_EQ(inner.Document().Xml(), u"<d><b><c x=\"1\"/></b></d>");
}

TEST(Xml, ElementsMadeByNameGetTheirUriAtTheNextLoad)
{
    XmlDocument document = Load(u"<F xmlns='x-schema:F.xml' xmlns:fdt='x-schema:D.xml'/>");
    XmlNode made = document.Root().Append(XmlNode::Element(u"fdt:X"));
    EXPECT_EQ(made.Uri(), u"");
    EXPECT_EQ(document.SelectOne(u"/F/fdt:X"), made);
    document.DeclarePrefixes({{u"fdt", u"x-schema:D.xml"}});
    EXPECT_EQ(document.SelectOne(u"/F/fdt:X"), made);
    EXPECT_EQ(made.Xml(), u"<fdt:X xmlns:fdt=\"x-schema:D.xml\"/>");
    EXPECT_EQ(Load(document.Xml()).Root().FirstChild().Uri(), u"x-schema:D.xml");
}
} // namespace
