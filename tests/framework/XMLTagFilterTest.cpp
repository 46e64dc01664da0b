/*
 * Tests the filters that remove from a DTM's documents what an FDT 1.2 frame does not know. A
 * version extender supplies the filter, which changes the text in place and logs each removal. The
 * tests compare both the filtered text and the log. They also check that a 1.2.1 frame gets its
 * documents unchanged and that a document that cannot be filtered is passed on as it was.
 */
#include "framework/frame/FdtVersionExtender.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "tests/framework/InformationDocument.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/StandIns.h"

namespace {

const StatusStandIn c_status;

using Filter = void (CXMLTagFilterBase::*)(Text&);

// Runs one filter of the 1.2 extender on a copy of the text, so the constants used as input stay
// intact.
std::string Filtered(Filter filter, std::u16string_view xml)
{
    CFdtVersionExtender_1_2 extender(c_status);
    Text text(xml);
    (extender.GetXMLTagFilter().*filter)(text);
    return ToUtf8(text);
}

// Returns one line for each logged change, such as "3 Removed element ...". The number is the log level.
std::string LoggedChanges(const LogFile& log)
{
    // Matches a whole record: level and tag, the method name, the message and an empty line. Only
    // level and message are kept. A record of another form stays as it is and so shows up in the
    // comparison.
    static const std::regex record(R"(Level: ([0-9]), TAG1\nCXMLTagFilterBase::[^\n]*\n([^\n]*)\n\n)");
    return std::regex_replace(log.Records(), record, "$1 $2\n");
}

} // namespace

TEST(XMLTagFilter, AdaptsTheInformationDocumentToAnOlderFrame)
{
    const LogFile log;
    const std::string filtered = Filtered(&CXMLTagFilterBase::FilterInformationDocument, c_informationDocument);
    EXPECT_EQ(filtered,
              "<FDT xmlns=\"x-schema:DTMInformationSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmInfo>"
              "<FDTVersion major=\"1\" minor=\"2\"/><DtmDeviceTypes><fdt:DtmDeviceType>"
              "<fdt:VersionInformation name=\"N\"/><fdt:DeviceIcon path=\"b\"/></fdt:DtmDeviceType></DtmDeviceTypes>"
              "</DtmInfo></FDT>");
    // The whole log is compared, so the order of the removals matters too: first those in the
    // document as a whole, then those in the device type.
    EXPECT_EQ(LoggedChanges(log),
              "3 Removed element \"DtmSchemaPaths\" from InformationDocument\n"
              "3 Removed attribute \"release\" from node \"FDTVersion\" in InformationDocument\n"
              "3 Removed attribute \"build\" from node \"FDTVersion\" in InformationDocument\n"
              "3 Removed attribute \"deviceTypeInformationPath\" from node \"fdt:DtmDeviceType\" in fdt:DtmDeviceType\n"
              "3 Removed attribute \"classificationId\" from node \"fdt:DtmDeviceType\" in fdt:DtmDeviceType\n"
              "3 Removed attribute \"dtmDevTypeID\" from node \"fdt:DtmDeviceType\" in fdt:DtmDeviceType\n"
              "3 Removed attribute \"dtmDevTypeIDVersion\" from node \"fdt:DtmDeviceType\" in fdt:DtmDeviceType\n"
              "3 Removed element \"fdt:DeviceIcon\" from fdt:DtmDeviceType\n"
              "3 Removed element \"fdt:DeviceBitmap\" from fdt:DtmDeviceType\n");

    // Uses the 1.2 schemas as a cross-check. The document must be invalid before filtering, or the
    // test would prove nothing, and valid afterwards.
    CXMLLoader frame;
    ASSERT_TRUE(frame.LoadSchemaCache(FDT_1_2_SCHEMAS));
    EXPECT_FALSE(frame.IsValid(u"before", c_informationDocument, true));
    EXPECT_TRUE(frame.IsValid(u"after", FromUtf8(filtered), true));
}

TEST(XMLTagFilter, DoesNotChangeDocumentsForANewerFrame)
{
    const LogFile log;
    CFdtVersionExtender_1_2_1 extender(c_status);
    EXPECT_EQ(extender.GetFdtVersion(), FdtVersion::V1_2_1);
    Text text(c_informationDocument);
    // All three filters get the information document, although two of them are meant for other
    // kinds. They must neither change it nor log anything.
    extender.GetXMLTagFilter().FilterInformationDocument(text);
    extender.GetXMLTagFilter().FilterParameterDocument(text);
    extender.GetXMLTagFilter().FilterFunctionsDocument(text);
    EXPECT_EQ(text, c_informationDocument);
    EXPECT_EQ(log.Records(), "");
}

TEST(XMLTagFilter, KeepsOnlyOneIconForAnOlderFrame)
{
    // Wraps the icons in a device type, filters it and lists the attributes of the icons that are
    // left, such as "path=2 ".
    const auto icons = [](std::u16string_view xml) {
        const XmlDocument document =
            LoadXml(Text(u"<fdt:DtmDeviceType xmlns:fdt='u'>").append(xml) + u"</fdt:DtmDeviceType>").document;
        CXMLTagFilter_1_2(c_status).FilterDeviceType(document.RootElement());
        Text left;
        for (const XmlNode& icon : document.Select(u"//fdt:DeviceIcon"))
            for (const XmlNode& attribute : icon.Attributes())
                left += attribute.Name() + u"=" + attribute.InnerText() + u" ";
        return ToUtf8(left);
    };
    // The icon without a deviceGraphicState is kept, even though it is not the first.
    EXPECT_EQ(icons(u"<fdt:DeviceIcon path='1' deviceGraphicState='oem'/><fdt:DeviceIcon path='2'/>"
                    u"<fdt:DeviceIcon path='3' deviceGraphicState='device'/>"),
              "path=2 ");
    // If every icon has a state, the first one is kept and loses its deviceGraphicState attribute,
    // since only the path is left.
    EXPECT_EQ(icons(u"<fdt:DeviceIcon path='1' deviceGraphicState='oem'/>"
                    u"<fdt:DeviceIcon path='2' deviceGraphicState='device'/>"),
              "path=1 ");
}

TEST(XMLTagFilter, AdaptsTheParameterDocumentToAnOlderFrame)
{
    const LogFile log;
    // Only the first of the three BusInformation elements stays, without its category, redundancy
    // and user-defined bus. Unlike in the information document, the classificationId of the device
    // type is kept. Elements are also filtered further down: TimeData is removed from UpperRange,
    // while NumberData stays.
    EXPECT_EQ(
        Filtered(
            &CXMLTagFilterBase::FilterParameterDocument,
            u"<FDT xmlns='p' xmlns:fdt='d' fdt:modifiedInDevice='1'>"
            u"<fdt:DtmDeviceType classificationId='flow'><fdt:DtmDocuments/></fdt:DtmDeviceType><DtmDevice>"
            u"<BusInformation fdt:busCategory='c'><fdt:BusRedundancy/><SlaveAddress/><UserDefinedBus/></BusInformation>"
            u"<BusInformation/><BusInformation/>"
            u"<fdt:ChannelInformation/><fdt:SemanticInformation/><fdt:LowerRawValue/><fdt:UpperRange>"
            u"<fdt:NumberData/><fdt:TimeData/></fdt:UpperRange></DtmDevice></FDT>"),
        "<FDT xmlns=\"p\" xmlns:fdt=\"d\"><fdt:DtmDeviceType classificationId=\"flow\"/><DtmDevice>"
        "<BusInformation><SlaveAddress/></BusInformation>"
        "<fdt:UpperRange><fdt:NumberData/></fdt:UpperRange></DtmDevice></FDT>");
    // Only this part of the log is compared. The surplus BusInformation elements are removed
    // before the remaining one is cleaned. They and UserDefinedBus are logged with level 2, the
    // other removals here with level 3.
    EXPECT_NE(LoggedChanges(log).find(
                  "2 Removed element \"BusInformation\" from ParameterDocument\n"
                  "2 Removed element \"BusInformation\" from ParameterDocument\n"
                  "3 Removed attribute \"fdt:busCategory\" from node \"BusInformation\" in ParameterDocument\n"
                  "3 Removed element \"fdt:BusRedundancy\" from ParameterDocument\n"
                  "2 Removed element \"UserDefinedBus\" from ParameterDocument\n"),
              std::string::npos)
        << LoggedChanges(log);
}

TEST(XMLTagFilter, AdaptsTheFunctionsDocumentToAnOlderFrame)
{
    const LogFile log;
    // A standard function whose application id the older frame lacks becomes an ordinary one. Here
    // fdtCalibration turns StandardFunctions into Functions and becomes its label, and fdtIdentify
    // does the same for the function inside, whose printable and resizable flags are renamed. The
    // group with fdtObserve stays a standard group, and only fdtMainOperation is dropped from its
    // list of ids.
    EXPECT_EQ(
        Filtered(
            &CXMLTagFilterBase::FilterFunctionsDocument,
            u"<FDT xmlns='f' xmlns:appId='a' defaultFunctionId='1'>"
            u"<StandardFunctions moduleId='1'><appId:ApplicationId applicationId='fdtCalibration'/>"
            u"<StandardFunction functionId='2' printableStandardFunction='1' resizableStandardFunction='0'>"
            u"<Status/><appId:ApplicationId applicationId='fdtIdentify'/></StandardFunction></StandardFunctions>"
            u"<StandardFunctions><appId:ApplicationId applicationId='fdtObserve'/><Function><appId:FDTApplicationIds>"
            u"<appId:ApplicationId applicationId='fdtForce'/><appId:ApplicationId applicationId='fdtMainOperation'/>"
            u"</appId:FDTApplicationIds></Function></StandardFunctions></FDT>"),
        "<FDT xmlns=\"f\" xmlns:appId=\"a\"><Functions label=\"fdtCalibration\">"
        "<Function functionId=\"2\" label=\"fdtIdentify\" printable=\"1\" "
        "resizable=\"0\"><Status/></Function></Functions>"
        "<StandardFunctions><appId:ApplicationId applicationId=\"fdtObserve\"/><Function><appId:FDTApplicationIds>"
        "<appId:ApplicationId "
        "applicationId=\"fdtForce\"/></appId:FDTApplicationIds></Function></StandardFunctions></FDT>");
    EXPECT_NE(
        LoggedChanges(log).find("2 Replaced element \"StandardFunctions\" with \"Functions\" from FunctionsDocument\n"),
        std::string::npos);
}

TEST(XMLTagFilter, ReturnsInvalidDocumentsUnchanged)
{
    // Takes the expected message from the exception class itself, so the test does not repeat its
    // wording.
    const std::string invalid = ToUtf8(CBaseException(u"", BaseErrorCode::InvalidArgument).GetErrorText());
    const struct
    {
        Filter filter;
        std::string xml;
        std::string reason;
    } cases[] = {
        {&CXMLTagFilterBase::FilterParameterDocument, "<other/>", invalid},
        {&CXMLTagFilterBase::FilterFunctionsDocument, "<other/>", invalid},
        {&CXMLTagFilterBase::FilterInformationDocument, "<FDT/>", invalid}, // Has no <FDTVersion> element.
        {&CXMLTagFilterBase::FilterParameterDocument, "no document", ""},
    };
    for (const auto& [filter, xml, reason] : cases) {
        const LogFile log;
        // The caller gets its text back and no exception, so a failed filter can be noticed only
        // in the log.
        EXPECT_EQ(Filtered(filter, FromUtf8(xml)), xml);
        EXPECT_TRUE(log.Records().starts_with("Level: 1, TAG1\n"));
        EXPECT_NE(log.Records().find(reason), std::string::npos) << log.Records();
        // The search starts behind the "Level" at position 0, so finding no other one means that
        // there is exactly one record.
        EXPECT_EQ(log.Records().find("Level", 1), std::string::npos) << log.Records();
    }
}

TEST(XMLTagFilter, LogsARemovalEvenIfThereWasNoAttributeToRemove)
{
    const LogFile log;
    // The text has no such attribute and stays the same, yet a removal is logged. A log line of
    // this kind therefore does not prove that the document was changed.
    EXPECT_EQ(Filtered(&CXMLTagFilterBase::FilterParameterDocument, u"<FDT/>"), "<FDT/>");
    EXPECT_EQ(LoggedChanges(log),
              "3 Removed attribute \"fdt:modifiedInDevice\" from node \"FDT\" in ParameterDocument\n");
}
