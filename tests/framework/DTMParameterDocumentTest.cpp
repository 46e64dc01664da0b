/*
 * These tests cover the parameter document, which works in two ways depending on Initialize().
 * With a DTM, GetParameters() writes the DTM's current state, address and channels into the XML at
 * each call. With a null DTM, the document holds the XML of another DTM and changes only through
 * its setters. The helpers supply a DTM with known channels, the XML expected for it and a check
 * against the schemas of a given FDT version.
 */
#include "framework/data/DTMParameterDocument.h"

#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/frame/FdtVersionExtender.h"
#include "tests/framework/DtmStandIn.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"

namespace {

// The busCategoryName attribute does not appear in the expected parameter document. Only the
// busCategory id is carried over into the channel reference.
constexpr std::u16string_view c_hartProtocols =
    u"<FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories>"
    u"<fdt:BusCategory busCategory='036D1498-387B-11D4-86E1-00E0987270B9' busCategoryName='HART'/>"
    u"</fdt:BusCategories></FDT>";

// The values set here reappear in ExpectedDocument(), so both must be changed together. The last
// part of a channel path becomes its idref, as in S1/Channel_001 and Channel_001. The number is a
// set of mode flags: 1 gives the communication mode alone, 7 gives three modes and 0 gives none.
struct DtmWithChannels : DtmStandIn
{
    DtmWithChannels()
    {
        InitNew();
        dataSetState = FdtDataSetState::ValidModified;
        isModifiedInDevice = true;
        // Address 0 is a real address and must be written as slaveAddress='0', not left out as if
        // it were unset.
        busAddress.SetSlaveAddress(0);
        AddChannel(u"S1/Channel_001", 1, c_hartProtocols);
        AddChannel(u"S1/Channel_002", 1, u"");
    }
};

// Returns the expected parameter document. `extraAttributes` are additional attributes of the root element, which only
// newer frame applications receive.
Text ExpectedDocument(std::u16string_view extraAttributes)
{
    // The storage state is transient because the DTM has not been saved yet. The extra attributes
    // go in before the bracket that closes the root tag, and an empty text adds nothing.
    return Text(u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
                u"fdt:storageState='transient' fdt:dataSetState='validModified' ")
               .append(extraAttributes) +
           u"><fdt:DtmDeviceType><fdt:VersionInformation name='Zorvik KX20 Multiplexer'/></fdt:DtmDeviceType>"
           u"<DtmDevice fdt:tag='KX20 [0]'><fdt:ChannelReferences>"
           u"<fdt:ChannelReference idref='Channel_001'><fdt:ChannelInformation>"
           u"<fdt:BusCategories><fdt:BusCategory "
           u"busCategory='036D1498-387B-11D4-86E1-00E0987270B9'/></fdt:BusCategories>"
           u"<fdt:ChannelModes><fdt:ChannelMode channelMode='communication'/></fdt:ChannelModes>"
           u"</fdt:ChannelInformation></fdt:ChannelReference>"
           u"<fdt:ChannelReference idref='Channel_002'/></fdt:ChannelReferences>"
           u"<BusInformation><SlaveAddress slaveAddress='0'/></BusInformation></DtmDevice></FDT>";
}

// Checks the XML with a loader of its own, so the caller chooses the schema set for each check. If
// the schemas cannot be loaded, the test is marked as failed but the check still runs.
bool MatchesSchemas(const char* schemas, const Text& xml)
{
    CXMLLoader frame;
    EXPECT_TRUE(frame.LoadSchemaCache(schemas));
    return frame.IsValid(u"Test", xml, true);
}

// The null DTM means that there is no state to write into the XML, so GetParameters() gives back
// what was passed in.
CDTMParameterDocument CreateDocumentOfOtherDtm(std::u16string_view xml)
{
    CDTMParameterDocument document;
    document.Initialize(nullptr, xml);
    return document;
}

} // namespace

TEST(DTMParameterDocument, ContainsTheStateOfItsDtm)
{
    DtmWithChannels dtm;
    CDTMParameterDocument document;
    document.Initialize(&dtm);
    const Text xml = document.GetParameters();
    EXPECT_SAME_XML(xml, ExpectedDocument(u"fdt:modifiedInDevice='1'"));
    // A second call must update the elements written by the first one and not add them again.
    EXPECT_SAME_XML(document.GetParameters(), xml);
    EXPECT_TRUE(MatchesSchemas(FDT_1_2_1_SCHEMAS, xml));

    // Saving turns the storage state from transient to persistent. With an empty channel
    // dictionary, the ChannelReferences element disappears entirely instead of staying behind
    // without children.
    dtm.manager.Save(MakeMemoryStream().Get(), true);
    dtm.channels = MakeObject<ChannelDictionary>();
    const Text later = document.GetParameters();
    EXPECT_NE(later.find(u"fdt:storageState=\"persistent\""), Text::npos);
    EXPECT_EQ(later.find(u"ChannelReferences"), Text::npos);
}

TEST(DTMParameterDocument, IsValidForAnOlderFrameAfterFiltering)
{
    DtmWithChannels dtm;
    dtm.fdtVersion = FdtVersion::V1_2;
    CDTMParameterDocument document;
    document.Initialize(&dtm);
    Text xml = document.GetParameters();
    EXPECT_SAME_XML(xml, ExpectedDocument(u""));
    // Leaving out the modifiedInDevice attribute is not enough for the 1.2 schemas. The XML passes
    // only after the filter has changed it in place.
    EXPECT_FALSE(MatchesSchemas(FDT_1_2_SCHEMAS, xml));
    CFdtVersionExtender_1_2(dtm).GetXMLTagFilter().FilterParameterDocument(xml);
    EXPECT_TRUE(MatchesSchemas(FDT_1_2_SCHEMAS, xml));
}

TEST(DTMParameterDocument, DoesNotListChannelsOfTheInternalTopologyAgain)
{
    DtmWithChannels dtm;
    // The apostrophe would end a quoted XPath string, so this id checks that such names survive.
    // The next channel has a path ending in a slash, which gives an empty idref, and its protocols
    // name no bus category, so only an empty ChannelModes element remains.
    dtm.AddChannel(u"it's", 7, c_hartProtocols);
    dtm.AddChannel(u"S1/", 0, u"<FDT/>");
    CDTMParameterDocument document;
    // Channel_001 is already referenced under InternalTopology, so the list built from the DTM's
    // channels must skip it and start with Channel_002.
    document.Initialize(&dtm, u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmDevice><InternalTopology>"
                              u"<fdt:ChannelReference idref='Channel_001'/></InternalTopology></DtmDevice></FDT>");
    // Called for its effect: it brings the document up to date before its elements are inspected.
    document.GetParameters();
    EXPECT_SAME_XML(document.GetDocument().SelectOne(u"//DtmDevice/fdt:ChannelReferences").ToXml(),
                    u"<fdt:ChannelReferences xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                    u"<fdt:ChannelReference idref='Channel_002'/>"
                    u"<fdt:ChannelReference idref=\"it's\"><fdt:ChannelInformation><fdt:BusCategories>"
                    u"<fdt:BusCategory busCategory='036D1498-387B-11D4-86E1-00E0987270B9'/></fdt:BusCategories>"
                    u"<fdt:ChannelModes><fdt:ChannelMode channelMode='communication'/>"
                    u"<fdt:ChannelMode channelMode='moduleSlot'/><fdt:ChannelMode channelMode='processValue'/>"
                    u"</fdt:ChannelModes></fdt:ChannelInformation></fdt:ChannelReference>"
                    u"<fdt:ChannelReference idref=''><fdt:ChannelInformation><fdt:ChannelModes/>"
                    u"</fdt:ChannelInformation></fdt:ChannelReference></fdt:ChannelReferences>");

    // Protocol text that is not XML makes the whole call fail, whereas the empty text of
    // Channel_002 is accepted and merely yields a reference without channel information.
    dtm.AddChannel(u"broken", 1, u"no XML");
    EXPECT_TRUE(Failure([&] { document.GetParameters(); }).starts_with("526 "));
}

TEST(DTMParameterDocument, DoesNotChangeTheDocumentsOfOtherDtms)
{
    GetLanguageSupport().SetText(u"KEY", u"Text");
    constexpr std::u16string_view xml =
        u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
        u"fdt:dataSetState='allDataLoaded'><DtmDevice fdt:tag='{036D1498-387B-11D4-86E1-00E0987270B9}'><fdt:"
        u"ChannelReferences/><ExportedVariables/></DtmDevice></FDT>";
    // The tag has the same braces as a text key but must be kept unchanged, while {KEY} in the
    // short document below is translated.
    CDTMParameterDocument document = CreateDocumentOfOtherDtm(xml);
    EXPECT_SAME_XML(document.GetParameters(), xml);
    EXPECT_EQ(document.GetTag(), u"{036D1498-387B-11D4-86E1-00E0987270B9}");
    EXPECT_EQ(document.GetDataSetState(), FdtDataSetState::AllDataLoaded);
    EXPECT_TRUE(document.HasExportedVariables());
    EXPECT_FALSE(document.IsModifiedInDevice());
    EXPECT_EQ(CreateDocumentOfOtherDtm(u"<FDT a='{KEY}'/>").GetXML(), u"<FDT a=\"Text\"/>");

    document.SetTag(u"new");
    document.SetDataSetState(FdtDataSetState::Default);
    document.SetModifiedInDevice(true);
    CSlaveAddressInfo busAddress, read;
    busAddress.SetSlaveAddress(1);
    document.SetBusInformation(busAddress);
    // The second address replaces the first, so the document has a single BusInformation element.
    // It is placed before ExportedVariables, not appended at the end.
    busAddress.SetSlaveAddress(2);
    document.SetBusInformation(busAddress);
    EXPECT_SAME_XML(document.GetXML(),
                    u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
                    u"fdt:dataSetState='default' fdt:modifiedInDevice='1'><DtmDevice fdt:tag='new'>"
                    u"<fdt:ChannelReferences/><BusInformation><SlaveAddress slaveAddress='2'/></BusInformation>"
                    u"<ExportedVariables/></DtmDevice></FDT>");
    // Reading into a separate object ensures that the 2 comes from the document and not from the
    // address set above.
    document.GetBusInformation(read);
    EXPECT_EQ(read.GetSlaveAddress(), 2);
    EXPECT_TRUE(document.IsModifiedInDevice());
}

TEST(DTMParameterDocument, ToleratesMissingElements)
{
    // The attribute lacks the fdt prefix. SetDataSetState() leaves it alone and adds no other, so
    // the Default read below is not a stored value.
    CDTMParameterDocument document = CreateDocumentOfOtherDtm(u"<FDT dataSetState='x'/>");
    document.SetTag(u"new"); // Has no effect, because the document has no element for the tag.
    document.SetDataSetState(FdtDataSetState::Default);
    EXPECT_EQ(document.GetXML(), u"<FDT dataSetState=\"x\"/>");
    EXPECT_EQ(document.GetDataSetState(), FdtDataSetState::Default);
    EXPECT_EQ(document.GetTag(), u"");
    // Unlike SetTag(), this call reports the missing element as an error.
    EXPECT_EQ(Failure([&] { document.SetBusInformation(CSlaveAddressInfo()); }), "E_POINTER");

    DtmWithChannels dtm;
    // The failed call drops the previous content too. GetXML() then returns an empty text, while
    // GetParameters() throws.
    EXPECT_TRUE(Failure([&] { document.Initialize(&dtm, u"no XML"); }).starts_with("526 "));
    EXPECT_EQ(document.GetXML(), u"");
    EXPECT_EQ(Failure([&] { document.GetParameters(); }), "528 ");
}
