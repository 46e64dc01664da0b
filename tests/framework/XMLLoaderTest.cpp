/*
 * Tests loading and validating XML, the error texts and log records that result, and the reading
 * of schema folders. The first test loads schemas into the loader returned by GetXMLLoader() and
 * resets it at the end, while the tests of error positions and folders use a loader of their own.
 * Communication error documents are checked at the end.
 */
#include "framework/base/XMLLoader.h"

#include "framework/base/BaseException.h"
#include "framework/communication/CommunicationError.h"
#include "tests/framework/InformationDocument.h"
#include "tests/framework/LogFile.h"

#include <functional>

namespace {

constexpr std::u16string_view c_documentOfUnknownSchema = u"<r xmlns='x-schema:None.xml'/>";

// Runs a call that must fail because of invalid XML. Returns the detail text of the error.
std::string InvalidXmlDetail(const std::function<void()>& work)
{
    try {
        work();
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetErrorCode(), BaseErrorCode::InvalidXml);
        return ToUtf8(error.GetDetailText());
    }
    return "";
}

} // namespace

TEST(XMLLoader, ValidatesAgainstTheSchemasOfTheFrame)
{
    const LogFile log;
    CXMLLoader& loader = GetXMLLoader();
    EXPECT_TRUE(loader.LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    // Loading the same folder a second time returns false, although the schemas remain available.
    EXPECT_FALSE(loader.LoadSchemaCache(FDT_1_2_1_SCHEMAS));

    loader.Validate(u"Test", c_informationDocument, true);
    EXPECT_TRUE(loader.IsValid(u"Test", c_informationDocument, true));
    EXPECT_EQ(log.Records(), "");

    Text wrong(c_informationDocument);
    // Replaces zero characters, which inserts an attribute unknown to the schema in front of
    // "major=".
    wrong.replace(wrong.find(u"major="), 0, u"colour='red' ");
    const std::string errorText = InvalidXmlDetail([&] { loader.Validate(u"Test", wrong, true); });
    EXPECT_TRUE(errorText.starts_with("XML validation at -->Test<-- failed!\nError #: ")) << errorText;
    // IsValid() reports the same error as Validate() but returns false and writes it to the log.
    // The log begins with the record of IsValid(), so the failed Validate() before it has logged
    // nothing.
    EXPECT_FALSE(loader.IsValid(u"Test", wrong, true));
    EXPECT_TRUE(log.Records().starts_with("Level: 2\nCXMLLoaderImpl::IsValid"));
    EXPECT_TRUE(log.Records().ends_with("\nInvalid XML format\n" + errorText + "\n"));

    EXPECT_NE(InvalidXmlDetail([&] { loader.LoadFromString(c_documentOfUnknownSchema, true); }), "");
    // Without a schema cache, the document that has just been refused is loaded even though
    // validation was requested. Only a log record of level 2 tells of this.
    loader.Reset();
    EXPECT_EQ(loader.GetSchemaCache(), nullptr);
    EXPECT_TRUE(loader.LoadFromString(c_documentOfUnknownSchema, true));
    EXPECT_NE(log.Records().find("Level: 2\nCXMLLoaderImpl::LoadFromString"), std::string::npos);
}

TEST(XMLLoader, ReportsTheErrorAndItsPosition)
{
    CXMLLoader loader;
    const std::regex pattern("Error #: [0-9a-f]+\n Line #: 2\n LinePos #: [0-9]+\n Position in File #: [0-9]+\n"
                             " Reason in File #: [^]+\n Source Text #: <b></c>");
    const std::string errorText = InvalidXmlDetail([&] { loader.LoadFromString(u"<a>\n<b></c>", false); });
    EXPECT_TRUE(std::regex_match(errorText, pattern)) << errorText;
    EXPECT_EQ(ToUtf8(loader.GetLastErrorText()), errorText);

    // A successful call does not clear the last error text, so the text alone does not show
    // whether the latest call failed.
    EXPECT_TRUE(loader.IsValid(u"", u"<a/>", false));
    EXPECT_EQ(ToUtf8(loader.GetLastErrorText()), errorText);

    const std::string missing = InvalidXmlDetail([&] { loader.LoadFromFile("/no/such/file.xml", false); });
    EXPECT_TRUE(missing.starts_with("Error #: ")) << missing;
    EXPECT_NE(missing.find("/no/such/file.xml"), std::string::npos) << missing;
}

TEST(XMLLoader, LoadsAllReadableSchemasOfAFolder)
{
    const LogFile log;
    const std::filesystem::path folder = Settings::HomeFolder() / "schemas";
    const auto write = [&](const char* name, std::u16string_view text) {
        Files::CreateFolder((folder / name).parent_path());
        FileAppender(folder / name, true).Write(text);
    };
    const std::u16string_view schema =
        u"<Schema xmlns='urn:schemas-microsoft-com:xml-data'><ElementType name='r'/></Schema>";
    // The file that is not a schema must not keep the others from being loaded. The remaining
    // files check that the extension is matched without regard to case, that subfolders are
    // searched, and that hidden folders and other extensions are skipped.
    write("0.xml", u"no schema");
    write("A.XML", schema);
    write("sub/b.xml", schema);
    write(".hidden/c.xml", schema);
    write("d.xsd", schema);

    CXMLLoader loader;
    // A missing folder gives false but still leaves a schema cache behind, which the next load
    // then fills.
    EXPECT_FALSE(loader.LoadSchemaCache(folder / "missing"));
    ASSERT_TRUE(loader.GetSchemaCache());
    EXPECT_TRUE(loader.LoadSchemaCache(folder));
    // A schema is known by its file name alone: sub/b.xml becomes x-schema:b.xml, and the case of
    // A.XML is kept.
    for (const char16_t* known : {u"x-schema:A.XML", u"x-schema:b.xml"})
        EXPECT_TRUE(loader.GetSchemaCache()->Contains(known)) << ToUtf8(known);
    for (const char16_t* unknown : {u"x-schema:0.xml", u"x-schema:c.xml", u"x-schema:d.xsd"})
        EXPECT_FALSE(loader.GetSchemaCache()->Contains(unknown)) << ToUtf8(unknown);
    EXPECT_TRUE(log.Records().starts_with("Level: 1\nCXMLLoaderImpl::AddSchema"));
    EXPECT_TRUE(log.Records().ends_with("0.xml\n"));
}

TEST(XMLLoader, ChecksTheNamespaceOfADocument)
{
    const XmlDocument document = GetXMLLoader().LoadFromString(c_informationDocument, false, GetFdtNamespaces());
    CXMLLoader::CheckNamespace(document, u"x-schema:DTMInformationSchema.xml");
    // Differs from the real namespace only in case, which is enough to fail. The error names the
    // namespace that was expected, not the one found.
    const Text other = u"x-schema:dtminformationschema.xml";
    EXPECT_EQ(InvalidXmlDetail([&] { CXMLLoader::CheckNamespace(document, other); }), ToUtf8(other));
    // The query can use the prefix dtminfo because the namespaces were passed in when the document
    // was loaded.
    EXPECT_TRUE(document.SelectOne(u"//dtminfo:FDTVersion"));
}

TEST(CommunicationError, IsWrittenAsADocument)
{
    const Text xml = BuildCommunicationErrorXML(FdtCommunicationError::Timeout, u"T<G", {}, u"late");
    // The tag "T<G" must be escaped as "T&lt;G", or the result would not be well-formed XML.
    EXPECT_NE(xml.find(u"<fdt:CommunicationError communicationError=\"timeout\" tag=\"T&lt;G\" descriptor=\"late\"/>"),
              Text::npos)
        << ToUtf8(xml);
    EXPECT_TRUE(IsCommunicationErrorXML(xml));
    // A well-formed document of another kind gives false, but text that is not XML throws.
    EXPECT_FALSE(IsCommunicationErrorXML(u"<FDT/>"));
    EXPECT_THROW(IsCommunicationErrorXML(u"x"), CBaseException);
}
