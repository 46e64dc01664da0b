/*
 * Writes chosen parameters of the offline store into a section of the FDT parameter document, and
 * takes changed values back from it. AddExportedVariable builds the list of ids, and
 * ExportVariables rebuilds the section from that list. On import, a value passes from
 * ImportVariable to SetValueFromVariant, which finds the parameter, and on to SetValueWithAudit,
 * which sets, applies and logs it. Both directions use the table c_exportedTypes, so a change to a
 * row affects reading and writing alike.
 */
#include "DeviceModel/dataset/HARTExportService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/dataset/AuditTrailEvent.h"
#include "DeviceModel/dataset/AuditTransaction.h"
#include "DeviceModel/parameters/EnumeratedParameter.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "common/Conversions.h"
#include "framework/base/BaseException.h"
#include "framework/base/FdtEnumerations.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/NamespaceManager.h"
#include "framework/base/XMLUtilities.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/FdtElements.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Numbers.h"

#include <algorithm>

namespace {

// The element and attribute in which <fdt:Variant> stores a value of a given type.
struct VariantFormat
{
    std::u16string_view element;
    std::u16string_view entryElement; // The child element with the current value. Only for enumerations and bit fields.
    // When a CEnumeratedParameter is exported, AppendEnumeratorEntry writes the name "index"
    // directly. The attribute of an enumeration format must stay equal to it, or the import no
    // longer finds the value.
    std::u16string_view attribute;
    std::u16string_view failure;
};
constexpr VariantFormat c_number = {u"fdt:NumberData", {}, u"number", u"Error setting numeric parameter"};
constexpr VariantFormat c_enumeration = {u"fdt:EnumeratorVariable", u"fdt:Variable", u"index",
                                         u"Error setting enum parameter"};
constexpr VariantFormat c_bits = {u"fdt:BitEnumeratorVariable", u"fdt:BitVariable", u"index",
                                  u"Error setting bit enum parameter"};
constexpr VariantFormat c_string = {u"fdt:StringData", {}, u"string", u"Error setting string parameter"};
constexpr VariantFormat c_time = {u"fdt:TimeData", {}, u"time", u"Error setting date parameter"};

// Marks a type that can be imported but is left out of the export. It is the zero value of
// FdtDataType, so no exported row may use a data type with that value.
constexpr FdtDataType c_notExported{};

// Maps an inclusive range of ValueType values to an FDT type and an XML format. The ranges depend
// on the order of the enumerators: a new one between EUInt8 and EUInt32 would count as an integer
// without a change here. The first matching row wins, so rows must not overlap.
constexpr struct ExportedType
{
    ValueType first;
    ValueType last;
    FdtDataType dataType;
    const VariantFormat& format;
} c_exportedTypes[] = {
    {ValueType::EUInt8, ValueType::EUInt32, FdtDataType::Int, c_number},
    {ValueType::EInt8, ValueType::EInt32, FdtDataType::Int, c_number},
    {ValueType::EFloat, ValueType::EFloat, FdtDataType::Float, c_number},
    {ValueType::EDouble, ValueType::EDouble, FdtDataType::Double, c_number},
    {ValueType::EEnum8, ValueType::EEnum8, FdtDataType::Enumerator, c_enumeration},
    {ValueType::EBitEnum8, ValueType::EBitEnum8, FdtDataType::BitEnumerator, c_bits},
    {ValueType::EBitEnum16, ValueType::EBitEnum16, c_notExported, c_bits},
    {ValueType::EBitEnum32, ValueType::EBitEnum32, FdtDataType::BitEnumerator, c_bits},
    {ValueType::EPackedAscii, ValueType::EPackedAscii, FdtDataType::PackedAscii, c_string},
    {ValueType::EAscii, ValueType::EAscii, FdtDataType::Ascii, c_string},
    {ValueType::EDate, ValueType::EDate, FdtDataType::Date, c_time},
};

const ExportedType* FindExportedType(const CPrimitiveParameter& parameter)
{
    const ValueType type = parameter.GetDataType();
    const auto* const found = std::ranges::find_if(
        c_exportedTypes, [=](const ExportedType& row) { return row.first <= type && type <= row.last; });
    return found == std::end(c_exportedTypes) ? nullptr : found;
}

void AppendEnumeratorEntry(const XmlNode& parent, std::u16string_view index, std::u16string_view name)
{
    const XmlNode entry = AppendNestedFdtElements(parent, {u"fdt:EnumeratorEntry"});
    entry.SetAttribute(u"index", index);
    entry.SetAttribute(u"name", name);
}

// Writes the current value and all possible values of an enumeration. Each label is written as its key in the language
// file, not as translated text, because other programs look for the key.
void AppendEnumeration(const XmlNode& variant, const VariantFormat& format, const CEnumeratedParameter& parameter)
{
    // The current value goes to entryElement/fdt:EnumeratorEntry, the path that
    // SetValueFromVariant builds for the import. The possible values go to a separate element, so
    // the two do not mix.
    const XmlNode enumeration = AppendNestedFdtElements(variant, {format.element});
    AppendEnumeratorEntry(AppendNestedFdtElements(enumeration, {format.entryElement}), parameter.GetEngineeringValue(),
                          parameter.GetLabelForValue(parameter.GetValueWrapper().GetUInt32()));
    const XmlNode entries = AppendNestedFdtElements(enumeration, {u"fdt:EnumeratorEntries"});
    // GetValueAtIndex fills in the value and ends the loop by returning false. Position and value
    // can differ: if position 1 holds the value 5, the entry is written with index 5.
    std::uint32_t value = 0;
    for (std::uint32_t i = 0; parameter.GetValueAtIndex(i, value); ++i)
        AppendEnumeratorEntry(entries, NumberToText(value), parameter.GetLabelForValue(value));
}

void AppendRanges(const XmlNode& variable, const CNumericParameter& parameter)
{
    XmlNode ranges;
    for (const CNumericRange& range : parameter.GetRanges()) {
        if (range == CNumericRange()) continue;
        if (!ranges) ranges = AppendNestedFdtElements(variable, {u"fdt:Ranges"});
        ranges.Append(MakeRangeElement(parameter.GetMinimumText(), parameter.GetMaximumText()));
    }
}

// Appends value, unit, ranges and status in this order, so moving a step changes the order in the
// document.
XmlNode CreateVariableElement(CPrimitiveParameter& parameter, const ExportedType& type)
{
    XmlNode variable = XmlNode::CreateElement(u"fdt:DtmVariable", c_fdtDataTypesNamespace);
    variable.SetAttribute(u"name", parameter.GetName());
    const XmlNode variant = AppendNestedFdtElements(variable, {u"fdt:Value", u"fdt:Variant"});
    variant.SetAttribute(u"dataType", DataTypeToText(type.dataType));
    if (parameter.GetTransmitSize() > 0) variant.SetAttribute(u"byteLength", NumberToText(parameter.GetTransmitSize()));
    if (const Text unit = parameter.GetUnit(); !unit.empty()) variable.Append(MakeUnitElement(unit));

    auto* const number = dynamic_cast<CNumericParameter*>(&parameter);
    Text ignored;
    // Parameters that are not numeric count as valid. Outside the enumeration branch, an invalid
    // number is written as 0, and the status flag lets the reader tell it from a real 0.
    const bool isValid = !number || number->Validate(ignored);
    if (!isValid) variable.SetAttribute(u"statusFlag", StatusFlagToText(FdtStatusFlag::Invalid));
    if (const auto* const enumeration = dynamic_cast<const CEnumeratedParameter*>(&parameter))
        AppendEnumeration(variant, type.format, *enumeration);
    else
        AppendNestedFdtElements(variant, {type.format.element})
            .SetAttribute(type.format.attribute, isValid ? parameter.GetEngineeringValue() : u"0");
    if (number) AppendRanges(variable, *number);

    const XmlNode status = AppendNestedFdtElements(variable, {u"fdt:StatusInformation"});
    status.SetAttribute(u"readAccess", u"1");
    // ImportVariable checks this attribute, so the frame application has to change it for each
    // value that it wants to have imported.
    status.SetAttribute(u"writeAccess", u"0");
    AppendEnumeratorEntry(status, u"0", u"");
    return variable;
}

} // namespace

// Returns false for an id that is already in the list, so no parameter is exported twice.
// Variables are exported in the order of these calls.
bool CHARTExportService::AddExportedVariable(std::uint32_t parameter)
{
    if (std::ranges::find(m_exportedParameters, parameter) != m_exportedParameters.end()) return false;
    m_exportedParameters.push_back(parameter);
    return true;
}

void CHARTExportService::ExportVariables(const CDTMParameterDocument& document)
try {
    const XmlDocument xml = document.GetDocument();
    if (!xml) return;
    // Without this, a second export would add a second section. It comes before the check for an
    // empty list, so that an empty list also clears the old section.
    if (const XmlNode old = xml.SelectOne(u"//ExportedVariables")) old.Remove();
    if (m_exportedParameters.empty()) return;

    const XmlNode variables =
        xml.SelectOne(u"/FDT/DtmDevice")
            .Append(XmlNode::CreateElement(u"ExportedVariables", xml.RootElement().NamespaceUri()))
            .Append(XmlNode::CreateElement(u"fdt:DtmVariables", c_fdtDataTypesNamespace));
    variables.SetAttribute(u"name", u"DTM Variables");
    const IVirtualMemory& store = m_parameters.GetVirtualMemory(c_offlineStoreId);
    for (const std::uint32_t id : m_exportedParameters) {
        // The cast gives null for a null pointer as well as for a parameter that is not primitive.
        // Either is skipped, and the other parameters are still written.
        auto* const parameter = dynamic_cast<CPrimitiveParameter*>(store.GetParameter(id));
        const ExportedType* const type = parameter ? FindExportedType(*parameter) : nullptr;
        if (type && type->dataType != c_notExported) variables.Append(CreateVariableElement(*parameter, *type));
    }
} catch (...) {
    const CBaseException error = GetCaughtException(u"CHARTExportService::ExportVariables");
    LogError(u"Error during export variables in parameter document.", error.GetDetailText());
}

void CHARTExportService::ImportVariables(const CDTMParameterDocument& document)
try {
    const XmlDocument xml = document.GetDocument();
    if (!xml || !xml.SelectOne(u"//ExportedVariables")) return;
    // ImportVariable deals with errors in its own variable, so one bad value does not stop the
    // ones after it.
    for (const XmlNode& variable : xml.Select(u"//fdt:DtmVariable"))
        ImportVariable(variable);
} catch (...) {
    const CBaseException error = GetCaughtException(u"CHARTExportService::ImportVariables");
    LogError(u"Error during reading exported variables from parameter document.", error.GetDetailText());
}

// Ends silently if the variable is not writable or its value was set. Otherwise the user sees a
// message: the text filled in by SetValueFromVariant, or one made from the exception.
void CHARTExportService::ImportVariable(const XmlNode& variable)
{
    Text message;
    try {
        const XmlNode access = variable.SelectOne(u"fdt:StatusInformation/@writeAccess");
        if (!access || !CConversions::to_bool(access.InnerText())) return;
        const Text name = CXMLUtilities::GetAttributeValue(variable, {}, u"name", true);
        if (SetValueFromVariant(variable, m_services.GetNameLookup().GetIDForName(name), message)) return;
    } catch (const CBaseException& error) {
        message = GetLanguageText(u"EXPORT_SERVICE_ERROR_SETTING_PARAM") + error.GetDetailText();
    } catch (...) {
        message = GetLanguageText(u"EXPORT_SERVICE_ERROR_SETTING_PARAM_UNKNOWN_REASON");
    }
    m_notification.SignalError(message);
}

// Checks the parameter and its type before it reads the XML. Types marked c_notExported pass,
// because their row still names a format.
bool CHARTExportService::SetValueFromVariant(const XmlNode& variable, std::uint32_t parameter, Text& errorMessage)
{
    const IVirtualMemory& store = m_parameters.GetVirtualMemory(c_offlineStoreId);
    if (!store.HasParameter(parameter)) {
        errorMessage = GetLanguageText(u"EXPORT_SERVICE_UNKNOWN_PARAM") + NumberToText(parameter);
        return false;
    }
    auto* const primitive = dynamic_cast<CPrimitiveParameter*>(store.GetParameter(parameter));
    const ExportedType* const type = primitive ? FindExportedType(*primitive) : nullptr;
    if (!type) {
        errorMessage = GetLanguageText(u"EXPORT_SERVICE_ERROR_SETTING_PARAM_UNKNOWN_REASON");
        return false;
    }
    // An EFloat is read from fdt:Value/fdt:Variant/fdt:NumberData, attribute number. An EEnum8 is
    // read from fdt:Value/fdt:Variant/fdt:EnumeratorVariable/fdt:Variable/fdt:EnumeratorEntry,
    // attribute index.
    Text path = u"fdt:Value/fdt:Variant/" + Text(type->format.element);
    if (!type->format.entryElement.empty()) path += u"/" + Text(type->format.entryElement) + u"/fdt:EnumeratorEntry";
    if (SetValueWithAudit(*primitive, CXMLUtilities::GetAttributeValue(variable, path, type->format.attribute),
                          errorMessage))
        return true;
    LogError(type->format.failure, errorMessage);
    return false;
}

bool CHARTExportService::SetValueWithAudit(CPrimitiveParameter& parameter, std::u16string_view value,
                                           Text& errorMessage)
{
    Text oldValue;
    {
        // The lock spans reading, setting and applying. Without it, another thread could change
        // the value after oldValue was read, and the audit trail would show a wrong old value.
        const std::scoped_lock lock(*m_parameters.GetLock());
        oldValue = parameter.GetEngineeringValue();
        if (!parameter.SetFromEngineeringValue(value, errorMessage)) return false;
        // Only applied values are saved. Usually the user applies changes, but this value comes from the frame
        // application, so apply it here.
        m_parameters.GetVirtualMemory(c_offlineStoreId).GetBufferAdministration().ApplyParameter(parameter.GetID());
    }
    // The transaction object lives until the end of this if statement, so it still exists while
    // LogEvent runs. If no transaction is open, no event is sent, but the new value stays and the
    // function returns true.
    if (const AuditTransaction transaction(m_audit); transaction.IsOpen()) {
        CAuditTrailEvent event;
        event.InitVariableEvent(parameter.GetName(), oldValue, value);
        m_audit.LogEvent(event.GetXML());
    }
    return true;
}

void CHARTExportService::LogError(std::u16string_view message, std::u16string_view detail) const
{
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, message, detail);
}
