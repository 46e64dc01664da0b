/*
 * Checks the cache of XML schemas and the validation of documents against it. A test writes schema
 * files, adds them to the cache, and passes the cache to LoadXml, which looks up the schema for a
 * node by its namespace: "x-schema:" followed by the file name. Schemas may refer to each other
 * and be added in either order, so a missing one is noticed when a document needs it. Validation
 * also supplies default values, which can be queried but are not written.
 */
#include "platform/XmlSchemaCache.h"

#include "platform/ComError.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <thread>

namespace {
// Puts the declarations into a schema element that binds the prefix r to Rooms.xml, and overwrites
// a file with the same name. The stream is closed before the path is returned, so the file can be
// read at once.
std::filesystem::path WriteSchema(const std::string& name, const std::string& declarations)
{
    const std::filesystem::path file = std::filesystem::path(std::getenv("DTM_HOME")) / name;
    std::ofstream(file) << "<Schema xmlns='urn:schemas-microsoft-com:xml-data' xmlns:r='x-schema:Rooms.xml' "
                           "xmlns:dt='urn:schemas-microsoft-com:datatypes'>"
                        << declarations << "</Schema>";
    return file;
}

// The floor is declared for use by other schemas and has a default value. A room must have a kind,
// which is one of two words, and contains just text.
std::filesystem::path WriteRoomSchema()
{
    return WriteSchema("Rooms.xml", R"(
        <AttributeType name='floor' dt:type='ui1' default='0'/>
        <AttributeType name='kind' dt:type='enumeration' dt:values='hall cellar'/>
        <ElementType name='Room' content='textOnly' model='closed'><attribute type='kind' required='yes'/></ElementType>)");
}

// A <Lamps> element needs at least one <Lamp>, because minOccurs is 1 unless it is given, and then
// allows one <Note>. A <Lamp> uses an attribute and an element from the other schema.
std::filesystem::path WriteLampSchema()
{
    return WriteSchema("Lamps.xml", R"(
        <ElementType name='Lamps' content='eltOnly' model='closed'>
            <element type='Lamp' maxOccurs='*'/><element type='Note' minOccurs='0'/>
        </ElementType>
        <ElementType name='Lamp' content='eltOnly' model='closed'>
            <AttributeType name='watt' dt:type='i2'/>
            <attribute type='watt'/><attribute type='r:floor'/><element type='r:Room' minOccurs='0'/>
        </ElementType>
        <ElementType name='Note'/>)");
}

class XmlSchemas : public testing::Test
{
protected:
    // Checks a document against the schemas. Returns the error, or "" if the document is valid.
    std::string ErrorIn(std::u16string_view xml) const
    {
        const XmlLoadResult load = LoadXml(xml, cache);
        // Loading must succeed exactly if there is no error code.
        EXPECT_EQ(load.error.code == 0, static_cast<bool>(load));
        return ToUtf8(load.error.reason);
    }

    // Checks a document that consists of a <Lamps> element with the given content.
    std::string ErrorInLamps(const Text& content) const
    {
        // Elements without a prefix belong to Lamps.xml, those with r to Rooms.xml.
        return ErrorIn(u"<Lamps xmlns='x-schema:Lamps.xml' xmlns:r='x-schema:Rooms.xml'>" + content + u"</Lamps>");
    }

    // The test framework creates a new fixture for each test, so the schemas of one test are not
    // visible in the next.
    std::shared_ptr<XmlSchemaCache> cache = std::make_shared<XmlSchemaCache>();
};

TEST_F(XmlSchemas, RejectInvalidDocuments)
{
    EXPECT_TRUE(cache->AddFile(WriteLampSchema())); // Refers to Rooms.xml, which is added later.
    EXPECT_TRUE(cache->AddFile(WriteRoomSchema()));
    // A namespace that is already in the cache is not an error; the return value tells that
    // nothing was added.
    EXPECT_FALSE(cache->AddFile(WriteRoomSchema()));
    EXPECT_TRUE(cache->Contains(u"x-schema:Rooms.xml"));

    // The message lists the elements that could come next. After a <Lamp> these are another <Lamp>
    // or a <Note>, after the <Note> there are none, so the list is missing. The attribute floor
    // without its prefix is not the declared r:floor. The value 99999 is too large for the 16 bits
    // of i2, and -1 is too small for ui1.
    const struct
    {
        Text content;
        std::string expectedError;
    } cases[] = {
        {u"<Lamp/><Lamp watt='-5' r:floor='255'><r:Room kind='hall'>A</r:Room></Lamp><Note>B</Note>", ""},
        {u"", R"("Lamps" is incomplete; expected: Lamp)"},
        {u"<Note/><Lamp/>", R"("Note" is not allowed here in "Lamps"; expected: Lamp)"},
        {u"<Lamp/><Note/><Note/>", R"("Note" is not allowed here in "Lamps")"},
        {u"<Lamp/><r:Room kind='hall'/>", R"("r:Room" is not allowed here in "Lamps"; expected: Lamp, Note)"},
        {u"<Lamp><r:Room kind='hall'><b/></r:Room></Lamp>", R"("b" is not allowed here in "r:Room")"},
        {u"<Lamp/>x", R"(No text is allowed in "Lamps")"},

        {u"<Lamp volt='5'/>", R"(The attribute "volt" is not allowed in "Lamp")"},
        {u"<Lamp floor='5'/>", R"(The attribute "floor" is not allowed in "Lamp")"},
        {u"<Lamp watt='99999'/>", R"("99999" is not a value for the attribute "watt")"},
        {u"<Lamp r:floor='-1'/>", R"("-1" is not a value for the attribute "r:floor")"},
        {u"<Lamp><r:Room/></Lamp>", R"(The attribute "kind" is missing in "r:Room")"},
        {u"<Lamp><r:Room kind='hall cellar'/></Lamp>", R"("hall cellar" is not a value for the attribute "kind")"},

        // <Note> may contain any element. But if there is a schema for the element's namespace, the schema must define
        // the element.
        {u"<Lamp/><Note any='1'><Lamp/><o xmlns='urn:o'/></Note>", ""},
        {u"<Lamp/><Note><Room/></Note>", R"(The schema "x-schema:Lamps.xml" does not know "Room")"},
    };
    for (const auto& [content, expectedError] : cases)
        EXPECT_EQ(ErrorInLamps(content), expectedError) << ToUtf8(content);

    // Errors found by validation have a position like syntax errors. The source line keeps its
    // leading blank.
    const XmlError error =
        LoadXml(u"<Lamps xmlns='x-schema:Lamps.xml'>\n<Lamp/>\n <Lamp volt='5'/></Lamps>", cache).error;
    EXPECT_EQ(error.line, 3);
    EXPECT_EQ(error.sourceLine, u" <Lamp volt='5'/></Lamps>");
}

TEST_F(XmlSchemas, ValidateOnlyNodesInTheirNamespace)
{
    cache->AddFile(WriteLampSchema());
    // Declaring a prefix is not enough to require a schema, and elements of other namespaces are
    // not checked.
    EXPECT_EQ(ErrorIn(u"<a xmlns:n='x-schema:None.xml'><b c='1' xmlns='urn:other'/></a>"), "");
    EXPECT_EQ(ErrorIn(u"<a xmlns='x-schema:None.xml'/>"), "There is no schema \"x-schema:None.xml\"");
    // An attribute with a prefix needs the schema of its namespace even if its element has no
    // namespace.
    EXPECT_EQ(ErrorIn(u"<a xmlns:n='x-schema:None.xml' n:b='1'/>"), "There is no schema \"x-schema:None.xml\"");
    // Validation starts at the inner element, although its parent has no schema.
    EXPECT_EQ(ErrorIn(u"<a><Lamp xmlns='x-schema:Lamps.xml' volt='5'/></a>"),
              "The attribute \"volt\" is not allowed in \"Lamp\"");
    // Namespaces are compared with regard to case: lamps.xml is not Lamps.xml.
    EXPECT_EQ(ErrorIn(u"<a xmlns='x-schema:lamps.xml'/>"), "There is no schema \"x-schema:lamps.xml\"");
    // Lamps.xml refers to Rooms.xml, which was not added. That matters for a document with a room,
    // but the next one has none and is valid.
    EXPECT_EQ(ErrorInLamps(u"<Lamp><r:Room kind='hall'/></Lamp>"), "There is no schema \"x-schema:Rooms.xml\"");
    EXPECT_EQ(ErrorInLamps(u"<Lamp/>"), "");
}

TEST_F(XmlSchemas, AddDefaultValues)
{
    cache->AddFile(WriteLampSchema());
    cache->AddFile(WriteRoomSchema());
    // The quotes and the closing tag are written as ToXml() writes them, so that the texts can be
    // compared. Here, r stands for Lamps.xml, while in the schema it stands for Rooms.xml.
    const Text xml = u"<r:Lamps xmlns:r=\"x-schema:Lamps.xml\"><r:Lamp/></r:Lamps>";
    const XmlDocument document = LoadXml(xml, cache).document;
    // The document does not contain this attribute. Its value comes from the schema, and XPath
    // finds it as well.
    EXPECT_EQ(document.SelectOne(u"//r:Lamp").AttributeValue(u"r:floor"), u"0");
    EXPECT_EQ(document.Select(u"//r:Lamp[@r:floor='0']").size(), 1u);
    // Default values must not get into the output, otherwise loading and saving would change a
    // document.
    EXPECT_EQ(document.ToXml(), xml);
}

TEST_F(XmlSchemas, AcceptDeclaredAttributesOfOtherNamespaces)
{
    // The attribute belongs to a namespace without a schema. It is accepted because the element
    // type names it, while o:b is rejected because the closed model does not.
    cache->AddFile(WriteSchema("Open.xml", R"(
        <ElementType name='E' model='closed'><attribute type='o:a' xmlns:o='urn:other'/></ElementType>)"));
    EXPECT_EQ(ErrorIn(u"<E xmlns='x-schema:Open.xml' xmlns:o='urn:other' o:a='1'/>"), "");
    EXPECT_EQ(ErrorIn(u"<E xmlns='x-schema:Open.xml' xmlns:o='urn:other' o:b='1'/>"),
              R"(The attribute "o:b" is not allowed in "E")");
}

TEST_F(XmlSchemas, CheckTheOrderOfChildElements)
{
    // <One> allows one of its alternatives, <Many> allows its elements in any order and number. In
    // <Ambiguous>, an "a" can belong to the group or to the element after it. For "ab" the group
    // must be skipped, although it would match both elements, so a check that always takes the
    // first match would fail. In "abbaac" the group takes "abba", and "ac" remains for the rest.
    cache->AddFile(WriteSchema("Orders.xml", R"(
        <ElementType name='a'/><ElementType name='b'/><ElementType name='c'/>
        <ElementType name='One' order='one' content='eltOnly' model='closed'>
            <element type='a'/><element type='b' maxOccurs='*'/>
        </ElementType>
        <ElementType name='Many' order='many' content='eltOnly' model='closed'>
            <element type='a'/><element type='b'/>
        </ElementType>
        <ElementType name='Ambiguous' content='eltOnly' model='closed'>
            <group minOccurs='0' maxOccurs='*'><element type='a' minOccurs='0'/><element type='b' minOccurs='0'/></group>
            <element type='a'/>
            <group order='one'><element type='b'/><element type='c'/></group>
        </ElementType>)"));

    // Each letter stands for one empty child element.
    const struct
    {
        Text parent;
        std::u16string_view children;
        bool isAllowed;
    } cases[] = {
        {u"One", u"", false},        {u"One", u"a", true},          {u"One", u"bb", true},
        {u"One", u"ab", false},      {u"Many", u"", true},          {u"Many", u"baab", true},
        {u"Many", u"ac", false},     {u"Ambiguous", u"ab", true},   {u"Ambiguous", u"abbaac", true},
        {u"Ambiguous", u"a", false}, {u"Ambiguous", u"abc", false}, {u"Ambiguous", u"", false},
    };
    for (const auto& [parent, children, isAllowed] : cases) {
        Text xml = u"<" + parent + u" xmlns='x-schema:Orders.xml'>";
        for (const char16_t child : children)
            xml.append(u"<").append(1, child).append(u"/>");
        EXPECT_EQ(ErrorIn(xml + u"</" + parent + u">").empty(), isAllowed) << ToUtf8(parent) << ToUtf8(children);
    }
}

TEST_F(XmlSchemas, CheckDataTypes)
{
    // Numbers must fit their type and may not have blanks around them. A time needs its seconds,
    // and a fraction needs at least one digit. A uuid has no braces, and bin.hex needs an even
    // number of digits.
    const struct
    {
        std::string type;
        std::vector<Text> validValues;
        std::vector<Text> invalidValues;
    } cases[] = {
        {"string", {u"", u"a b"}, {}},
        {"id", {u"a"}, {}},
        {"boolean", {u"0", u"1"}, {u"", u"yes", u"2"}},
        {"i1", {u"-128", u"+127"}, {u"", u"128", u"1.0", u"+-1", u" 1"}},
        {"ui4", {u"4294967295"}, {u"-1", u"4294967296", u"0x1"}},
        {"r8", {u"-1.5e3", u".5"}, {u"", u"nan", u"inf", u"1,5"}},
        {"date", {u"2001-12-31"}, {u"2001-13-01", u"31.12.2001", u"2001-1-1"}},
        {"time", {u"23:59:59", u"00:00:00.25"}, {u"24:00:00", u"12:00", u"12:00:00."}},
        {"uuid", {u"036D1498-387B-11D4-86E1-00E0987270B9"}, {u"036D1498", u"{036D1498-387B-11D4-86E1-00E0987270B9}"}},
        {"bin.hex", {u"", u"FE26a3"}, {u"FE2", u"0G"}},
    };
    for (const auto& [type, validValues, invalidValues] : cases) {
        // Each type gets its own file name, because the cache would not add a second schema for
        // the same namespace.
        cache->AddFile(WriteSchema(type + ".xml", "<ElementType name='E' content='textOnly' dt:type='" + type + "'/>"));
        const auto accepts = [&](const Text& value) {
            return ErrorIn(u"<E xmlns='x-schema:" + FromUtf8(type) + u".xml'>" + value + u"</E>").empty();
        };
        for (const Text& value : validValues)
            EXPECT_TRUE(accepts(value)) << type << " " << ToUtf8(value);
        for (const Text& value : invalidValues)
            EXPECT_FALSE(accepts(value)) << type << " " << ToUtf8(value);
    }
}

TEST_F(XmlSchemas, InvalidSchemasAreRejected)
{
    // In order: an element that is not closed, a type declared twice, references to an element and
    // an attribute that are not declared, a prefix without a namespace, an unknown kind of
    // content, and a type without a name.
    for (const std::string declarations : {
             "<ElementType name='E'>",
             "<ElementType name='E'/><ElementType name='E'/>",
             "<ElementType name='E'/><ElementType name='F'><element type='G'/></ElementType>",
             "<ElementType name='E'/><ElementType name='F'><attribute type='g'/></ElementType>",
             "<ElementType name='E'/><ElementType name='F'><element type='s:G'/></ElementType>",
             "<ElementType name='E' content='some'/>",
             "<ElementType/>",
         }) {
        EXPECT_THROW(cache->AddFile(WriteSchema("Broken.xml", declarations)), ComError) << declarations;
    }
    EXPECT_THROW(cache->AddFile("/missing/Missing.xml"), ComError);
    // A schema that was rejected must leave nothing behind. Otherwise its name would be taken, and
    // the corrected file could not be added below.
    EXPECT_FALSE(cache->Contains(u"x-schema:Broken.xml"));
    EXPECT_EQ(ErrorIn(u"<E xmlns='x-schema:Broken.xml'/>"), "There is no schema \"x-schema:Broken.xml\"");

    // The schema can be added once it has been corrected.
    EXPECT_TRUE(cache->AddFile(WriteSchema("Broken.xml", "<ElementType name='E'/>")));
    EXPECT_EQ(ErrorIn(u"<E xmlns='x-schema:Broken.xml'/>"), "");
}

TEST_F(XmlSchemas, CanBeAddedWhileDocumentsAreValidated)
{
    // Rooms.xml is still missing, so the document in the loop below is invalid until the other
    // thread adds it.
    cache->AddFile(WriteLampSchema());
    std::thread other([&] {
        for (int i = 0; i < 100; ++i) {
            cache->AddFile(WriteSchema("Other" + std::to_string(i) + ".xml", "<ElementType name='E'/>"));
        }
        // Comes last, so that validation keeps running in the main thread while the 100 other
        // schemas are added.
        cache->AddFile(WriteRoomSchema());
    });
    // Ends once a validation sees the new schema. If added schemas did not become visible to later
    // validations, this would loop forever.
    while (!ErrorInLamps(u"<Lamp><r:Room kind='hall'/></Lamp>").empty()) {
    }
    // The thread uses the cache of the fixture and must end before it is destroyed. Destroying a
    // std::thread that has not been joined would also end the program.
    other.join();
}
} // namespace
