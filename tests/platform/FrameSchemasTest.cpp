// Uses the frame's XML schemas to validate the documents that frames, DTMs and channels exchange.
#include "platform/Files.h"
#include "platform/XmlSchemaCache.h"

#include <gtest/gtest.h>

namespace {
// Puts the schema files found below `folder` into one new cache. A file that cannot be added fails
// the test and is named in the output, but loading goes on, so one run shows all bad files. A
// folder without files gives an empty cache and no failure here.
std::shared_ptr<XmlSchemaCache> LoadSchemas(const std::filesystem::path& folder)
{
    auto cache = std::make_shared<XmlSchemaCache>();
    for (const std::filesystem::path& file : Files::ListFilesRecursively(folder))
        EXPECT_TRUE(cache->AddFile(file)) << file;
    return cache;
}

// Documents that both schema sets must accept. Each names its schemas through namespaces of the
// form "x-schema:" plus a schema file name. An element without a prefix belongs to the default
// namespace, while a prefixed element or attribute belongs to the schema bound to that prefix: in
// `<DtmDevice fdt:tag=...>` the element comes from DTMParameterSchema.xml, its attribute from
// FDTDataTypesSchema.xml. In the last document the root has no namespace at all, and only its
// child names a schema. A new entry must avoid whatever only one version knows, or one of the two
// checks fails.
constexpr std::u16string_view c_validInBothVersions[] = {
    uR"(<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>
    <FDTVersion major='1' minor='2'/><DtmDeviceTypes><fdt:DtmDeviceType><fdt:VersionInformation name='N'/>
    <fdt:DeviceIcon path='b'/></fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'
         fdt:storageState='transient' fdt:dataSetState='validModified'>
    <fdt:DtmDeviceType><fdt:VersionInformation name='Multiplexer'/></fdt:DtmDeviceType>
    <DtmDevice fdt:tag='KX20 [0]'>
    <fdt:ChannelReferences><fdt:ChannelReference idref='Channel_001'/></fdt:ChannelReferences>
    <BusInformation><SlaveAddress slaveAddress='0'/></BusInformation>
    <ExportedVariables><fdt:DtmVariables name='DTM Variables'>
    <fdt:DtmVariable name='PV'><fdt:Value><fdt:Variant dataType='float' byteLength='4'><fdt:NumberData number='1.5'/>
    </fdt:Variant></fdt:Value><fdt:Unit><fdt:EnumeratorVariable><fdt:Variable><fdt:EnumeratorEntry index='1' name='bar'/>
    </fdt:Variable></fdt:EnumeratorVariable></fdt:Unit><fdt:Ranges><fdt:Range><fdt:LowerRange/><fdt:UpperRange>
    <fdt:NumberData number='9'/></fdt:UpperRange></fdt:Range></fdt:Ranges><fdt:StatusInformation readAccess='1'
    writeAccess='0'><fdt:EnumeratorEntry index='0' name=''/></fdt:StatusInformation></fdt:DtmVariable>
    </fdt:DtmVariables></ExportedVariables></DtmDevice></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories>
    <fdt:BusCategory busCategory='P'><fdt:CommunicationTypeEntry communicationType='required'/></fdt:BusCategory>
    </fdt:BusCategories></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'
         xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' title=''>
    <fdt:VersionInformation name='' vendor='' version='' date=''/><DocumentVariables fdt:name=''>
    </DocumentVariables></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'
         xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='L' fdt:name='' help=''>
    <StandardFunction fdt:name='3' help='' printableStandardFunction='1' functionId='3'>
    <Status toggle='0' checked='0' hidden='0' enabled='1' separator='0'/>
    <appId:ApplicationId applicationId='fdtOnlineParameterize'/></StandardFunction>
    <Function fdt:name='10' help='' printable='0' label='A' hasGUI='1' resizable='1' functionId='10'>
    <Status toggle='0' checked='0' hidden='0' enabled='1' separator='0'/></Function></Functions></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'
         xmlns:ops='x-schema:FDTOperationPhaseSchema.xml'>
    <FDTFunctionCall func:functionId='3' ops:operationPhase='runtime'/></FDT>)",

    uR"(<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='operator' administrator='1'/>)",

    uR"(<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <FDTUserMessage messageType='messageStop' messageButtons='buttonsOk' messageDefault='' title='T'>
    <TextLine fdt:string='Text'/></FDTUserMessage></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMAuditTrailSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><AuditTrailEvent>
    <AuditTrailVariableEvent fdt:name='A'><ChangedFrom><AuditTrailVariable fdt:display='1'/></ChangedFrom>
    <ChangedTo><AuditTrailVariable fdt:display='2'/></ChangedTo></AuditTrailVariableEvent></AuditTrailEvent></FDT>)",

    uR"(<FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <FDTChannelType><fdt:VersionInformation name=''/></FDTChannelType>
    <FDTBasicChannel fdt:tag='LT-1' fdt:id='Channel_001'/></FDT>)",

    uR"(<FDT xmlns='x-schema:FDTFailSafeDataSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'/>)",

    uR"(<FDT xmlns='x-schema:DTMDeviceListSchema.xml'><DeviceList><Device slaveAddress='3'/></DeviceList></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMScanRequestSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' fdt:busCategory='P'
         scanMode='openGUI'><BusAddressRange busAddressBegin='0' busAddressEnd='63'/></FDT>)",

    uR"(<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' xmlns:h='x-schema:FDTHARTCommunicationSchema.xml'
                  xmlns:d='x-schema:DTMHARTDeviceSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <d:HARTDevice h:manufacturerId='222' h:deviceTypeId='17' fdt:subDeviceType='' h:shortAddress='0' fdt:tag='T'/>
    </TopologyScan>)",

    uR"(<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <ConnectRequest fdt:tag='T' longFrameRequired='1'>
    <LongAddress manufacturerId='222' deviceTypeId='17' address1='1' address2='2' address3='3'/>
    <ShortAddress shortAddress='0'/></ConnectRequest></FDT>)",

    uR"(<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <DataExchangeResponse commandNumber='0' communicationReference='AB-1'><fdt:CommunicationData byteArray='FE2603'/>
    <Status deviceStatus='64'><CommandResponse value='32'/></Status></DataExchangeResponse></FDT>)",

    uR"(<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:CommunicationError communicationError='abort' tag='P'/></FDT>)",
};

// Documents that the newer schemas must accept and the older ones must refuse. Some use schema
// files that the list above does not mention, such as DTMStateSchema.xml; others use known schemas
// with further content, such as `fdt:systemTag` in a ConnectRequest or StandardFunctions in place
// of single functions. One error is enough for a refusal. The first document has several additions
// at once, among them `release`, `build` and DtmSchemaPaths, so it proves only that the older
// schemas refuse at least one of them. To pin down a single addition, give it a small document of
// its own, like the one for `fdt:modifiedInDevice`.
constexpr std::u16string_view c_validOnlyInFdt121[] = {
    uR"(<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>
    <FDTVersion major='1' minor='2' release='1' build='0'/><DtmSchemaPaths/><DtmDeviceTypes>
    <fdt:DtmDeviceType classificationId='motor' dtmDevTypeID='x' dtmDevTypeIDVersion='1' deviceTypeInformationPath='p'>
    <fdt:VersionInformation name='N'/><fdt:DeviceIcon path='a' deviceGraphicState='device'/><fdt:DeviceIcon path='b'/>
    <fdt:DeviceBitmap path='c'/></fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <fdt:DtmDeviceType/><DtmDevice><fdt:ChannelReferences><fdt:ChannelReference idref='Channel_001'>
    <fdt:ChannelInformation><fdt:BusCategories><fdt:BusCategory busCategory='P'/></fdt:BusCategories><fdt:ChannelModes>
    <fdt:ChannelMode channelMode='communication'/></fdt:ChannelModes></fdt:ChannelInformation></fdt:ChannelReference>
    </fdt:ChannelReferences></DtmDevice></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' fdt:modifiedInDevice='1'>
    <fdt:DtmDeviceType/><DtmDevice/></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmDeviceType/>
    <DtmDevice><BusInformation><SlaveAddress/><UserDefinedBus/></BusInformation></DtmDevice></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:appId='x-schema:FDTApplicationIdSchema.xml'>
    <StandardFunctions><appId:ApplicationId applicationId='fdtCalibration'/></StandardFunctions></FDT>)",

    uR"(<FDT xmlns='x-schema:DTMStateSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmStateTransition>
    <PreviousState fdt:dtmStateMachine='online'/><CurrentState fdt:dtmStateMachine='communicationSet'/>
    <fdt:CommunicationError communicationError='abort' tag='P'/></DtmStateTransition></FDT>)",

    uR"(<FDT xmlns='x-schema:FDTConnectResponseSchema.xml'><ParentVersion><v:FDTVersion
    xmlns:v='x-schema:DTMInformationSchema.xml' major='1' minor='2' release='1' build='0'/></ParentVersion></FDT>)",

    uR"(<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <ConnectRequest fdt:tag='T' fdt:systemTag='S1'><ShortAddress shortAddress='0'/></ConnectRequest></FDT>)",

    uR"(<FDT xmlns:s='x-schema:FDTHARTScanIdentSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>
    <s:ScanIdentifications fdt:busCategory='P' resultState='final'/></FDT>)",
};

// Documents that neither version may accept. They are well-formed XML, so the error has to come
// from the schemas and not from the parser. They contain, in order, an attribute `patch`, an
// element Extra, the value 'guest' for `userLevel`, and a TopologyScan directly inside another
// one. Keep new entries well-formed too, since a syntax error would make the checks pass without
// testing a schema.
constexpr std::u16string_view c_invalid[] = {
    uR"(<FDT xmlns='x-schema:DTMInformationSchema.xml'><DtmInfo><FDTVersion major='1' minor='2' patch='3'/>
    <DtmDeviceTypes/></DtmInfo></FDT>)",
    uR"(<FDT xmlns='x-schema:DTMInformationSchema.xml'><DtmInfo><FDTVersion/><DtmDeviceTypes/><Extra/></DtmInfo></FDT>)",
    uR"(<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='guest'/>)",
    uR"(<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'><TopologyScan/></TopologyScan>)",
};

// Runs each document through both schema sets and compares only whether there is an error. The
// three lists stand for the outcomes accepted by both, accepted by the newer set only, and refused
// by both.
TEST(FrameSchemas, AcceptOnlyDocumentsOfTheirFdtVersion)
{
    // Each version needs its own cache, because the same namespace, such as
    // "x-schema:DTMInformationSchema.xml", must lead to different rules in each. Both are loaded
    // once and then shared by all documents below.
    const auto fdt12 = LoadSchemas(FDT_1_2_SCHEMAS);
    const auto fdt121 = LoadSchemas(FDT_1_2_1_SCHEMAS);
    // Returns the reason why loading failed, or "" if the document was accepted. The conversion to
    // UTF-8 lets GoogleTest print the reason as readable text when a check fails.
    const auto errorIn = [](std::u16string_view document, const std::shared_ptr<XmlSchemaCache>& schemas) {
        return ToUtf8(LoadXml(document, schemas).error.reason);
    };
    for (const std::u16string_view document : c_validInBothVersions) {
        // The document is added to the message because the check itself shows only the reason,
        // which would not tell which entry of the list failed.
        EXPECT_EQ(errorIn(document, fdt12), "") << ToUtf8(document);
        EXPECT_EQ(errorIn(document, fdt121), "") << ToUtf8(document);
    }
    for (const std::u16string_view document : c_validOnlyInFdt121) {
        // The two checks depend on each other. A document with a typing error would also pass this
        // one, and only the next one shows that the document is correct and that the refusal is
        // due to the older version.
        EXPECT_NE(errorIn(document, fdt12), "") << ToUtf8(document);
        EXPECT_EQ(errorIn(document, fdt121), "") << ToUtf8(document);
    }
    for (const std::u16string_view document : c_invalid) {
        EXPECT_NE(errorIn(document, fdt12), "") << ToUtf8(document);
        EXPECT_NE(errorIn(document, fdt121), "") << ToUtf8(document);
    }
}

// Loading a document also fills in attributes for which the schema has a default value. The root
// of a HART document thus gets a `schemaVersion` with the newer schemas and none with the older
// ones, so code that reads the attribute must be ready for both cases.
TEST(FrameSchemas, AddTheSchemaVersionToHartDocuments)
{
    // The text has no `schemaVersion`, so a value found after loading can come only from the
    // schemas.
    const Text abort =
        u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml'><Abort communicationReference='R'/></FDT>";
    // Loads the schemas of `folder` anew for each call, so that nothing from one version can
    // influence the result of the other.
    const auto version = [&](const char* folder) {
        return LoadXml(abort, LoadSchemas(folder)).document.RootElement().AttributeValue(u"schemaVersion");
    };
    EXPECT_EQ(version(FDT_1_2_1_SCHEMAS), u"1.21");
    // A missing attribute gives std::nullopt, which differs from an attribute with an empty value.
    EXPECT_EQ(version(FDT_1_2_SCHEMAS), std::nullopt);
}
} // namespace
