/*
 * These tests build the XML document in which a DTM describes its FDT version, schema paths and
 * device types. Most of them load a template first, because the setters edit or extend its
 * elements, and then compare the XML or the values read back. The version setter also needs a DTM
 * status, since the frame's version decides how much of the number is written. The last test pins
 * the error codes for calls made without a usable document.
 */
#include "framework/data/DTMInformationDocument.h"

#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "tests/framework/DtmStandIn.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"

namespace {

// FDTVersion has only two attributes and there is no DtmSchemaPaths element, so the tests show
// that the document adds the missing parts itself.
constexpr std::u16string_view c_template =
    u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
    u"<FDTVersion major='1' minor='2'/><fdt:VersionInformation name='N'/><DtmDeviceTypes/></DtmInfo></FDT>";

} // namespace

TEST(DTMInformationDocument, ContainsVersionsSchemaPathsAndDeviceTypes)
{
    const StatusStandIn status;
    const std::unique_ptr<CDTMInformationDocument> document = CreateDTMInformationDocument();
    document->SetDTMStatus(&status);
    document->LoadTemplate(c_template);
    document->SetFdtVersion({1, 2, 1, 0});
    // Each new path goes in front of the earlier ones: A is added first, but the expected XML
    // lists B before A.
    document->AddSchemaPath(u"A", u"a.xml");
    document->AddSchemaPath(u"B", u"b.xml");
    CDeviceType deviceType(c_deviceTypeXml, &status);
    document->AddDeviceType(deviceType);
    deviceType.SetSubDeviceType(u"later"); // Does not change the copy in the document.
    EXPECT_SAME_XML(
        document->GetXML(),
        u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
        u"<FDTVersion major='1' minor='2' release='1' build='0'/><fdt:VersionInformation name='N'/>"
        u"<DtmSchemaPaths><DtmSchemaPath fdt:busCategory='B' fdt:path='b.xml'/>"
        u"<DtmSchemaPath fdt:busCategory='A' fdt:path='a.xml'/></DtmSchemaPaths>"
        u"<DtmDeviceTypes><fdt:DtmDeviceType><fdt:VersionInformation name='Zorvik KX20 Multiplexer'/>"
        u"</fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>");
    EXPECT_EQ(document->GetFdtVersion(), (SchemaVersion{1, 2, 1, 0}));
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    EXPECT_EQ(Failure([&] { GetXMLLoader().Validate(u"Test", document->GetXML(), true); }), "none");

    // Overwrites the element from the template, whose name was 'N'. The search text uses double
    // quotes because it is compared with the raw output, not by XML content.
    document->SetVersionInformation(u"M", u"V", u"2", u"D");
    EXPECT_NE(document->GetXML().find(u"<fdt:VersionInformation name=\"M\" vendor=\"V\" version=\"2\" date=\"D\"/>"),
              Text::npos);
}

TEST(DTMInformationDocument, OmitsTheReleaseNumberForOlderFrames)
{
    DtmStandIn dtm;
    dtm.fdtVersion = FdtVersion::V1_2;
    CDTMInformationDocument document;
    document.SetDTMStatus(&dtm);
    document.LoadTemplate(c_template);
    // For a 1.2 frame only major and minor are kept, so {3, 4, 5, 6} is read back as {3, 4, 0, 0}.
    document.SetFdtVersion({3, 4, 5, 6});
    EXPECT_EQ(document.GetFdtVersion(), (SchemaVersion{3, 4, 0, 0}));
    EXPECT_EQ(document.GetXML().find(u"release"), Text::npos);
}

TEST(DTMInformationDocument, ReturnsDeviceTypesThatCanBeChangedInPlace)
{
    CDTMInformationDocument document;
    document.LoadTemplate(c_template);
    CDeviceType deviceType(c_deviceTypeXml, nullptr);
    EXPECT_FALSE(document.ContainsDeviceType(deviceType));
    document.AddDeviceType(deviceType);
    deviceType.SetDtmDevTypeID(u"1");
    document.AddDeviceType(deviceType);
    EXPECT_EQ(document.GetDeviceTypeCount(), 2u);
    // Indexes start at 0, so with two entries index 2 is just past the end and gives an empty
    // result instead of an error.
    EXPECT_FALSE(document.GetDeviceType(2));

    CDeviceType second = document.GetDeviceType(1).value();
    EXPECT_EQ(second.GetDtmDevTypeID(), u"1");
    EXPECT_FALSE(second.IsDirty());
    // The object refers to the element inside the document, so the icon appears in the document's
    // XML without adding the device type again.
    second.AddDeviceIcon(DeviceGraphicState::None, u"icon");
    EXPECT_NE(document.GetXML().find(u"path=\"icon\""), Text::npos);

    EXPECT_TRUE(document.ContainsDeviceType(deviceType));
    deviceType.SetDtmDevTypeID(u"2"); // Same name, but different id.
    EXPECT_FALSE(document.ContainsDeviceType(deviceType));
    deviceType.SetDtmDevTypeID(u"1");
    deviceType.SetVersionInfo(u"Other", u"", u"", u""); // Same id, but different name.
    EXPECT_FALSE(document.ContainsDeviceType(deviceType));
}

TEST(DTMInformationDocument, IsTranslatedWhenItIsLoaded)
{
    GetLanguageSupport().SetText(u"KEY", u"Text");
    CDTMInformationDocument document;
    // A known key is replaced by its text, an unknown key becomes its name after "##", and a brace
    // that is never closed stays as it is.
    document.LoadTemplate(u"<a b='{KEY}' c='{NONE}' d='{'/>");
    EXPECT_SAME_XML(document.GetXML(), u"<a b='Text' c='##NONE' d='{'/>");
}

TEST(DTMInformationDocument, ThrowsIfNoSuitableDocumentIsLoaded)
{
    CDTMInformationDocument document;
    EXPECT_EQ(Failure([&] { document.GetXML(); }), "528 ");
    EXPECT_TRUE(Failure([&] { document.GetDeviceTypeCount(); }).starts_with("549 "));
    EXPECT_EQ(Failure([&] { document.SetVersionInformation(u"", u"", u"", u""); }), "551 ");

    // This is well-formed XML without the expected elements, so the calls below fail in the
    // setters and not for lack of a document.
    document.LoadTemplate(u"<a/>");
    EXPECT_EQ(Failure([&] { document.SetFdtVersion({}); }), "528 "); // SetDTMStatus() has not been called.
    EXPECT_EQ(Failure([&] { document.AddSchemaPath(u"", u""); }), "526 ");
    EXPECT_TRUE(Failure([&] { document.AddDeviceType(CDeviceType(c_deviceTypeXml, nullptr)); }).starts_with("549 "));
    // A failed load also discards the document loaded before, which is why GetXML() fails again
    // afterwards.
    EXPECT_TRUE(Failure([&] { document.LoadTemplateFromFile("none"); }).starts_with("526 "));
    EXPECT_EQ(Failure([&] { document.GetXML(); }), "528 ");
}
