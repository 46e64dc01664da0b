#include "DeviceModel/parameters/StringParameter.h"

#include "framework/base/LanguageSupport.h"
#include "platform/Format.h"

CStringParameter::CStringParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t length,
                                   std::uint32_t id, std::unique_ptr<CValueWrapper> value)
    : CPrimitiveParameter(type, std::move(name), store, id, std::move(value)),
      m_length(length)
{
}

bool CStringParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    if (!ValidateString(text, error)) return false;
    GetValueWrapper().SetString(text);
    return true;
}

void CStringParameter::SetToDefaultValue()
{
    Text ignored;
    if (!m_defaultString.empty()) SetFromEngineeringValue(m_defaultString, ignored);
}

Text CStringParameter::GetLengthErrorText() const
{
    return Format(GetLanguageText(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED"), m_length);
}
