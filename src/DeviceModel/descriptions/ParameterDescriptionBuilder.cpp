#include "DeviceModel/descriptions/ParameterDescriptionBuilder.h"

#include "DeviceModel/parameters/BitEnumParameter.h"
#include "DeviceModel/parameters/EnumParameter.h"
#include "DeviceModel/parameters/HARTIndexArray.h"
#include "DeviceModel/parameters/IIndexParameter.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/UILayoutBuilder.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

namespace {

constexpr std::u16string_view c_emptyDescription = u"<ControlData />";

constexpr std::u16string_view c_template = u"<ControlData tag='' name='' label='' type='' value='' unit='' "
                                           u"dynamic='0' available='1' enabled='1' modified='0' />";

std::u16string_view GetHandlingName(ParameterAccess handling)
{
    switch (handling) {
    case ParameterAccess::Read:
        return u"ParameterHandlingRead";
    case ParameterAccess::Write:
        return u"ParameterHandlingWrite";
    case ParameterAccess::ReadAndWrite:
        return u"ParameterHandlingBoth";
    case ParameterAccess::NoCommand:
        break;
    }
    return u"ParameterHandlingNone";
}

std::u16string_view GetStatusName(BitStatus status)
{
    switch (status) {
    case BitStatus::Warning:
        return u"warning";
    case BitStatus::Error:
        return u"error";
    case BitStatus::Ok:
        break;
    }
    return u"ok";
}

std::u16string_view FlagToText(bool isSet) { return isSet ? u"1" : u"0"; }

Text GetOptionalText(std::u16string_view key) { return key.empty() ? Text() : GetLanguageText(key); }

Text FormatTimestamp(std::int64_t timestamp)
{
    const Clock::LocalTime time = Clock::GetLocalTime(timestamp);
    return Format(u"%4d%4d%4d%4d", time.hour, time.minute, time.second, 0);
}

void WriteNumberAttributes(const XmlNode& controlData, CNumericParameter& parameter)
{
    const Text minimum = parameter.GetMinimumText();
    const Text maximum = parameter.GetMaximumText();
    controlData.SetAttribute(u"min", minimum);
    controlData.SetAttribute(u"max", maximum);

    const bool isReal = GetValueFamily(parameter.GetDataType()) == ValueFamily::Real ||
                        parameter.GetOptions().GetFormat().find(u'f') != Text::npos;
    CUILayoutBuilder::AddValidator(controlData, isReal ? UIValidatorType::DoubleRange : UIValidatorType::IntegerRange,
                                   minimum, maximum);
}

void WriteIndexAttributes(const XmlNode& controlData, const CPrimitiveParameter& parameter, const IVirtualMemory* store)
{
    const std::uint32_t arrayId = dynamic_cast<const IIndexParameter&>(parameter).GetIndexArrayId();
    if (store && store->HasParameter(arrayId))
        if (const auto* array = dynamic_cast<const CHARTIndexArray*>(store->GetParameter(arrayId)))
            for (const ArrayElement& element : array->GetElements())
                CUILayoutBuilder::AddChoiceCollection(controlData, GetLanguageText(element.labelKey),
                                                      NumberToText(element.index));

    controlData.SetAttribute(u"selectedIndex", NumberToText(parameter.GetValueWrapper().GetUInt32()));
}

void WriteChoiceAttributes(const XmlNode& controlData, const CEnumParameter& parameter)
{
    std::uint32_t value = 0;
    for (std::uint32_t index = 0; parameter.GetValueAtIndex(index, value); ++index)
        CUILayoutBuilder::AddChoiceCollection(controlData, GetLanguageText(parameter.GetLabelForValue(value)),
                                              NumberToText(value));
    controlData.SetAttribute(u"selectedIndex", NumberToText(parameter.GetIndexOfCurrentValue()));
}

void WriteBitAttributes(const XmlNode& controlData, const CBitEnumParameter& parameter)
{
    for (std::uint32_t index = 0; index < parameter.GetPossibleValueCount(); ++index) {
        const std::uint32_t value = parameter.GetValueAtIndex(index);
        CUILayoutBuilder::AddBitEnumeratorList(controlData, GetLanguageText(parameter.GetLabelForValue(value)), value,
                                               GetOptionalText(parameter.GetHelpForValue(value)),
                                               GetStatusName(parameter.GetStatusForValue(value)));
    }
}

ParameterControlType ToDescriptionType(ValueType type)
{
    switch (GetValueFamily(type)) {
    case ValueFamily::Unsigned:
    case ValueFamily::Signed:
    case ValueFamily::Real:
        return ParameterControlType::Number;
    case ValueFamily::Index:
    case ValueFamily::Enumeration:
        return ParameterControlType::Choice;
    case ValueFamily::BitEnumeration:
        return ParameterControlType::Bits;
    case ValueFamily::String:
        return ParameterControlType::String;
    case ValueFamily::Date:
    case ValueFamily::Time:
        return ParameterControlType::DateOrTime;
    case ValueFamily::Fieldbus:
    case ValueFamily::Other:
        break;
    }
    return ParameterControlType::Other;
}

} // namespace

Text CParameterDescriptionBuilder::GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameterId,
                                                           bool isEnabled)
{
    try {
        CParameterBase* found = store.GetParameter(parameterId);
        return found ? CreateControlDataXml(store, *found, isEnabled) : Text(c_emptyDescription);
    } catch (...) {
        LogException({});
        return Text(c_emptyDescription);
    }
}

Text CParameterDescriptionBuilder::GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameterId,
                                                           ParameterControlType& type)
{
    type = DetermineDescriptionType(store, parameterId);
    return GetParameterDescription(store, parameterId, true);
}

Text CParameterDescriptionBuilder::CreateControlDataXml(const IVirtualMemory& store, CParameterBase& parameter,
                                                        bool isEnabled)
{
    const XmlDocument document = LoadXml(c_template).document;
    const XmlNode controlData = document.RootElement();
    FillControlData(controlData, parameter, &store);
    if (!isEnabled) controlData.SetAttribute(u"enabled", u"0");

    if (store.IsOnlineMemory()) {
        const auto* primitive = dynamic_cast<const CPrimitiveParameter*>(&parameter);
        if (!parameter.WasReceivedWithin(m_maxValueAgeInSeconds) || (primitive && !primitive->IsValueAvailable()))
            controlData.SetAttribute(u"available", u"0");
    }
    return document.ToXml();
}

void CParameterDescriptionBuilder::FillControlData(const XmlNode& controlData, CParameterBase& parameter,
                                                   const IVirtualMemory* store)
{
    const Text id = NumberToText(parameter.GetID());
    controlData.SetAttribute(u"tag", id);
    controlData.SetAttribute(u"parameterID", id);
    controlData.SetAttribute(u"name", parameter.GetName());
    controlData.SetAttribute(u"label", GetLanguageText(parameter.GetLabel()));
    controlData.SetAttribute(u"value", parameter.GetEngineeringValue());
    controlData.SetAttribute(u"unit", parameter.GetUnit());
    if (!parameter.GetHelp().empty()) controlData.SetAttribute(u"tooltip", GetLanguageText(parameter.GetHelp()));
    controlData.SetAttribute(u"modified", FlagToText(!parameter.GetValueWrapper().IsEqualToBeforeImage()));
    controlData.SetAttribute(u"timestamp", FormatTimestamp(parameter.GetTimestamp()));
    controlData.SetAttribute(u"parameterType", ParameterTypeName(parameter.GetParameterKind()));

    if (auto* primitive = dynamic_cast<CPrimitiveParameter*>(&parameter))
        WriteValueAttributes(controlData, *primitive, store);
}

void CParameterDescriptionBuilder::WriteValueAttributes(const XmlNode& controlData, CPrimitiveParameter& parameter,
                                                        const IVirtualMemory* store)
{
    if (parameter.GetRefreshing() && store && store->IsOnlineMemory()) controlData.SetAttribute(u"refreshing", u"1");
    controlData.SetAttribute(u"handling", GetHandlingName(parameter.GetHandling()));
    if (parameter.GetHandling() == ParameterAccess::Read) controlData.SetAttribute(u"enabled", u"0");
    controlData.SetAttribute(u"visible", FlagToText(parameter.IsVisible()));
    controlData.SetAttribute(u"valueType", ValueTypeName(parameter.GetDataType()));

    switch (ToDescriptionType(parameter.GetDataType())) {
    case ParameterControlType::Number:
        return WriteNumberAttributes(controlData, dynamic_cast<CNumericParameter&>(parameter));
    case ParameterControlType::Choice:
        if (const auto* choice = dynamic_cast<const CEnumParameter*>(&parameter))
            return WriteChoiceAttributes(controlData, *choice);
        return WriteIndexAttributes(controlData, parameter, store);
    case ParameterControlType::Bits:
        return WriteBitAttributes(controlData, dynamic_cast<CBitEnumParameter&>(parameter));
    case ParameterControlType::String:
        return controlData.SetAttribute(
            u"stringLength", NumberToText(dynamic_cast<const CStringParameter&>(parameter).GetStringLength()));
    case ParameterControlType::DateOrTime:
        return; // Dates and times need no attributes besides the value.
    default:
        return AddCustomAttributes(controlData, parameter);
    }
}

ParameterControlType CParameterDescriptionBuilder::DetermineDescriptionType(const IVirtualMemory& store,
                                                                            std::uint32_t id) const
{
    if (!store.HasParameter(id)) return ParameterControlType::Other;
    const CParameterBase& parameter = *store.GetParameter(id);
    if (parameter.GetParameterKind() == ParameterKind::EIndexArray) return ParameterControlType::Other;

    const auto* primitive = dynamic_cast<const CPrimitiveParameter*>(&parameter);
    if (!primitive) return ParameterControlType::NoValue;
    const ParameterControlType type = ToDescriptionType(primitive->GetDataType());
    return type == ParameterControlType::Other ? GetCustomDescriptionType(*primitive) : type;
}

Text GetResponseValue(const XmlNode& page) { return page.SelectOne(u"//Response/Value/@value").InnerText(); }
