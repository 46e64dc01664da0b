/*
 * Turns entered text into a stored number, and finds the label or help key of a number. Derived
 * classes supply parsing, the check for allowed values and storing, so that one sequence serves
 * every width. The lookups share one list of possible values, which keeps the order in which the
 * values were added.
 */
#include "DeviceModel/parameters/EnumeratedParameter.h"

#include "framework/base/LanguageSupport.h"

#include <algorithm>

bool CEnumeratedParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    if (text.empty()) {
        error = GetLanguageText(u"ENUMPARAMETER_EMPTY_STRING");
        return false;
    }
    // The try block also covers the check and the storing, so an exception from any of these steps
    // becomes an error text and a false result.
    try {
        const std::uint32_t value = ParseValue(text);
        if (!IsAllowedValue(value)) {
            error = GetLanguageText(u"ENUMPARAMETER_VALUE_NOT_DEFINED");
            return false;
        }
        StoreValue(value);
        return true;
    } catch (...) {
        error = GetLanguageText(u"ENUMPARAMETER_INVALID_VALUE");
        return false;
    }
}

void CEnumeratedParameter::SetToDefaultValue()
{
    // The optional is tested for presence, so an explicit default of 0 still takes precedence over
    // the fallback. If neither exists, the current value stays.
    const auto value = m_defaultValue ? m_defaultValue : GetFallbackDefaultValue();
    if (value) StoreValue(*value);
}

void CEnumeratedParameter::AddPossibleValue(std::uint32_t value, Text labelKey, Text helpKey)
{
    // The status is omitted and so stays BitStatus::Ok. Adding a value can move the list in
    // memory, which invalidates pointers from FindPossibleValue().
    m_possibleValues.push_back({value, std::move(labelKey), std::move(helpKey)});
}

bool CEnumeratedParameter::GetValueAtIndex(std::uint32_t index, std::uint32_t& value) const
{
    if (index >= m_possibleValues.size()) return false;
    value = m_possibleValues[index].value;
    return true;
}

Text CEnumeratedParameter::GetLabelForValue(std::uint32_t value) const
{
    const CPossibleEnumValue* const found = FindPossibleValue(value);
    return found ? found->labelKey : u"UNKNOWN_VALUE";
}

Text CEnumeratedParameter::GetHelpForValue(std::uint32_t value) const
{
    const CPossibleEnumValue* const found = FindPossibleValue(value);
    return found ? found->helpKey : u"UNKNOWN_VALUE";
}

const CPossibleEnumValue* CEnumeratedParameter::FindPossibleValue(std::uint32_t value) const
{
    const auto found = std::ranges::find(m_possibleValues, value, &CPossibleEnumValue::value);
    return found == m_possibleValues.end() ? nullptr : &*found;
}
