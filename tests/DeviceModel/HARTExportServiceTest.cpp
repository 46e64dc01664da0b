/*
 * Checks how device variables are written to and read from the exported part of a parameter
 * document. Export replaces that part with the variables registered by id, taking their values
 * from the offline store. Import finds each variable by name, changes it only if the document
 * grants write access, and applies the new values to the offline store. Changes are announced to
 * the audit trail and failures to the frame. Both kinds of signal end up in the recording frame,
 * where the tests fetch them.
 */
#include "DeviceModel/dataset/HARTExportService.h"

#include "DeviceModel/dataset/AuditService.h"
#include "DeviceModel/parameters/DateParameter.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/NumberParameters.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "framework/data/DTMParameterDocument.h"
#include "tests/DeviceModel/RecordingFrame.h"
#include "tests/DeviceModel/Stores.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/SameXml.h"

namespace {

// Exported variables carry this status. An import therefore ignores an unedited export, and the
// tests must change writeAccess to make a variable writable.
const Text c_readOnlyStatus =
    u"<fdt:StatusInformation readAccess='1' writeAccess='0'><fdt:EnumeratorEntry index='0' name=''/>"
    u"</fdt:StatusInformation>";

// Wraps `variables` in a complete parameter document.
Text ParameterDocument(const Text& variables)
{
    return u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
           u"<DtmDevice fdt:tag='KX20'><ExportedVariables><fdt:DtmVariables name='DTM Variables'>" +
           variables + u"</fdt:DtmVariables></ExportedVariables></DtmDevice></FDT>";
}

Text Replace(Text text, std::u16string_view old, std::u16string_view replacement)
{
    // Only the first occurrence is replaced. If `old` does not occur, replace() throws
    // std::out_of_range, so a mistyped pattern cannot pass unnoticed.
    return text.replace(text.find(old), old.size(), replacement);
}

// Both stores contain a parameter p1 with id 1, but with the values 3 offline and 7 online. The
// value in a result therefore tells which store was used.
class HARTExportService : public testing::Test
{
protected:
    HARTExportService()
    {
        audit.StartService();
        // This online value must not be exported: the service always uses the offline store.
        AddParameter(stores.online.factory.CreateNumericParameter(1, u"p1", ValueType::EUInt8), u"7");
    }

    // Sets the value of a new parameter and registers its name.
    template <typename Parameter>
    Parameter& AddParameter(Parameter* parameter, std::u16string_view value)
    {
        Text error;
        EXPECT_TRUE(parameter->SetFromEngineeringValue(value, error)) << ToUtf8(error);
        // The service under test works with the services of the online store, so the names of
        // offline parameters must be registered there too.
        stores.online.services.GetNameLookup().RegisterName(parameter->GetID(), parameter->GetName());
        return *parameter;
    }

    Text Export()
    {
        // The document already contains a variable, so a test would notice if an export added to
        // the old content instead of replacing it.
        document.Initialize(nullptr, ParameterDocument(u"<fdt:DtmVariable name='stale'/>"));
        service.ExportVariables(document);
        return document.GetXML();
    }
    void Import(const Text& xml)
    {
        document.Initialize(nullptr, xml);
        service.ImportVariables(document);
    }

    const LogFile log;
    Stores stores;
    // The initializer calls AddParameter(), which uses `stores`. This member must therefore stay
    // below `stores`.
    CPrimitiveParameter& p1 =
        AddParameter(stores.offline.factory.CreateNumericParameter(1, u"p1", ValueType::EUInt8), u"3");
    RecordingFrame frame;
    CAuditService audit{stores.online.services, frame};
    CHARTExportService service{stores.online.services, stores.parameters, audit, frame};
    CDTMParameterDocument document;
    const Text exported =
        ParameterDocument(u"<fdt:DtmVariable name='p1'><fdt:Value><fdt:Variant dataType='int' byteLength='1'>"
                          u"<fdt:NumberData number='3'/></fdt:Variant></fdt:Value>" +
                          c_readOnlyStatus + u"</fdt:DtmVariable>");
};

TEST_F(HARTExportService, ExportsOnlyRegisteredVariables)
{
    // With nothing to export, the whole ExportedVariables element disappears, including the stale
    // variable.
    EXPECT_SAME_XML(Export(), u"<FDT xmlns='x-schema:DTMParameterSchema.xml' "
                              u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmDevice fdt:tag='KX20'/></FDT>");
    EXPECT_TRUE(service.AddExportedVariable(1));
    // Registering an id twice is refused and does not duplicate the variable in the export.
    EXPECT_FALSE(service.AddExportedVariable(1));
    EXPECT_SAME_XML(Export(), exported);
}

TEST_F(HARTExportService, DescribesEveryKindOfValue)
{
    CParameterFactory& factory = stores.offline.factory;
    CNumericParameter& real = AddParameter(factory.CreateNumericParameter(2, u"real", ValueType::EFloat), u"5");
    // The value 5 lies outside the range 0 to 1. The variable is exported as invalid with the
    // number 0 instead of 5.
    real.SetRanges({{0, 1}});
    // The format also applies to the limits of the range, which appear as 0.0 and 1.0.
    real.SetFormat(u"%.1f");
    // Packed ASCII stores a character in 6 bits, so 8 characters take 8 * 6 / 8 = 6 bytes. The
    // apostrophe and the angle bracket must be escaped in the XML.
    AddParameter(factory.CreateStringParameter(3, u"text", ValueType::EPackedAscii, 8), u"A'<12345");
    AddParameter(factory.CreateDateParameter(4, u"day"), u"2024-02-29");
    CEnumParameter& choice = *factory.CreateEnumParameter(5, u"choice", ValueType::EEnum8);
    choice.AddPossibleValue(1, u"ON_KEY", {});
    AddParameter(&choice, u"1");
    CBitEnumParameter& bits = *factory.CreateBitEnumParameter(6, u"bits", ValueType::EBitEnum8);
    bits.AddPossibleValue(128, u"TOP_KEY", {});
    // 129 is 128 + 1. The possible value 128 alone does not describe this combination, so the
    // exported name is UNKNOWN_VALUE.
    AddParameter(&bits, u"129");
    // Ids 7, 8 and 99 do not appear in the expected document: 7 has neither a registered name nor
    // an entered value, 8 is a collection, and 99 does not exist. They must not disturb the other
    // variables.
    factory.CreateBitEnumParameter(7, u"wide", ValueType::EBitEnum16);
    factory.CreateCollection(8, u"collection");
    for (const std::uint32_t id : {2, 3, 4, 5, 6, 7, 8, 99})
        service.AddExportedVariable(id);

    // The arguments are inserted in the middle of tags. `attributes` starts with the quoted name
    // and may add further attributes, and `variant` starts with the quoted data type and must also
    // close the opening tag.
    const auto variable = [](const Text& attributes, const Text& variant, const Text& more = {}) {
        return u"<fdt:DtmVariable name=" + attributes + u"><fdt:Value><fdt:Variant dataType=" + variant +
               u"</fdt:Variant></fdt:Value>" + more + c_readOnlyStatus + u"</fdt:DtmVariable>";
    };
    EXPECT_SAME_XML(
        Export(),
        ParameterDocument(
            variable(u"'real' statusFlag='invalid'", u"'float' byteLength='4'><fdt:NumberData number='0'/>",
                     u"<fdt:Ranges><fdt:Range><fdt:LowerRange><fdt:NumberData number='0.0'/></fdt:LowerRange>"
                     u"<fdt:UpperRange><fdt:NumberData number='1.0'/></fdt:UpperRange></fdt:Range></fdt:Ranges>") +
            variable(u"'text'", u"'packedAscii' byteLength='6'><fdt:StringData string='A&apos;&lt;12345'/>") +
            variable(u"'day'", u"'date' byteLength='3'><fdt:TimeData time='2024-02-29'/>") +
            variable(u"'choice'", u"'enumerator' byteLength='1'><fdt:EnumeratorVariable><fdt:Variable>"
                                  u"<fdt:EnumeratorEntry index='1' name='ON_KEY'/></fdt:Variable>"
                                  u"<fdt:EnumeratorEntries><fdt:EnumeratorEntry index='1' name='ON_KEY'/>"
                                  u"</fdt:EnumeratorEntries></fdt:EnumeratorVariable>") +
            variable(u"'bits'", u"'bitEnumerator' byteLength='1'><fdt:BitEnumeratorVariable><fdt:BitVariable>"
                                u"<fdt:EnumeratorEntry index='129' name='UNKNOWN_VALUE'/></fdt:BitVariable>"
                                u"<fdt:EnumeratorEntries><fdt:EnumeratorEntry index='128' name='TOP_KEY'/>"
                                u"</fdt:EnumeratorEntries></fdt:BitEnumeratorVariable>")));
}

TEST_F(HARTExportService, ImportsOnlyWritableVariables)
{
    // The before image shows later whether the import has applied its changes.
    stores.offline.memory.CreateBeforeImage();
    // The exported document grants no write access, so it is skipped without an audit record or an
    // error.
    Import(exported);
    EXPECT_EQ(frame.TakeSignals(), "");

    const Text writable = Replace(exported, u"writeAccess='0'", u"writeAccess='1'");
    Import(Replace(writable, u"number='3'", u"number='4'"));
    EXPECT_EQ(p1.GetEngineeringValue(), u"4");
    // The start and end records enclose the changes of one import.
    EXPECT_EQ(frame.TakeSignals(), "audit start\naudit p1: 3 -> 4\naudit end\n");
    EXPECT_EQ(stores.offline.ValuesAsHex(), "04"); // Imported values are applied immediately.
    EXPECT_TRUE(stores.offline.memory.WasBeforeImageApplied());
    EXPECT_EQ(stores.online.ValuesAsHex(), "07");

    // Each case changes one detail of the writable document. That document contains the number 3
    // while the store now holds 4, so a wrongly accepted import would change the stored value.
    // Missing or false write access is skipped silently. A write access that is not a boolean, a
    // name that cannot be resolved, a number above 255 and a missing number are reported as
    // errors.
    const struct
    {
        Text old, replacement;
        std::string message;
    } cases[] = {
        {u" writeAccess='1'", u"", ""},
        {u"'1'><fdt:EnumeratorEntry", u"'false'><fdt:EnumeratorEntry", ""},
        {u"writeAccess='1'", u"writeAccess='yes'", "##EXPORT_SERVICE_ERROR_SETTING_PARAM_UNKNOWN_REASON"},
        {u"name='p1'", u"name='p2'", "##EXPORT_SERVICE_ERROR_SETTING_PARAM"},
        {u"name='p1'", u"name='elsewhere'", "##EXPORT_SERVICE_UNKNOWN_PARAM9"},
        {u"number='3'", u"number='256'", "##EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"},
        {u"<fdt:NumberData number='3'/>", u"", "##EDMERROR_INVALID_NUMBER_FORMAT"},
    };
    // The name leads to id 9, but no store has such a parameter. The error text ends with this id.
    stores.online.services.GetNameLookup().RegisterName(9, u"elsewhere");
    for (const auto& [old, replacement, message] : cases) {
        Import(Replace(writable, old, replacement));
        EXPECT_EQ(frame.TakeSignals(), message.empty() ? "" : "error " + message + "\n") << ToUtf8(replacement);
        EXPECT_EQ(stores.offline.ValuesAsHex(), "04");
    }
    EXPECT_NE(log.Messages().find("Error setting numeric parameter\n##EDMERROR_INVALID_NUMBER_FORMAT"),
              std::string::npos);
}

} // namespace
