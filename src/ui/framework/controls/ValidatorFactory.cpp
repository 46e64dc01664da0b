#include "ui/framework/controls/ValidatorFactory.h"

#include "platform/Numbers.h"
#include "ui/framework/controls/ValidatorNumericRange.h"

#include <algorithm>
#include <limits>

static constexpr std::u16string_view c_unsignedTypes[] = {u"EUInt8",  u"EUInt16", u"EUInt24", u"EUInt32",
                                                          u"EUInt40", u"EUInt48", u"EUInt56", u"EUInt64"};

template <typename T>
static T ReadLimit(const XmlNode& validator, std::u16string_view name, T defaultLimit)
{
    const Text text = validator.AttributeValue(name).value_or(u"");
    return text.empty() ? defaultLimit : ParseNumber<T>(text);
}

template <typename Range, typename T>
static std::unique_ptr<IValidator> CreateRangeValidator(const XmlNode& validator, const CTextProvider* texts)
{
    using Limits = std::numeric_limits<T>;
    return std::make_unique<Range>(ReadLimit<T>(validator, u"min", Limits::min()),
                                   ReadLimit<T>(validator, u"max", Limits::max()), ReadLimit<T>(validator, u"step", 0),
                                   texts);
}

void CValidatorFactory::SetTextResource(const CTextProvider* texts)
{
    if (texts) m_texts = texts;
}
void CValidatorFactory::SetCustomValidatorFactory(ICustomValidatorFactory* factory)
{
    if (factory) m_customFactory = factory;
}

std::unique_ptr<IValidator> CValidatorFactory::CreateValidator(const XmlNode& controlElement) const
try {
    const XmlNode validator = controlElement.SelectOne(u"./Validator");
    return validator ? CreateFromValidatorElement(validator, controlElement.AttributeValue(u"valueType").value_or(u""))
                     : nullptr;
} catch (...) {
    return nullptr;
}

std::unique_ptr<IValidator> CValidatorFactory::CreateFromValidatorElement(const XmlNode& validator,
                                                                          std::u16string_view valueType) const
{
    const Text type = validator.AttributeValue(u"type").value_or(u"");
    if (type == u"numericRange")
        return std::ranges::find(c_unsignedTypes, valueType) != std::end(c_unsignedTypes)
                   ? CreateRangeValidator<CValidatorNumericRangeUnsigned, std::uint64_t>(validator, m_texts)
                   : CreateRangeValidator<CValidatorNumericRange, std::int64_t>(validator, m_texts);
    if (type == u"numericRange_double") {
        constexpr double infinity = std::numeric_limits<double>::infinity();
        return std::make_unique<CValidatorNumericRange_double>(ReadLimit(validator, u"min", -infinity),
                                                               ReadLimit(validator, u"max", infinity), m_texts);
    }
    return m_customFactory ? m_customFactory->CreateValidator(validator) : nullptr;
}
