#include "ui/framework/controls/ValidatorNumericRange.h"

#include "common/Conversions.h"
#include "common/StringUtilities.h"
#include "ui/framework/TextProvider.h"

#include <optional>

namespace {

enum TextId : int
{
    OutOfRange = 20,
    NoWholeNumber = 22,
    NoNumber = 23,
    NotDivisible = 24
};

struct Filling
{
    const char16_t* placeholder;
    Text value;
};

Text Message(const CTextProvider* texts, TextId id, std::initializer_list<Filling> fillings = {})
{
    if (!texts) return {};
    Text message = texts->GetTextById(id);
    for (const Filling& filling : fillings)
        message = CStringUtilities::Replace(message, filling.placeholder, filling.value);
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
bool WholeNumberRange<T>::Validate(const VARIANT& value)
{
    m_message.clear();
    const std::optional<T> number = ToNumber<T>(value);
    if (!number)
        m_message = Message(m_texts, NoWholeNumber);
    else if (*number < m_minimum || *number > m_maximum)
        m_message =
            Message(m_texts, OutOfRange, {{u"{min}", NumberToText(m_minimum)}, {u"{max}", NumberToText(m_maximum)}});
    else if (m_step > 0 && *number % m_step != 0)
        m_message = Message(m_texts, NotDivisible, {{u"{step}", NumberToText(m_step)}});
    else
        return true;
    return false;
}

template class WholeNumberRange<std::int64_t>;
template class WholeNumberRange<std::uint64_t>;

bool CValidatorNumericRange_double::Validate(const VARIANT& value)
{
    m_message.clear();
    const std::optional<double> number = ToNumber<double>(value);
    if (!number)
        m_message = Message(m_texts, NoNumber);
    else if (*number < m_minimum || *number > m_maximum)
        m_message = Message(m_texts, OutOfRange,
                            {{u"{min}", CConversions::double_to_string(m_minimum)},
                             {u"{max}", CConversions::double_to_string(m_maximum)}});
    else
        return true;
    return false;
}
