// XML documents from outside the program may be broken or malicious. LoadXml must either reject them, or return a tree
// that is safe to use.
#include "platform/Xml.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {
// A count of zero or less gives an empty text.
Text Repeat(std::u16string_view piece, int count)
{
    Text text;
    while (count-- > 0)
        text += piece;
    return text;
}

TEST(LoadXml, RejectsBrokenAndMaliciousDocuments)
{
    // The NUL case needs its explicit length of 8, because a plain literal would end at the NUL.
    // The entities grow by a factor of 8 at each level: 8 characters become 64, then 512, and 4096
    // in the element. The two deep documents check that nesting is limited whether or not the
    // elements are closed, and the attribute has one character more than ten million.
    const std::pair<const char*, Text> cases[] = {
        {"empty", u""},
        {"no XML", u"x"},
        {"not closed", u"<a>"},
        {"no end", u"<a b='"},
        {"two roots", u"<a/><a/>"},
        {"attribute twice", u"<a b='1' b='2'/>"},
        {"unknown prefix", u"<a><p:b/></a>"},
        {"unknown entity", u"<a>&b;</a>"},
        {"NUL", Text(u"<a>\0</a>", 8)},
        {"half a surrogate pair", u"<a>\xD800</a>"},
        {"forbidden character", u"<a b='&#1;'/>"},
        {"outside entity", u"<!DOCTYPE a [<!ENTITY b SYSTEM 'file:///etc/hostname'>]><a>&b;</a>"},
        {"outside DTD", u"<!DOCTYPE a SYSTEM 'http://127.0.0.1/a.dtd'><a/>"},
        {"entities that multiply", u"<!DOCTYPE a [<!ENTITY b '12345678'><!ENTITY c '&b;&b;&b;&b;&b;&b;&b;&b;'>"
                                   u"<!ENTITY d '&c;&c;&c;&c;&c;&c;&c;&c;'>]><a>&d;&d;&d;&d;&d;&d;&d;&d;</a>"},
        {"deep", Repeat(u"<a>", 100'000) + Repeat(u"</a>", 100'000)},
        {"deep and cut off", Repeat(u"<a>", 100'000)},
        {"huge attribute", u"<a b='" + Text(10'000'001, u'x') + u"'/>"},
    };
    for (const auto& [name, text] : cases) {
        const XmlLoadResult load = LoadXml(text);
        // A rejected document must have both a code and a readable reason, since callers may use
        // either.
        EXPECT_FALSE(load) << name;
        EXPECT_NE(load.error.code, 0) << name;
        EXPECT_FALSE(load.error.reason.empty()) << name;
    }
}

TEST(LoadXml, ReportsThePositionOfAnError)
{
    const Text before = u"<a>\n" + Repeat(u"<b>\u00E4</b>", 5000);
    const XmlError error = LoadXml(before + u"<c></d>\n</a>").error;
    EXPECT_EQ(error.line, 2);
    EXPECT_GE(error.position, static_cast<int>(before.size()));
    EXPECT_LE(error.position, static_cast<int>(before.size() + 7));
    EXPECT_EQ(error.column, error.position - 3);
    EXPECT_EQ(error.sourceLine, before.substr(4) + u"<c></d>");
    EXPECT_NE(error.reason.find(u"mismatch"), Text::npos) << ToUtf8(error.reason);
    EXPECT_EQ(error.file, u"");
}

TEST(LoadXml, SupportsSeveralEncodings)
{
    using namespace std::string_literals;
    const std::filesystem::path file = std::filesystem::path(getenv("DTM_HOME")) / "a.xml";
    const auto load = [&](const std::string& bytes) {
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before it is loaded.
        std::ofstream(file, std::ios::binary) << bytes;
        return LoadXmlFile(file);
    };
    // UTF-8 without and with a byte order mark, two encodings named in the declaration, and UTF-16
    // in both byte orders, the last one without a mark. The suffix s keeps the NUL bytes, at which
    // a plain literal would be cut off.
    for (const std::string& bytes : {
             "<a>\xC3\xA4</a>"s,
             "\xEF\xBB\xBF<a>\xC3\xA4</a>"s,
             "<?xml version='1.0' encoding='ISO-8859-1'?><a>\xE4</a>"s,
             "<?xml version='1.0' encoding='windows-1252'?><a>\xE4</a>"s,
             "\xFF\xFE<\0a\0>\0\xE4\0<\0/\0a\0>\0"s,
             "\xFE\xFF\0<\0a\0>\0\xE4\0<\0/\0a\0>"s,
             "<\0a\0>\0\xE4\0<\0/\0a\0>\0"s,
         }) {
        const XmlLoadResult loaded = load(bytes);
        ASSERT_TRUE(loaded) << bytes << ToUtf8(loaded.error.reason);
        EXPECT_EQ(loaded.document.RootElement().InnerText(), u"\u00E4") << bytes;
    }
    // An empty file, UTF-8 sequences that are cut off or invalid, UTF-16 with half a code unit at
    // the end, a surrogate without its partner, and an unknown encoding.
    for (const std::string& bytes : {
             ""s,
             "<a>\xC3</a>"s,
             "<a>\xC3"s,
             "<a>\xE4</a>"s,
             "\xFF\xFE<\0a\0>\0\xE4\0<\0/\0a\0>"s,
             "\xFF\xFE<\0a\0>\0\0\xD8<\0/\0a\0>\0"s,
             "<?xml version='1.0' encoding='bogus'?><a/>"s,
         }) {
        const XmlError error = load(bytes).error;
        EXPECT_NE(error.code, 0) << bytes;
        // Unlike an error in a text from memory, this one names the file.
        EXPECT_EQ(error.file, FromUtf8(file.string()));
    }
    EXPECT_NE(LoadXmlFile(file.parent_path() / "missing.xml").error.code, 0);
    EXPECT_NE(LoadXmlFile(file.parent_path()).error.code, 0);
    // This device has no end, so loading must give up and not wait for the end of the file.
    EXPECT_NE(LoadXmlFile("/dev/zero").error.code, 0);
}

TEST(XmlNode, DeepTreesDoNotOverflowTheStack)
{
    // Copying, writing or searching a tree of 100,001 levels with one function call per level
    // could exhaust the stack.
    XmlNode top = XmlNode::CreateElement(u"a");
    // Both variables refer to the same node at first. The loop then moves `bottom` down, while
    // `top` stays at the root.
    XmlNode bottom = top;
    for (int i = 0; i < 100'000; ++i)
        bottom = bottom.Append(XmlNode::CreateElement(u"a"));
    bottom.SetText(u"x");

    XmlNode copy = top.Clone();
    top = {};
    // Every element takes 7 characters, "<a></a>", and the innermost one also contains the x.
    EXPECT_EQ(copy.ToXml().size(), 100'001 * 7u + 1);
    EXPECT_EQ(copy.InnerText(), u"x");
    EXPECT_EQ(copy.Select(u"//a").size(), 100'001u);
    // Nodes that were made with CreateElement() and not put into a document have none.
    EXPECT_FALSE(bottom.Document());
}
} // namespace
