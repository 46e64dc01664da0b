/*
 * Checks which nodes the paths given to Select() and SelectOne() find in one small document whose
 * elements carry the ids 1 to 11. The table-driven tests pass rows of start node, path and
 * expected ids to Check(), which looks up the start node, runs the path and compares the text that
 * Describe() makes of the result. Other tests call Select() directly to start from attributes or
 * detached nodes, to fill placeholders with values, or to see that malformed paths throw.
 */
#include "platform/ComError.h"
#include "platform/Xml.h"

#include <gtest/gtest.h>

namespace {
// The tests identify the elements by their ids. The prefixes "fdt" and "d" both stand for the namespace x-schema:D.xml.
constexpr std::u16string_view c_document = uR"(
<FDT id='1' xmlns='x-schema:F.xml' xmlns:fdt='x-schema:D.xml' xmlns:d='x-schema:D.xml'>
  <Device id='2' fdt:tag='a'>
    <Channel id='3' fdt:id='x'/>
    <Channel id='4'>
      <Channel id='5' tag='a' kind='k'/>
      <fdt:Icon id='6'/>
    </Channel>
  </Device>
  <Device id='7' tag='b'>
    <Channel id='8'/>
    <d:Icon id='9' tag="it's"/>
    <Label id='10'>text</Label>
  </Device>
</FDT>)";

// Builds a new tree on each call, so a test can declare prefixes or remove nodes without changing
// the input of another test.
XmlDocument Document()
{
    const XmlDocument document = LoadXml(c_document).document;
    // CreateElement() receives no URI here, so the new element is in no namespace, despite its prefix.
    XmlNode created = document.RootElement().Append(XmlNode::CreateElement(u"fdt:Made"));
    // Describe() needs this id. Without it, the element would be listed as "document".
    created.SetAttribute(u"id", u"11");
    created.SetAttribute(u"fdt:x", u"1");
    return document;
}

// Lists the nodes by their ids: "2" is element 2, and "@tag:5" is the attribute "tag" of element 5.
std::string Describe(const std::vector<XmlNode>& nodes)
{
    std::string text;
    for (const XmlNode& node : nodes) {
        if (!text.empty()) text += ' ';
        const bool isAttribute = node.Kind() == XmlNode::Type::Attribute;
        if (isAttribute) text += "@" + ToUtf8(node.Name()) + ":";
        // An attribute is identified by the id of its parent element. A node without an id, such
        // as the document itself, becomes "document".
        text += ToUtf8((isAttribute ? node.Parent() : node).AttributeValue(u"id").value_or(u"document"));
    }
    return text;
}

struct Case
{
    int from; // The id of the element that the path starts from, or 0 for the document.
    std::u16string_view path;
    // The ids in document order, separated by single spaces, or an empty text if the path finds
    // nothing.
    std::string_view expected;
};

// Checks the nodes that Select() returns. SelectOne() must return the first of them.
void Check(const XmlDocument& document, std::initializer_list<Case> cases)
{
    for (const Case& c : cases) {
        const Text id = FromUtf8(std::to_string(c.from));
        const XmlNode from = c.from ? document.SelectOne(u"//*[@id={}]", {id}) : XmlNode(document);
        EXPECT_EQ(Describe(from.Select(c.path)), c.expected) << ToUtf8(c.path) << " from " << c.from;

        const XmlNode first = from.SelectOne(c.path);
        // An empty node from SelectOne() becomes an empty list, which matches an empty
        // expectation. If `expected` contains no space, find() returns npos and substr() keeps the
        // whole text.
        EXPECT_EQ(Describe(first ? std::vector{first} : std::vector<XmlNode>()),
                  c.expected.substr(0, c.expected.find(' ')));
    }
}

TEST(XmlSelection, FindsEachNodeOnceInDocumentOrder)
{
    // An empty path yields the start node, and a leading slash leaves the start node for the top
    // of the tree. Channels 3 and 4 share parent 2, so "//Channel/.." lists 2 only once. "//.."
    // also lists 10, because the text inside element 10 has it as parent. "//@*" leaves out the
    // xmlns declarations, and "@tag" does not match "fdt:tag".
    Check(Document(), {
                          {0, u"", "document"},
                          {5, u"", "5"},
                          {2, u".", "2"},
                          {2, u"..", "1"},
                          {2, u"@fdt:tag", "@fdt:tag:2"},
                          {2, u"Channel", "3 4"},
                          {2, u"Channel/@id", "@id:3 @id:4"},
                          {1, u"./Device/Channel", "3 4 8"},
                          {5, u"./@tag", "@tag:5"},
                          {1, u"./Device/@tag", "@tag:7"},
                          {1, u"./*/@tag", "@tag:7"},
                          {5, u"../@id", "@id:4"},
                          {2, u".//Channel", "3 4 5"},
                          {2, u".//Channel/Channel", "5"},
                          {2, u".//Channel/@id", "@id:3 @id:4 @id:5"},
                          {2, u".//@tag", "@tag:5"},
                          {5, u"/FDT/Device", "2 7"},
                          {5, u"/FDT/@id", "@id:1"},
                          {5, u"/FDT/*/@tag", "@tag:7"},
                          {0, u"/Device", ""},
                          {0, u"/FDT/Device//Channel", "3 4 5 8"},
                          {5, u"//Device/Channel", "3 4 8"},
                          {0, u"//Device/Channel/@id", "@id:3 @id:4 @id:8"},
                          {0, u"//Channel/*/@tag", "@tag:5"},
                          {8, u"//@tag", "@tag:5 @tag:7 @tag:9"},
                          {0, u"//@*",
                           "@id:1 @id:2 @fdt:tag:2 @id:3 @fdt:id:3 @id:4 @id:5 @tag:5 @kind:5 @id:6 @id:7 "
                           "@tag:7 @id:8 @id:9 @tag:9 @id:10 @id:11 @fdt:x:11"},
                          {0, u"//*/*", "2 3 4 5 6 7 8 9 10 11"},
                          {0, u"//Channel/..", "2 4 7"},
                          {2, u"Channel/..", "2"},
                          {0, u"//..", "document 1 2 4 7 10"},
                      });
}

TEST(XmlSelection, PredicatesFilterAStep)
{
    // Indexes start at 0 and count within each parent: "//Channel[0]" finds 3 in element 2, 5 in
    // element 4 and 8 in element 7. Predicates apply from left to right, so in "[not(@fdt:id)][0]"
    // the index counts only what the first predicate has left. In element 2 that removes 3 and
    // makes 4 the first.
    Check(Document(), {
                          {0, u"//Device/Channel[0]", "3 8"},
                          {0, u"//Device/Channel[1]", "4"},
                          {0, u"//Channel[0]", "3 5 8"},
                          {0, u"//Device/Channel[@id='4']", "4"},
                          {0, u"//Channel[@id='5']/@kind", "@kind:5"},
                          {0, u"//*[@tag='a']", "5"},
                          {0, u"//*[@tag='a']/@kind", "@kind:5"},
                          {0, u"/FDT/Device[@tag='b']/Label", "10"},
                          {0, u"/FDT/Device[@id='2']/Channel[@id='4']/Channel", "5"},
                          {2, u".//Channel[@tag]", "5"},
                          {2, u".//Channel[@tag='a' and @kind='k']", "5"},
                          {2, u".//Channel[@tag='a' and @kind='x']", ""},
                          {0, u"//Channel[not(@fdt:id)]", "4 5 8"},
                          {2, u".//Channel[not(@fdt:id)]", "4 5"},
                          {2, u".//Channel[not(Channel)]", "3 5"},
                          {2, u".//Channel[Channel/@tag='a']", "4"},
                          {0, u"//Device[Label='text']", "7"},
                          {0, u"//Channel[not(@fdt:id)][0]", "4 5 8"},
                      });
}

TEST(XmlSelection, UnionsContainEachNodeOnce)
{
    // The result follows the document, not the order of the alternatives: Icon 6 comes last
    // although its path comes first. Channel 5 matches both sides of the last path but is listed
    // once.
    Check(Document(), {
                          {7, u"(Label|Channel|Icon)", "8 10"},
                          {0, u"(//Label|//Channel/Channel)", "5 10"},
                          {2, u"(.//fdt:Icon|.//Channel)", "3 4 5 6"},
                          {0, u"/FDT/Device/Label|/FDT/Device/Channel", "3 4 8 10"},
                          {0, u"//Channel|//Channel[@tag]", "3 4 5 8"},
                      });
}

TEST(XmlSelection, ComparesDeclaredPrefixesByNamespaceAndOthersByText)
{
    XmlDocument document = Document();
    Check(document, {
                        {0, u"//Icon", ""},
                        {0, u"//fdt:Icon", "6"},
                        {0, u"//d:Icon", "9"},
                        {0, u"/FDT/fdt:Made", "11"},
                        {0, u"//@fdt:tag", "@fdt:tag:2"},
                    });
    // From here on, "fdt" in a path means the namespace, so it also finds element 9, which is
    // written with the prefix "d". The undeclared "d" is still compared as text and finds only 9.
    // Element 11 has no namespace, yet its prefixed name still matches.
    document.DeclarePrefixes({{u"fdt", u"x-schema:D.xml"}, {u"f", u"x-schema:F.xml"}});
    Check(document, {
                        {0, u"//fdt:Icon", "6 9"},
                        {0, u"//d:Icon", "9"},
                        {0, u"/FDT/fdt:Made/@fdt:x", "@fdt:x:11"},
                        {0, u"/f:FDT/f:Device|/FDT/Device", "2 7"},
                        {0, u"//f:Channel[@fdt:id='x']", "3"},
                        {0, u"//fdt:Channel", ""},
                    });

    // The declared prefixes must work in cloned and removed nodes, too.
    const XmlNode device = document.SelectOne(u"//Device");
    EXPECT_EQ(Describe(device.Clone().Select(u".//f:Channel")), "3 4 5");
    device.Remove();
    EXPECT_EQ(Describe(device.Select(u".//f:Channel")), "3 4 5");
}

TEST(XmlSelection, CanStartFromAttributesAndFromDetachedNodes)
{
    const XmlDocument document = Document();
    const XmlNode attribute = document.SelectOne(u"//@kind");
    EXPECT_EQ(Describe(attribute.Select(u"..")), "5");
    EXPECT_EQ(Describe(attribute.Select(u"../@tag")), "@tag:5");
    // An absolute path searches the whole document, even from an attribute.
    EXPECT_EQ(Describe(attribute.Select(u"//Label")), "10");

    const XmlNode device = document.SelectOne(u"//Device").Clone();
    // A clone has no document above it, so absolute paths start just above the clone and can match
    // the clone itself, here Device 2.
    EXPECT_EQ(Describe(device.Select(u"//Device|//Channel")), "2 3 4 5");
    EXPECT_EQ(Describe(device.Select(u"/Device/Channel")), "3 4");
}

TEST(XmlSelection, ValuesCannotChangeThePath)
{
    const XmlDocument document = Document();
    // The apostrophe would end a quoted literal, but as a placeholder value it is compared as it
    // is.
    EXPECT_EQ(Describe(document.Select(u"//*[@tag={}]", {u"it's"})), "9");
    // The view has six characters, including two NULs at the end, which do not take part in the
    // comparison.
    EXPECT_EQ(Describe(document.Select(u"//*[@tag={}]", {std::u16string_view(u"it's\0\0", 6)})), "9");
    EXPECT_EQ(Describe(document.Select(u"//*[@tag={} and @kind={}]", {u"a", u"k"})), "5");
    // The whole text is one value, and no Channel has such an id. It must not become a second
    // condition that finds Channel 3.
    EXPECT_EQ(Describe(document.Select(u"//Channel[@id={}]", {u"' or @id='3"})), "");
    // The number of values must equal the number of placeholders. Both too few and too many throw.
    EXPECT_THROW(document.Select(u"//*[@tag={}]"), ComError);
    EXPECT_THROW(document.Select(u"//*[@tag='a']", {u"a"}), ComError);
}

TEST(XmlSelection, MalformedPathsThrow)
{
    const XmlDocument document = Document();
    // These include unclosed brackets and quotes, missing steps, a negative index, a function
    // outside a predicate, and the XPath syntax for axes and variables. An empty result instead of
    // an exception would make a mistyped path look like one without matches.
    for (const std::u16string_view path :
         {u"/",       u"//",       u"a/",       u"a[",   u"a]",    u"a[]", u"a[@b='c]", u"a[@b='o'clock']",
          u"a[@b=c]", u"a[-1]",    u"a b",      u"1a",   u"a:b:c", u"a|",  u"(a",       u"a)",
          u"not(a)",  u"a[not(b]", u"a[b and]", u"a::b", u"@",     u"$a"}) {
        EXPECT_THROW(document.Select(path), ComError) << ToUtf8(path);
    }
}
} // namespace
