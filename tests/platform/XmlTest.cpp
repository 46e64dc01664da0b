/*
 * Tests how XML text is loaded into a tree of nodes, read, changed and written back. Most checks
 * load a short text with Load(), act on its nodes and compare the output of ToXml(). The nodes are
 * handles that share a tree, so further tests check that one handle keeps the whole tree alive,
 * even after its part has moved to another document. The last two tests use and release such
 * handles from several threads.
 */
#include "platform/Xml.h"

#include "platform/ComError.h"

#include <gtest/gtest.h>

#include <thread>

namespace {
using Type = XmlNode::Type;

XmlDocument Load(std::u16string_view text)
{
    XmlLoadResult load = LoadXml(text);
    // This failure does not end the test, so the caller still receives the document of the failed
    // load.
    if (!load) ADD_FAILURE() << ToUtf8(load.error.reason) << " in " << ToUtf8(text);
    return load.document;
}

std::string ToUtf8Xml(const XmlNode& node) { return ToUtf8(node.ToXml()); }

TEST(ToXml, WritesDocumentsAsTheyWereLoaded)
{
    for (const std::string text : {
             "<a/>",
             "<?xml version=\"1.0\"?><!--c--><?i j?><a/>",
             "<a x=\"1\" xmlns:p=\"u\" p:y=\"&amp;&lt;'&quot;&#10;&#9;&#13;\" xmlns=\"v\"><p:b>1 &lt; 2 "
             "\u00E4\U0001F600</p:b></a>",
             "<a><![CDATA[<b>]]>c<b>&amp;</b></a>",
         }) {
        // Line breaks and tabs in the attribute must come back as character references, because a
        // parser turns the raw characters into spaces.
        EXPECT_EQ(ToUtf8Xml(Load(FromUtf8(text))), text);
    }
    // Not everything survives: the byte order mark, the encoding, the whitespace between elements
    // and the kind of quotes are lost, and an empty element is shortened to one tag.
    EXPECT_EQ(ToUtf8Xml(Load(u"\uFEFF<?xml version='1.0' encoding='UTF-16'?>\n<a>\t<b c='1'></b>\n</a>")),
              "<?xml version=\"1.0\"?><a><b c=\"1\"/></a>");
}

TEST(XmlNode, ProvidesItsNameValueAndRelatives)
{
    const XmlDocument document = Load(u"<f:a xmlns:f='u' x='1' f:y='2'>t<b>u</b><!--c--></f:a>");
    const XmlNode a = document.RootElement();
    EXPECT_EQ(a.Name(), u"f:a");
    EXPECT_EQ(a.LocalName(), u"a");
    EXPECT_EQ(a.NamespaceUri(), u"u");
    EXPECT_EQ(a.Value(), std::nullopt);
    // The text of the child element is included, but the comment is not.
    EXPECT_EQ(a.InnerText(), u"tu");
    EXPECT_EQ(a.FirstChild().Kind(), Type::TextNode);
    EXPECT_EQ(a.FirstChild().Value(), u"t");
    EXPECT_EQ(a.FirstChild().NextSibling().Name(), u"b");
    EXPECT_EQ(a.Children().size(), 3u);
    // Namespace declarations count as attributes here.
    EXPECT_EQ(a.Attributes().at(0).Name(), u"xmlns:f");
    EXPECT_EQ(a.AttributeValue(u"f:y"), u"2");
    EXPECT_EQ(a.AttributeValue(u"y"), std::nullopt);
    EXPECT_EQ(a.Attribute(u"x").Parent(), a);
    EXPECT_EQ(a.Parent(), document);
    EXPECT_EQ(a.Document(), document);
    EXPECT_FALSE(document.Document());
    EXPECT_FALSE(a.Attribute(u"z"));
    // A missing attribute is an empty node, which can be tested like a bool but throws when its
    // value is read.
    EXPECT_THROW(a.Attribute(u"z").Value(), ComError);
    // Each URI is listed once, in order of appearance, even if no name uses its prefix, as with
    // 'U'.
    EXPECT_EQ(Load(u"<a xmlns='u'><b xmlns='v' xmlns:f='U'/><c xmlns='u'/></a>").NamespaceUris(),
              (std::vector<Text>{u"u", u"v", u"U"}));
}

TEST(XmlNode, ItsAttributesAndChildrenCanBeChanged)
{
    const XmlDocument document = Load(u"<a x='1' y='2'>t<b/><c/></a>");
    XmlNode a = document.RootElement();
    a.SetAttribute(u"z", u"3");
    // Characters that XML does not allow are dropped: the control character, U+FFFF and the lone
    // surrogate. The line break stays, and the attribute keeps its place before `z`.
    a.SetAttribute(u"x", u"4\u0001\uFFFF\xD800\n");
    a.RemoveAttribute(u"y");
    // Removing an attribute that does not exist does nothing.
    a.RemoveAttribute(u"missing");
    EXPECT_EQ(ToUtf8Xml(a), "<a x=\"4&#10;\" z=\"3\">t<b/><c/></a>");

    a.SetAttribute(u"z", std::u16string_view(u"3\0rest", 6)); // Devices pad their strings with NULs.
    // The value ends at the first NUL, so the characters after it are dropped too.
    EXPECT_EQ(a.AttributeValue(u"z"), u"3");

    const XmlNode b = a.SelectOne(u"b");
    const XmlNode c = a.SelectOne(u"c");
    // Inserting a node that is already in the tree moves it, so `c` now comes before `b`.
    a.InsertBefore(c, b);
    a.Append(XmlNode::CreateTextNode(u"<"));
    EXPECT_EQ(ToUtf8Xml(a), "<a x=\"4&#10;\" z=\"3\">t<c/><b/>&lt;</a>");
    b.Parent().Replace(XmlNode::CreateElement(u"d"), b);
    EXPECT_FALSE(b.Parent());
    // Append() returns the appended node, so the text goes into `b` and not into `a`.
    a.Append(b).SetText(u"u");
    c.Remove();
    EXPECT_EQ(ToUtf8Xml(a), "<a x=\"4&#10;\" z=\"3\">t<d/>&lt;<b>u</b></a>");
    // Replaces all children, and an empty text leaves none. `b` is only detached and keeps its
    // content, as the last check shows.
    a.SetText(u"");
    EXPECT_EQ(ToUtf8Xml(a), "<a x=\"4&#10;\" z=\"3\"/>");
    EXPECT_EQ(ToUtf8Xml(b), "<b>u</b>");
}

TEST(XmlNode, RejectsInvalidNamesAndPositions)
{
    XmlDocument document = Load(u"<a><b/></a>");
    XmlNode a = document.RootElement();
    XmlNode b = a.FirstChild();
    for (const std::u16string_view name : {u"", u"1", u"a b", u"a:b:c", u"a>", u":a"}) {
        EXPECT_THROW(XmlNode::CreateElement(name), ComError) << ToUtf8(name);
        EXPECT_THROW(a.SetAttribute(name, u""), ComError) << ToUtf8(name);
    }
    // A node cannot be put into its own descendant, as this would make a cycle.
    EXPECT_THROW(b.Append(a), ComError);
    // A document can have only one root element and no text beside it.
    EXPECT_THROW(document.Append(XmlNode::CreateElement(u"c")), ComError);
    EXPECT_THROW(document.Append(XmlNode::CreateTextNode(u"c")), ComError);
    EXPECT_THROW(a.Append({}), ComError);
    EXPECT_THROW(a.InsertBefore(XmlNode::CreateElement(u"c"), a), ComError);
    // The rejected calls must leave the tree as it was.
    EXPECT_EQ(ToUtf8Xml(document), "<a><b/></a>");

    // The replacement lies inside the node that it replaces, so it has to leave `a` first.
    document.Replace(b, a);
    EXPECT_EQ(ToUtf8Xml(document), "<b/>");
}

TEST(XmlNode, KeepsItsWholeTreeAlive)
{
    // The temporary document handle ends with this statement. From then on, only `inner` holds the
    // tree.
    XmlNode inner = Load(u"<a><b><c x='1'/></b></a>").SelectOne(u"//@x").Parent();
    EXPECT_EQ(ToUtf8Xml(inner.Document()), "<a><b><c x=\"1\"/></b></a>");

    XmlNode b = inner.Parent();
    b.Remove();
    EXPECT_FALSE(inner.Document());
    // No handle refers to the removed part's top element any more, but `inner` must still reach it
    // through Parent().
    b = {};
    EXPECT_EQ(ToUtf8Xml(inner.Parent()), "<b><c x=\"1\"/></b>");

    XmlDocument other = Load(u"<d/>");
    other.RootElement().Append(inner.Parent());
    // `inner` was moved into this tree and now keeps all of it alive, including the root element
    // <d>.
    other = {};
    EXPECT_EQ(ToUtf8Xml(inner.Document()), "<d><b><c x=\"1\"/></b></d>");
}

TEST(ToXml, DeclaresTheNamespacesThatAnInnerNodeUses)
{
    const XmlDocument document = Load(
        u"<F xmlns='f' xmlns:d='d' xmlns:e='e' xmlns:g='g'><A e:x='1'><d:B/></A><C xmlns='' xmlns:d='other'/></F>");
    const XmlNode a = document.SelectOne(u"//A");
    // The declarations come from the parent F. The prefix "g" is left out because nothing in A
    // uses it.
    EXPECT_EQ(ToUtf8Xml(a), "<A xmlns=\"f\" xmlns:d=\"d\" xmlns:e=\"e\" e:x=\"1\"><d:B/></A>");
    // A clone has no parent to take declarations from, so each element declares what it uses
    // itself.
    EXPECT_EQ(ToUtf8Xml(a.Clone()), "<A xmlns=\"f\" xmlns:e=\"e\" e:x=\"1\"><d:B xmlns:d=\"d\"/></A>");

    EXPECT_EQ(ToUtf8Xml(Load(u"<a xmlns='f' xmlns:d='d'><d:B x='1'/></a>").SelectOne(u"//d:B")),
              "<d:B xmlns:d=\"d\" x=\"1\"/>");

    XmlNode c = document.SelectOne(u"//C");
    c.Append(a);
    // C resets the default namespace and binds "d" to another URI. A and d:B must therefore repeat
    // their own declarations, whereas "e" can be taken from F and declared on C.
    EXPECT_EQ(ToUtf8Xml(c),
              "<C xmlns:e=\"e\" xmlns=\"\" xmlns:d=\"other\"><A xmlns=\"f\" e:x=\"1\"><d:B xmlns:d=\"d\"/></A></C>");
    EXPECT_EQ(Load(document.ToXml()).SelectOne(u"//d:B").NamespaceUri(), u"d");
}

TEST(XmlNode, ACreatedElementGetsItsNamespaceWhenTheDocumentIsReloaded)
{
    const XmlDocument document = Load(u"<F xmlns='f' xmlns:d='d'/>");
    const XmlNode created = document.RootElement().Append(XmlNode::CreateElement(u"d:X"));
    EXPECT_EQ(created.NamespaceUri(), u"");
    // The element itself has no namespace, but its prefix is declared in the parent. The output
    // includes this declaration, so loading it again gives the element the namespace "d".
    EXPECT_EQ(ToUtf8Xml(created), "<d:X xmlns:d=\"d\"/>");
    EXPECT_EQ(ToUtf8Xml(document), "<F xmlns=\"f\" xmlns:d=\"d\"><d:X/></F>");
    EXPECT_EQ(Load(document.ToXml()).SelectOne(u"//d:X").NamespaceUri(), u"d");
}

TEST(EscapeXml, ReturnsValidTextForElementsAndAttributes)
{
    const Text value = u"&<>\"' \t\r\n\u00E4]]>";
    const Text escaped = EscapeXml(value + u'\0');
    // The same escaped text must work within both kinds of quotes and as element content. Raw tabs
    // and line breaks would become spaces in attributes, a raw carriage return would be lost in
    // the content, and "]]>" is not allowed there.
    const XmlNode a = Load(u"<a x='" + escaped + u"' y=\"" + escaped + u"\">" + escaped + u"</a>").RootElement();
    EXPECT_EQ(a.AttributeValue(u"x"), value);
    EXPECT_EQ(a.AttributeValue(u"y"), value);
    EXPECT_EQ(a.InnerText(), value);
}

TEST(XmlNode, SeveralThreadsCanReadOneTree)
{
    Text text;
    for (int i = 0; i < 100; ++i)
        text += u"<b><c x='1'/></b>";
    XmlDocument document = Load(u"<a>" + text + u"</a>");

    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        // Each thread has its own handle, and the lambda is mutable because the loop assigns to
        // it.
        threads.emplace_back([node = document.RootElement()]() mutable {
            for (int round = 0; round < 50; ++round) {
                const std::vector<XmlNode> found = node.Select(u"//c[@x='1']");
                ASSERT_EQ(found.size(), 100u);
                // Goes from the last <c> through <b> back to <a>, so each round searches from a
                // new handle to the same root.
                node = found.back().Parent().Parent();
            }
        });
    }
    document = {}; // The threads now keep the tree alive. The last thread to end destroys it.
    for (std::thread& thread : threads)
        thread.join();
}

TEST(XmlNode, CanBeReleasedWhileAnotherThreadChangesTheTree)
{
    const XmlDocument document = Load(u"<a><b/></a>");
    const XmlNode a = document.RootElement();
    // The first <b> never receives a child, so each clone is empty. The loop ends with 501 <b> and
    // 500 <c> elements.
    for (int i = 0; i < 500; ++i)
        a.Append(a.FirstChild().Clone()).Append(XmlNode::CreateElement(u"c"));

    // The nodes are selected in this thread before the other one starts. Only the release of the
    // handles overlaps with the changes below.
    std::thread other([nodes = document.Select(u"//b|//c")]() mutable { nodes.clear(); });
    const XmlNode target = XmlNode::CreateElement(u"d");
    for (const XmlNode& b : a.Children())
        target.Append(b);
    // Detaches all <b> elements at once, while the other thread may be giving up the last handles
    // to them.
    target.SetText(u"");
    other.join();
    EXPECT_EQ(ToUtf8Xml(document), "<a/>");
}
} // namespace
