#include "ui/framework/controls/ValidatorNumericRange.h"

#include "common/Conversions.h"
#include "common/StringUtilities.h"
#include "ui/framework/TextProvider.h"

#include <optional>

namespace {

enum TextId : int
{
    OutOfRange = 20,
    NotAnInteger = 22,
    NotANumber = 23,
    NotDivisible = 24
};

struct Placeholder
{
    const char16_t* name;
    Text value;
};

Text BuildMessage(const CTextProvider* texts, TextId id, std::initializer_list<Placeholder> placeholders = {})
{
    if (!texts) return {};
    Text message = texts->GetTextById(id);
    for (const Placeholder& placeholder : placeholders)
        message = CStringUtilities::Replace(message, placeholder.name, placeholder.value);
    return message;
}

template <typename T>
std::optional<T> ToNumber(const VARIANT& value)
try {
    return ParseNumber<T>(VariantToText(value));
} catch (...) {
    return std::nullopt;
}

} // namespace

template <typename T>
bool IntegerRangeValidator<T>::Validate(const VARIANT& value)
{
    m_lastErrorMessage.clear();
    const std::optional<T> number = ToNumber<T>(value);
    if (!number)
        m_lastErrorMessage = BuildMessage(m_texts, NotAnInteger);
    else if (*number < m_minimum || *number > m_maximum)
        m_lastErrorMessage = BuildMessage(m_texts, OutOfRange,
                                          {{u"{min}", NumberToText(m_minimum)}, {u"{max}", NumberToText(m_maximum)}});
    else if (m_divisor > 0 && *number % m_divisor != 0)
        m_lastErrorMessage = BuildMessage(m_texts, NotDivisible, {{u"{step}", NumberToText(m_divisor)}});
    else
        return true;
    return false;
}

template class IntegerRangeValidator<std::int64_t>;
template class IntegerRangeValidator<std::uint64_t>;

bool CValidatorNumericRange_double::Validate(const VARIANT& value)
{
    m_lastErrorMessage.clear();
    const std::optional<double> number = ToNumber<double>(value);
    if (!number)
        m_lastErrorMessage = BuildMessage(m_texts, NotANumber);
    else if (*number < m_minimum || *number > m_maximum)
        m_lastErrorMessage = BuildMessage(m_texts, OutOfRange,
                                          {{u"{min}", CConversions::double_to_string(m_minimum)},
                                           {u"{max}", CConversions::double_to_string(m_maximum)}});
    else
        return true;
    return false;
}
