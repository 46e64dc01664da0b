#include "platform/ComError.h"
#include "platform/Xml.h"

#include <gtest/gtest.h>

namespace {
// Each element is known by its id.
constexpr std::u16string_view c_document = uR"(
<FDT id='1' xmlns='x-schema:F.xml' xmlns:fdt='x-schema:D.xml' xmlns:other='x-schema:D.xml'>
  <Device id='2' fdt:tag='a'>
    <Channel id='3' fdt:id='x'/>
    <Channel id='4'><Channel id='5' tag='a' kind='k'/><fdt:Icon id='6'/></Channel>
  </Device>
  <Device id='7' tag='b'><Channel id='8'/><other:Icon id='9' state='s'/><Label id='10'>text</Label></Device>
</FDT>)";

std::string Ids(const std::vector<XmlNode>& nodes)
{
    std::string ids;
    for (const XmlNode& node : nodes) {
        if (!ids.empty()) ids += ' ';
        const XmlNode element = node.Kind() == XmlNode::Type::Attribute ? node.Parent() : node;
        if (element != node) ids += "@" + ToUtf8(node.Name()) + ":";
        ids += ToUtf8(element.AttributeValue(u"id").value_or(u"document"));
    }
    return ids;
}

struct Case
{
    const char16_t* from; // The id of the element, or "" for the document.
    const char16_t* path;
    const char* found;
};

TEST(XmlSelection, FindsNodesInDocumentOrder)
{
    const XmlDocument document = LoadXml(c_document).document;
    ASSERT_TRUE(document);
    for (const Case& c : {
             Case{u"", u"", "document"},
             Case{u"2", u".", "2"},
             Case{u"2", u"..", "1"},
             Case{u"2", u"Channel", "3 4"},
             Case{u"2", u"//Channel", "3 4 5 8"},
             Case{u"2", u".//Channel", "3 4 5"},
             Case{u"2", u"//Channel/Channel", "5"},
             Case{u"4", u"/FDT/Device", "2 7"},
             Case{u"", u"//Device/Channel[0]", "3 8"},
             Case{u"", u"//fdt:Icon", "6"},
             Case{u"", u"//@tag", "@tag:5 @tag:7"},
             Case{u"", u"//*[@tag='a']/@kind", "@kind:5"},
             Case{u"", u"(//Label|//Channel[not(@fdt:id)])", "4 5 8 10"},
         }) {
        const XmlNode from = *c.from ? document.SelectOne(u"//*[@id={}]", {c.from}) : XmlNode(document);
        EXPECT_EQ(Ids(from.Select(c.path)), c.found) << ToUtf8(c.path);
    }
}
} // namespace
