/*
 * Tests a comparison that looks at the attributes of two XML trees and where they occur, not at
 * the documents as a whole. Order, text between elements and elements without attributes make no
 * difference. Each case is a pair of documents with the expected result.
 */
#include "framework/base/XMLComparer.h"

#include "tests/framework/Failure.h"

#include <gtest/gtest.h>

TEST(XMLComparer, ComparesAttributesInAnyOrder)
{
    // The number of equal elements counts, and so does the path to an attribute: x below a/b
    // differs from x below c/b. Namespace declarations are ignored, but the prefix of an attribute
    // is not.
    const struct
    {
        std::u16string_view first, second;
        bool areEqual;
    } cases[] = {
        {u"<a x='1' y='2'/>", u"<a y='2' x='1'/>", true},
        {u"<r><a x='1'/><b/></r>", u"<r><b/>text<a x='1'/></r>", true},
        {u"<r><b/></r>", u"<r/>", true},
        {u"<r><a x='1'/></r>", u"<s><a x='1'/></s>", true}, // The root's name matters only if the root has attributes.
        {u"<r x='1'/>", u"<s x='1'/>", false},
        {u"<r><a x='1'/></r>", u"<r><a x='1'/><a x='1'/></r>", false},
        {u"<r><a x='1'/><a x='2'/></r>", u"<r><a x='1'/><a x='1'/></r>", false},
        {u"<r><a><b x='1'/></a></r>", u"<r><c><b x='1'/></c></r>", false},
        {u"<r><a><b x='1'/></a></r>", u"<r><a/><b x='1'/></r>", false},
        {u"<a xmlns:p='u' p:x='1' myxmlnsflag='1'/>", u"<a xmlns:p='v' p:x='1'/>", true},
        {u"<a xmlns:p='u' p:x='1'/>", u"<a xmlns:q='u' q:x='1'/>", false},
        {u"<a x='1'/>", u"<a x='1 '/>", false},
    };
    for (const auto& [first, second, areEqual] : cases) {
        const XmlDocument left = LoadXml(first).document, right = LoadXml(second).document;
        EXPECT_EQ(CXMLComparer::Compare(left.RootElement(), right.RootElement()), areEqual)
            << ToUtf8(first) << ToUtf8(second);
    }
    // An empty node is an error and not merely unequal.
    EXPECT_EQ(Failure([] { CXMLComparer::Compare(XmlNode::CreateElement(u"a"), {}); }), "E_POINTER");
}
