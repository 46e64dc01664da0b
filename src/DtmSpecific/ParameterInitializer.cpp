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
        CreateCollections();
        m_store.GetPrimitiveParameter(ParameterId(u"manufacturer_id")).NotifyObservers();
    } catch (...) {
        ReportException({});
    }
}

void CParameterInitializer::Create(std::span<const Parameter> rows)
{
    for (const Parameter& row : rows) {
        try {
            Create(row);
        } catch (...) {
            ReportException({});
        }
    }
}

// Sets the default value before the range, because the default value may be 0, which is not always within the range.
void CParameterInitializer::Create(const Parameter& row)
try {
    CreateValue(row);
    CPrimitiveParameter& parameter = m_store.GetPrimitiveParameter(row.id);
    parameter.SetToDefaultValue();
    parameter.SetLabel(row.label ? row.label : row.name + Text(u"_Label"));
    parameter.SetHelp(row.help ? row.help : row.name + Text(u"_Help"));
    if (auto* const number = dynamic_cast<CNumericParameter*>(&parameter)) number->SetRanges({row.constraints.range});
    parameter.SetVisible(row.details.isVisible);
    parameter.SetRefreshing(row.details.isRefreshing);
    parameter.SetHandling(row.handling);
} catch (...) {
    RethrowException(Format(u"CParameterInitializer::Create, parameter %d (%s)", row.id, row.name));
}

static void AddEntries(CEnumeratedParameter& parameter, const Parameter& row)
{
    for (const EnumerationEntry& entry : row.constraints.entries)
        parameter.AddPossibleValue(entry.value, entry.label, entry.help);
    if (row.details.initialValue) parameter.SetDefaultValue(*row.details.initialValue);
}

void CParameterInitializer::CreateValue(const Parameter& row)
{
    switch (GetValueFamily(row.type)) {
    case ValueFamily::Unsigned:
    case ValueFamily::Signed:
    case ValueFamily::Real: {
        CNumericParameter& number = *m_factory.CreateNumericParameter(row.id, row.name, row.type);
        if (row.details.format) number.SetFormat(row.details.format);
        return;
    }
    case ValueFamily::Enumeration:
        return AddEntries(*m_factory.CreateEnumParameter(row.id, row.name, row.type), row);
    case ValueFamily::BitEnumeration:
        return AddEntries(*m_factory.CreateBitEnumParameter(row.id, row.name, row.type), row);
    case ValueFamily::String:
        m_factory.CreateStringParameter(row.id, row.name, row.type, row.constraints.length);
        return;
    case ValueFamily::Date:
        m_factory.CreateDateParameter(row.id, row.name);
        return;
    case ValueFamily::Time:
        m_factory.CreateTimeParameter(row.id, row.name, TimeDisplay::DateAndTime);
        return;
    case ValueFamily::Index: // The parameter table cannot describe index arrays.
    case ValueFamily::Fieldbus:
    case ValueFamily::Other:
        break;
    }
    throw CBaseException(u"CParameterInitializer::CreateValue", u"The parameter table cannot have this type",
                         ValueTypeName(row.type));
}

// Creates the dynamic variables, which contain the measured values of a HART instrument. The multiplexer does not
// measure anything, so all of them refer to the parameter "dummy".
void CParameterInitializer::CreateCollections()
{
    constexpr std::uint32_t collection = 41000;
    constexpr std::uint32_t array = 42000;

    CStandardCollectionParameter& members = *m_factory.CreateCollection(collection, u"dummya");
    for (std::uint32_t index = 0; index < 15; ++index)
        members.AddMember(index, ParameterId(u"dummy"), {}, {});

    CHARTIndexArray& elements = *m_factory.CreateIndexArray(array, u"dynamic_variables");
    for (std::uint32_t index = 1; index <= 4; ++index)
        elements.AddElement({.index = index, .parameterId = collection, .reference = {c_noIndex, true}});
}
