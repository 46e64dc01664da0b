/*
 * Builds the parameters from a constant table, then adds a collection and an index array for the
 * dynamic variables. For each row, CreateTypedParameter makes the object that fits the value type,
 * and Create then fetches it from the store by id and sets the properties that all types share. An
 * error in one row is logged and does not stop the other rows. The table comes first because the
 * later steps refer to its parameters by id.
 */
#include "DtmSpecific/ParameterInitializer.h"

#include "DeviceModel/parameters/DateParameter.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/HARTIndexArray.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "DtmSpecific/ParameterTable.h"
#include "framework/base/BaseException.h"
#include "platform/Format.h"

using namespace MuxTables;

void CParameterInitializer::Initialize()
{
    try {
        Create(c_parameters);
        CreateDynamicVariables();
        // Comes last, so that observers are called only after the whole table and the dynamic
        // variables have been processed.
        m_store.GetPrimitiveParameter(ParameterId(u"manufacturer_id")).NotifyObservers();
    } catch (...) {
        LogException({});
    }
}

void CParameterInitializer::Create(std::span<const ParameterDefinition> rows)
{
    for (const ParameterDefinition& row : rows) {
        try {
            Create(row);
        } catch (...) {
            // Nothing is rolled back: if a row fails after its parameter was created, the
            // properties that follow the failing step stay unset.
            LogException({});
        }
    }
}

void CParameterInitializer::Create(const ParameterDefinition& row)
try {
    CreateTypedParameter(row);
    CPrimitiveParameter& parameter = m_store.GetPrimitiveParameter(row.id);
    // Some default values are outside the range, so set the default value before the range.
    parameter.SetToDefaultValue();
    // A null key selects a key derived from the name: the row "tag" would get "tag_Label" and
    // "tag_Help".
    parameter.SetLabel(row.labelKey ? row.labelKey : row.name + Text(u"_Label"));
    parameter.SetHelp(row.helpKey ? row.helpKey : row.name + Text(u"_Help"));
    // The cast yields null for the other value families, so their rows skip the range.
    if (auto* const number = dynamic_cast<CNumericParameter*>(&parameter)) number->SetRanges({row.constraints.range});
    parameter.SetVisible(row.options.isVisible);
    parameter.SetRefreshing(row.options.isReadPeriodically);
    parameter.SetHandling(row.access);
} catch (...) {
    RethrowException(Format(u"CParameterInitializer::Create, parameter %d (%s)", row.id, row.name));
}

// Has to run before SetToDefaultValue, which applies the default chosen here. The test checks
// whether an initial value is present, so an initial value of 0 counts, too.
static void AddEnumerationEntries(CEnumeratedParameter& parameter, const ParameterDefinition& row)
{
    for (const EnumerationEntry& entry : row.constraints.entries)
        parameter.AddPossibleValue(entry.value, entry.labelKey, entry.helpKey);
    if (row.options.initialValue) parameter.SetDefaultValue(*row.options.initialValue);
}

void CParameterInitializer::CreateTypedParameter(const ParameterDefinition& row)
{
    switch (GetValueFamily(row.type)) {
    case ValueFamily::Unsigned:
    case ValueFamily::Signed:
    case ValueFamily::Real: {
        CNumericParameter& number = *m_factory.CreateNumericParameter(row.id, row.name, row.type);
        if (row.options.numberFormat) number.SetFormat(row.options.numberFormat);
        return;
    }
    case ValueFamily::Enumeration:
        return AddEnumerationEntries(*m_factory.CreateEnumParameter(row.id, row.name, row.type), row);
    case ValueFamily::BitEnumeration:
        return AddEnumerationEntries(*m_factory.CreateBitEnumParameter(row.id, row.name, row.type), row);
    case ValueFamily::String:
        m_factory.CreateStringParameter(row.id, row.name, row.type, row.constraints.stringLength);
        return;
    case ValueFamily::Date:
        m_factory.CreateDateParameter(row.id, row.name);
        return;
    case ValueFamily::Time:
        m_factory.CreateTimeParameter(row.id, row.name, TimeFormat::DateAndTime);
        return;
    case ValueFamily::Index: // The parameter table cannot describe index arrays.
    case ValueFamily::Fieldbus:
    case ValueFamily::Other:
        break;
    }
    // Reached only through the cases that break or a family without a case. The exception passes
    // through Create, which adds the row's id and name, so only this row is lost.
    throw CBaseException(u"CParameterInitializer::CreateValue", u"The parameter table cannot have this type",
                         ValueTypeName(row.type));
}

// Every HART device must have variables for measured values. The multiplexer measures nothing, so its variables all
// refer to the placeholder parameter "dummy".
void CParameterInitializer::CreateDynamicVariables()
{
    constexpr std::uint32_t collection = 41000;
    constexpr std::uint32_t array = 42000;

    CStandardCollectionParameter& members = *m_factory.CreateCollection(collection, u"dummya");
    // Creates the members 0 to 14, all with the same parameter id.
    for (std::uint32_t index = 0; index < 15; ++index)
        members.AddMember(index, ParameterId(u"dummy"), {}, {});

    CHARTIndexArray& elements = *m_factory.CreateIndexArray(array, u"dynamic_variables");
    // Elements count from 1 to 4, unlike the members above. Each one refers to the collection
    // rather than to "dummy" directly, so the collection has to be created with the id used here.
    for (std::uint32_t index = 1; index <= 4; ++index)
        elements.AddElement({.index = index, .parameterId = collection, .memberIndex = {c_noIndex, true}});
}
