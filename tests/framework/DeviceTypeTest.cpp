#include "framework/data/DeviceType.h"

#include "framework/base/XMLLoader.h"
#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/StandIns.h"

#include <fstream>

namespace {

Text DeviceTypeWith(std::u16string_view content, std::u16string_view attributes = {})
{
    return Text(u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml' ").append(attributes) + u">" +
           Text(content) + u"</fdt:DtmDeviceType>";
}

CDeviceType Load(std::u16string_view content, std::u16string_view attributes = {})
{
    CDeviceType deviceType;
    deviceType.ReadFromXML(u"<FDT><Types>" + DeviceTypeWith(content, attributes) + u"</Types></FDT>");
    return deviceType;
}

using GraphicState = DeviceGraphicState;
using Communication = BusCategoryCommunication;

} // namespace

TEST(DeviceType, ThrowsIfItHasNoXmlElement)
{
    CDeviceType deviceType;
    EXPECT_TRUE(deviceType.IsDirty());
    EXPECT_EQ(Failure([&] { deviceType.GetNode(); }), "528 ");
    EXPECT_EQ(Failure([&] { deviceType.GetDeviceTypeId(); }), "528 ");
    EXPECT_EQ(Failure([&] { deviceType.SetDtmDevTypeID(u"a"); }), "528 ");
    EXPECT_EQ(Failure([&] { deviceType.SetDeviceTypeInformationFromFile("none"); }), "528 ");
    EXPECT_EQ(Failure([&] { deviceType.GetDeviceIcon(GraphicState::None); }), "528 ");
    EXPECT_EQ(Failure([&] { deviceType.IsEqual(deviceType); }), "E_POINTER");

    deviceType = Load(u"");
    EXPECT_EQ(Failure([&] { deviceType.ReadFromXML(u"<other/>"); }), "526 <other/>");
    // The failed call must not change the device type.
    EXPECT_EQ(NormalizeXml(deviceType.WriteToXML()), NormalizeXml(DeviceTypeWith(u"")));
}

TEST(DeviceType, DoesNotChangeTheVersionInformationOfItsVariants)
{
    constexpr std::u16string_view c_variants = u"<fdt:DeviceTypeVariants><fdt:DeviceTypeVariant>"
                                               u"<fdt:VersionInformation name='variant'/></fdt:DeviceTypeVariant>"
                                               u"</fdt:DeviceTypeVariants>";
    CDeviceType deviceType = Load(c_variants);
    deviceType.SetVersionInfo(u"N", u"V", u"1.0", u"2009-03-02");
    EXPECT_SAME_XML(deviceType.WriteToXML(),
                    DeviceTypeWith(u"<fdt:VersionInformation name='N' vendor='V' version='1.0' date='2009-03-02'/>" +
                                   Text(c_variants)));
}

TEST(DeviceType, ReadsAndWritesItsFields)
{
    const StatusStandIn status;
    CDeviceType deviceType(DeviceTypeWith(u"<fdt:BusCategories/>", u"manufacturerId='-1'"), &status);
    EXPECT_TRUE(deviceType.IsDirty());
    EXPECT_EQ(Failure([&] { deviceType.GetVerInfo_Name(); }), "558 fdt:VersionInformation/@name");
    EXPECT_EQ(deviceType.GetVerInfo_Vendor() + deviceType.GetVerInfo_Version() + deviceType.GetVerInfo_Date(true), u"");
    EXPECT_EQ(Failure([&] { deviceType.GetManufacturerId(); }), "Input format is not valid");
    EXPECT_EQ(Failure([&] { deviceType.GetDeviceTypeId(); }), "Input is empty");

    deviceType.SetVersionInfo(u"N", u"V", u"1.0", u"2009-03-02");
    deviceType.SetDeviceTypeId(4000000000);
    deviceType.SetSubDeviceType(u"S");
    deviceType.SetDtmDevTypeID(u"ID");
    deviceType.SetDtmDevTypeIDVersion(-1);
    deviceType.SetDeviceTypeInformationFromString(u"I");
    EXPECT_SAME_XML(deviceType.WriteToXML(),
                    DeviceTypeWith(u"<fdt:VersionInformation name='N' vendor='V' version='1.0' date='2009-03-02'/>"
                                   u"<fdt:BusCategories/>",
                                   u"manufacturerId='-1' deviceTypeId='4000000000' subDeviceType='S' dtmDevTypeID='ID' "
                                   u"dtmDevTypeIDVersion='-1' deviceTypeInformation='I'"));
    EXPECT_EQ(deviceType.GetVerInfo_Name() + deviceType.GetVerInfo_Vendor() + deviceType.GetVerInfo_Version(),
              u"NV1.0");
    EXPECT_EQ(deviceType.GetVerInfo_Date(), u"2009-03-02");
    EXPECT_NE(deviceType.GetVerInfo_Date(true), u"2009-03-02");
    EXPECT_EQ(deviceType.GetDeviceTypeId(), 4000000000);
    EXPECT_EQ(deviceType.GetSubDeviceType() + deviceType.GetDtmDevTypeID(), u"SID");
    EXPECT_EQ(deviceType.GetDeviceTypeInformation(), u"I");
    EXPECT_EQ(Failure([&] { deviceType.GetDtmDevTypeIDVersion(); }), "Input format is not valid");
}

TEST(DeviceType, SharesItsXmlElementWithItsCopies)
{
    CDeviceType first = Load(u"");
    EXPECT_FALSE(first.IsDirty());
    CDeviceType second = first;
    second.SetSubDeviceType(u"new");
    EXPECT_EQ(first.GetSubDeviceType(), u"new");
    EXPECT_FALSE(first.IsDirty());
    EXPECT_TRUE(second.IsDirty());

    first.GetNode().SetAttribute(u"subDeviceType", u"changed in a copy");
    EXPECT_EQ(first.GetSubDeviceType(), u"new");
    EXPECT_TRUE(first.IsEqual(Load(u"<fdt:SupportedLanguages/>", u"subDeviceType='new'")));
    EXPECT_FALSE(first.IsEqual(Load(u"", u"subDeviceType='old'")));
}

TEST(DeviceType, ReadsItsInformationFromAFile)
{
    struct OlderFrame final : StatusStandIn
    {
        FdtVersion GetFdtVersion() const override { return FdtVersion::V1_2; }
    };
    const StatusStandIn frame;
    const OlderFrame olderFrame;
    const LogFile log;
    const std::filesystem::path file = Settings::HomeFolder() / "information.txt",
                                empty = Settings::HomeFolder() / "empty.txt";
    std::ofstream(file) << "Größe";
    std::ofstream(empty).flush();
    const Text path = u"deviceTypeInformationPath='" + Files::ToText(file) + u"'";
    const Text emptyPath = u"deviceTypeInformationPath='" + Files::ToText(empty) + u"'";
    const struct
    {
        const IDTMStatus* status;
        std::filesystem::path file;
        Text attributes;
    } cases[] = {{&frame, file, u"deviceTypeInformation='Größe' " + path},
                 {&olderFrame, file, u"deviceTypeInformation='Größe'"},
                 {nullptr, file, u"deviceTypeInformation='Größe'"},
                 {&frame, empty, emptyPath},
                 {&olderFrame, empty, u""},
                 {&frame, Settings::HomeFolder() / "missing", u""}};
    for (const auto& [status, source, attributes] : cases) {
        CDeviceType deviceType(DeviceTypeWith(u""), status);
        deviceType.ResetDirty();
        deviceType.SetDeviceTypeInformationFromFile(source);
        EXPECT_SAME_XML(deviceType.WriteToXML(), DeviceTypeWith(u"", attributes));
        EXPECT_EQ(deviceType.IsDirty(), !attributes.empty());
    }
    EXPECT_NE(log.Records().find("Missing File"), std::string::npos);
}

TEST(DeviceType, ReturnsItsProtocols)
{
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    constexpr std::u16string_view begin = u"<FDT xmlns='x-schema:DTMProtocolsSchema.xml' "
                                          u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories>";
    constexpr std::u16string_view end = u"</fdt:BusCategories></FDT>";
    constexpr std::u16string_view p = u"<fdt:BusCategory busCategory='P'>"
                                      u"<fdt:CommunicationTypeEntry communicationType='required'/></fdt:BusCategory>";
    CDeviceType deviceType = Load(u"<fdt:BusCategories><fdt:BusCategory busCategory='P'/></fdt:BusCategories>");
    EXPECT_EQ(Failure([&] { deviceType.ExtractSupportedProtocols(); }), "536 ");
    EXPECT_SAME_XML(deviceType.ExtractRequiredProtocols(), Text(begin) + Text(p) + Text(end));
    EXPECT_NE(deviceType.WriteToXML().find(u"communicationType=\"required\""), Text::npos);
    EXPECT_FALSE(deviceType.IsDirty());

    deviceType.AddBusCategory(u"Q", u"", Communication::Both);
    deviceType.AddBusCategory(u"R", u"Name", Communication::Supported);
    EXPECT_TRUE(deviceType.IsDirty());
    constexpr std::u16string_view q =
        u"<fdt:BusCategory busCategory='Q'><fdt:CommunicationTypeEntry communicationType='supported'/>"
        u"<fdt:CommunicationTypeEntry communicationType='required'/></fdt:BusCategory>";
    constexpr std::u16string_view r = u"<fdt:BusCategory busCategory='R' busCategoryName='Name'>"
                                      u"<fdt:CommunicationTypeEntry communicationType='supported'/></fdt:BusCategory>";
    EXPECT_SAME_XML(deviceType.ExtractSupportedProtocols(), Text(begin) + Text(r) + Text(q) + Text(end));
    EXPECT_SAME_XML(deviceType.ExtractRequiredProtocols(), Text(begin) + Text(q) + Text(p) + Text(end));
    EXPECT_TRUE(deviceType.HasProtocol(u"q"));
    EXPECT_FALSE(deviceType.HasProtocol(u"S"));
}

TEST(DeviceType, FindsThePictureForAGraphicState)
{
    CDeviceType deviceType = Load(u"<fdt:DeviceIcon path='a'/><fdt:DeviceBitmap path='b'/>");
    // A single icon without a state is used for all states, but a single bitmap is not.
    EXPECT_EQ(deviceType.GetDeviceIcon(GraphicState::Diagnosis), u"a");
    EXPECT_EQ(deviceType.GetDeviceBitmap(GraphicState::Diagnosis), u"");
    EXPECT_EQ(deviceType.GetDeviceBitmap(GraphicState::None), u"b");
    EXPECT_EQ(Load(u"<fdt:DeviceIcon path='a' deviceGraphicState='oem'/>").GetDeviceIcon(GraphicState::Device), u"");

    deviceType.AddDeviceIcon(GraphicState::None, u"c");
    deviceType.AddDeviceIcon(GraphicState::Device, u"d");
    deviceType.AddDeviceIcon(GraphicState::Device, u"e");
    deviceType.AddDeviceBitmap(GraphicState::None, u"f");
    EXPECT_SAME_XML(deviceType.WriteToXML(),
                    DeviceTypeWith(u"<fdt:DeviceIcon path='e' deviceGraphicState='device'/>"
                                   u"<fdt:DeviceIcon path='d' deviceGraphicState='device'/><fdt:DeviceIcon path='c'/>"
                                   u"<fdt:DeviceBitmap path='f' deviceGraphicState=''/><fdt:DeviceBitmap path='b'/>"));
    EXPECT_EQ(deviceType.GetDeviceIcon(GraphicState::Diagnosis), u"");
    EXPECT_EQ(deviceType.GetDeviceIcon(GraphicState::None), u"c");
    EXPECT_EQ(deviceType.GetDeviceIcon(GraphicState::Device), u"e");
}

TEST(DeviceType, FindsDocumentsByClassificationAndLanguage)
{
    using Class = DocumentClassification;
    CDeviceType deviceType = Load(u"");
    deviceType.AddDtmDocument(Class::Help, 0, {DtmDocumentKind::File, u"L1", u"it's a file", u""});
    EXPECT_EQ(deviceType.GetDtmDocument(Class::Help, 1033).value().location, u"it's a file");

    deviceType.AddDtmDocument(Class::Help, 1031, {DtmDocumentKind::Program, u"L2", u"viewer", u"-x"});
    deviceType.AddDtmDocument(Class::Miscellaneous, 0, {DtmDocumentKind::Url, u"L3", u"http://x", u""});
    // One document now has a language (1031). Searches therefore compare the language, and find nothing for 1033.
    EXPECT_FALSE(deviceType.GetDtmDocument(Class::Help, 1033));
    EXPECT_FALSE(deviceType.GetDtmDocument(Class::OrderingInformation, 0));
    const DtmDocumentLink program = deviceType.GetDtmDocument(Class::Help, 1031).value();
    EXPECT_EQ(program.kind, DtmDocumentKind::Program);
    EXPECT_EQ(program.label + program.location + program.programArguments, u"L2viewer-x");
    EXPECT_EQ(deviceType.GetDtmDocument(Class::Miscellaneous, 0).value().kind, DtmDocumentKind::Url);

    const Text before = deviceType.WriteToXML();
    EXPECT_EQ(Failure([&] { deviceType.AddDtmDocument(Class::Help, 0, {DtmDocumentKind{5}, u"", u"", u""}); }), "551 ");
    EXPECT_EQ(deviceType.WriteToXML(), before);
}

TEST(DeviceType, ListsDataSetFormats)
{
    const LogFile log;
    CDeviceType deviceType = Load(u"");
    deviceType.AddSupportedDataSetFormat(u"1", LevelOfSupport::Full, u"");
    EXPECT_FALSE(deviceType.IsDirty());
    EXPECT_NE(log.Records().find("You should call CDeviceType::AddCurrentDataSetFormat first."), std::string::npos);

    deviceType.AddCurrentDataSetFormat(u"2", u"");
    EXPECT_EQ(deviceType.WriteToXML().find(u"description"), Text::npos);
    deviceType.AddSupportedDataSetFormat(u"1", LevelOfSupport::Partial, u"");
    deviceType.AddCurrentDataSetFormat(u"3", u"D");
    EXPECT_EQ(deviceType.GetCurrentDataSetFormat(), u"3");
    EXPECT_SAME_XML(deviceType.WriteToXML(),
                    DeviceTypeWith(u"<fdt:DataSetFormats><fdt:Current dataSetID='3' description='D'/>"
                                   u"<fdt:Supported dataSetID='1' levelOfSupport='partial' description=''/>"
                                   u"</fdt:DataSetFormats>"));
}

// The schema requires a fixed order of elements, but the functions that add them can be called in any order.
TEST(DeviceType, WritesItsElementsInTheOrderOfTheSchema)
{
    CDeviceType deviceType = Load(u"<fdt:SupportedLanguages/><fdt:ClassificationIds/>");
    deviceType.AddCurrentDataSetFormat(u"1", u"D");
    deviceType.AddSupportedDataSetFormat(u"0", LevelOfSupport::Full, u"");
    deviceType.AddDeviceBitmap(GraphicState::Oem, u"b");
    deviceType.AddDtmDocument(DocumentClassification::Help, 1033, {DtmDocumentKind::Program, u"L", u"v", u"-x"});
    deviceType.AddDeviceIcon(GraphicState::Device, u"i");
    deviceType.AddBusCategory(u"P", u"N", Communication::Both);
    deviceType.SetVersionInfo(u"N", u"", u"", u"");
    GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS);
    EXPECT_EQ(Failure([&] { GetXMLLoader().Validate(u"Test", deviceType.WriteToXML(), true); }), "none");
}
