/*
 * These tests run CXMLUtilities and CXMLDocumentWriter on small documents held in string literals.
 * Reads are checked by the returned value, and changes by serialising the whole document
 * afterwards, so an unwanted side effect elsewhere in the tree also fails the test. Failure()
 * turns an exception into text such as "558 //@x", an error number followed by its detail. The
 * expectations separate what is ignored quietly, such as a path without a match, from what must
 * throw, such as a null node.
 */
#include "framework/base/XMLUtilities.h"

#include "framework/base/XMLDocumentWriter.h"
#include "tests/framework/Failure.h"

#include <gtest/gtest.h>

namespace {

// Drops the error part of the load result, so a mistake in a test's XML shows up only in the
// expectations that follow.
XmlDocument Load(std::u16string_view xml) { return LoadXml(xml).document; }

} // namespace

TEST(XMLUtilities, ReadsValuesOfNodesAndAttributes)
{
    const XmlDocument document = Load(u"<a b='1'><c xmlns:f='u' f:tag='first' tag='second'>text</c></a>");
    EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//@b"), u"1");
    // With an empty path, the node itself is read.
    EXPECT_EQ(CXMLUtilities::GetNodeValue(document.SelectOne(u"//c").FirstChild(), {}), u"text");
    // A path without a match gives an empty string by default. Passing true as the third argument
    // turns the same lookup into error 558 below.
    EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//@x"), u"");
    // An element has no value of its own, only its text child has. The variant is therefore null,
    // and asking for a string instead fails with "mismatch" below.
    EXPECT_EQ(CXMLUtilities::GetNodeValueVariant(document, u"//c").Type(), VT_NULL);
    // A name without a prefix also matches f:tag, which comes before tag in the element, so the
    // result is "first" and not "second".
    EXPECT_EQ(CXMLUtilities::GetAttributeValue(document, u"//c", u"tag"), u"first");
    EXPECT_EQ(CXMLUtilities::GetAttributeValue(document.SelectOne(u"//c"), {}, u"f:tag"), u"first");
    EXPECT_EQ(CXMLUtilities::GetAttributeValue(document, u"//c", u"x"), u"");
    EXPECT_TRUE(CXMLUtilities::HasNode(document, u"//c"));
    EXPECT_FALSE(CXMLUtilities::HasNode({}, u"//c"));

    EXPECT_EQ(Failure([&] { CXMLUtilities::GetNodeValue(document, u"//c"); }), "mismatch");
    EXPECT_EQ(Failure([&] { CXMLUtilities::GetNodeValue(document, u"//@x", true); }), "558 //@x");
    // A null context throws even though the node is not marked as required. HasNode accepts the
    // same null context and returns false.
    EXPECT_EQ(Failure([&] { CXMLUtilities::GetNodeValue({}, u"//@x"); }), "551 ");
    // Error 558 carries the path and means that no suitable element was found: //@b matches, but
    // it is an attribute. Error 545 carries the attribute name and means that the element lacks
    // it.
    EXPECT_EQ(Failure([&] { CXMLUtilities::GetAttributeValue(document, u"//@b", u"x", true); }), "558 //@b");
    EXPECT_EQ(Failure([&] { CXMLUtilities::GetAttributeValue(document, u"//c", u"x", true); }), "545 x");
}

TEST(XMLUtilities, ChangesAttributesAndElements)
{
    const struct
    {
        std::u16string_view before, after;
        std::function<void(const XmlDocument&)> change;
    } cases[] = {
        {u"<a b='1'/>", u"<a b=\"2\"/>", [](const auto& a) { CXMLUtilities::SetNodeValue(a, u"//@b", u"2"); }},
        {u"<a b='1'/>", u"<a b=\"1\"/>", [](const auto& a) { CXMLUtilities::SetNodeValue(a, u"//@x", u"2"); }},
        {u"<a b='1'/>", u"<a b=\"2\" f:c=\"4\"/>",
         [](const auto& a) {
             CXMLUtilities::SetAttributeValue(a, u"a", u"b", u"2");
             // The first call adds the missing attribute and the second overwrites it, so f:c
             // appears once, with the value 4.
             CXMLUtilities::SetAttributeValue(a, u"a", u"f:c", u"3");
             CXMLUtilities::SetAttributeValue(a, u"a", u"f:c", u"4");
             // No element matches x, so this call must leave the document alone.
             CXMLUtilities::SetAttributeValue(a, u"x", u"b", u"5");
         }},
        {u"<a b='1' c='2'/>", u"<a c=\"2\"/>",
         [](const auto& a) {
             CXMLUtilities::RemoveXMLAttribute(a.RootElement(), u"b");
             // Removing an absent attribute is allowed and changes nothing.
             CXMLUtilities::RemoveXMLAttribute(a.RootElement(), u"x");
         }},
        {u"<a><b/><c/></a>", u"<a><c/></a>",
         [](const auto& a) { CXMLUtilities::RemoveXMLElement(a.SelectOne(u"//b")); }},
        {u"<a><b/><c/></a>", u"<a><d/><c/></a>",
         [](const auto& a) { CXMLUtilities::ReplaceXMLElement(a.SelectOne(u"//b"), XmlNode::CreateElement(u"d")); }},
        {u"<a><b/></a>", u"<a><first/><b/><last/></a>",
         [](const auto& a) {
             CXMLUtilities::AddChildNode(a.RootElement(), XmlNode::CreateElement(u"first"),
                                         CXMLUtilities::Place::First);
             // Without a place, the new node goes after the existing children.
             CXMLUtilities::InsertNode(a, u"//a", XmlNode::CreateElement(u"last"));
         }},
        {u"<a/>", u"<a><first/></a>",
         [](const auto& a) {
             CXMLUtilities::AddChildNode(a.RootElement(), XmlNode::CreateElement(u"first"),
                                         CXMLUtilities::Place::First);
         }},
        {u"<a><f:b xmlns:f='u'/><c/><d/><c/></a>", u"<a><f:b xmlns:f=\"u\"/><c/><new/><d/><c/></a>",
         [](const auto& a) {
             // The new node lands after the first c, not the second, because the unlisted d stands
             // between them. The name b matches f:b, so prefixes do not count here either.
             constexpr std::u16string_view names[] = {u"b", u"c"};
             CXMLUtilities::AddChildNodeAfter(a.RootElement(), XmlNode::CreateElement(u"new"), names);
         }},
    };
    for (const auto& [before, after, change] : cases) {
        const XmlDocument document = Load(before);
        change(document);
        // The writer puts double quotes around attribute values, so the expected strings use them
        // although the input has single quotes.
        EXPECT_EQ(ToUtf8(document.ToXml()), ToUtf8(after));
    }
}

TEST(XMLUtilities, RejectsNullNodesAndNodesWithoutAParent)
{
    const XmlNode detached = XmlNode::CreateElement(u"a");
    EXPECT_EQ(Failure([&] { CXMLUtilities::RemoveXMLElement(detached); }), "551 ");
    EXPECT_EQ(Failure([&] { CXMLUtilities::ReplaceXMLElement(detached, XmlNode::CreateElement(u"b")); }), "551 ");
    EXPECT_EQ(Failure([&] { CXMLUtilities::RemoveXMLAttribute({}, u"b"); }), "551 ");
    EXPECT_EQ(Failure([&] { CXMLUtilities::SetAttributeValue({}, {}, u"b", u""); }), "551 ");
    EXPECT_EQ(Failure([&] { CXMLUtilities::CloneNode({}); }), "551 ");
    // InsertNode needs a match for its path. Unlike SetNodeValue, it throws when there is none.
    EXPECT_EQ(Failure([&] { CXMLUtilities::InsertNode(detached, u"//x", XmlNode::CreateElement(u"b")); }), "E_POINTER");
}

TEST(XMLUtilities, CopiesAnElementUnderANewName)
{
    const XmlDocument document =
        Load(u"<a xmlns='u'><StandardFunction id='1' x='2'><!--why--><b c='3'>text</b></StandardFunction></a>");
    const XmlNode copy = CXMLUtilities::CloneNode(document.SelectOne(u"//StandardFunction"), u"Function");
    // The copy belongs to no parent. The caller has to insert it where it is needed.
    EXPECT_FALSE(copy.Parent());
    EXPECT_EQ(ToUtf8(copy.ToXml()), "<Function xmlns=\"u\" id=\"1\" x=\"2\"><!--why--><b c=\"3\">text</b></Function>");
}

TEST(XMLDocumentWriter, WritesNestedElements)
{
    XmlDocument document = XmlDocument::CreateEmpty();
    CXMLDocumentWriter writer(document);
    EXPECT_EQ(Failure([&] { writer.SetAttribute(u"a", 1); }), "E_POINTER");
    writer.OpenElement(u"room", u"u");
    // The appended element becomes the current one, so the next attribute goes to lamp and not to
    // room.
    writer.AppendElement(u"lamp");
    writer.SetAttribute(u"watts", 40);
    writer.CloseElement();
    // Closing lamp made room current again. Its attributes can still be set after a child has been
    // written.
    writer.SetAttribute(u"name", u"hall");
    writer.CloseElement();
    // Two elements were opened, so this third call finds none to close and must do nothing.
    writer.CloseElement();
    EXPECT_EQ(Failure([&] { writer.SetAttribute(u"a", 1); }), "E_POINTER");
    EXPECT_EQ(ToUtf8(document.ToXml()), "<room xmlns=\"u\" name=\"hall\"><lamp watts=\"40\"/></room>");
}
