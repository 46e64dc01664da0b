#include "DeviceModel/parameters/StringBitStringParameter.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/TextValueWrapper.h"

namespace {
class CStringBitStringValueWrapper final : public CTextValueWrapper
{
public:
    CStringBitStringValueWrapper(IVirtualMemory& store, std::uint32_t length, std::uint32_t parameterId)
        : CTextValueWrapper(ValueType::EBitString, length / 8, store, parameterId),
          m_length(length)
    {
    }

private:
    Text Decode(std::span<const std::uint8_t> bytes) const override
    {
        Text text;
        for (const std::uint8_t byte : bytes)
            for (int bit = 7; bit >= 0; --bit)
                text += byte >> bit & 1 ? u'1' : u'0';
        return text;
    }

    std::vector<std::uint8_t> Encode(std::u16string_view text) const override
    {
        if (text.size() != m_length) ThrowLocalizedError(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_MISMATCH");
        std::vector<std::uint8_t> bytes(GetSize());
        for (std::size_t i = 0; i < 8 * bytes.size(); ++i)
            if (text[i] == u'1') bytes[i / 8] |= static_cast<std::uint8_t>(0x80 >> i % 8);
        return bytes;
    }

    const std::uint32_t m_length;
};
} // namespace

CStringBitStringParameter::CStringBitStringParameter(Text name, IVirtualMemory& store, std::uint32_t length,
                                                     std::uint32_t id)
    : CStringParameter(ValueType::EBitString, std::move(name), store, length, id,
                       std::make_unique<CStringBitStringValueWrapper>(store, length, id))
{
    m_defaultString.assign(length, u'0');
}

void CStringBitStringParameter::SetDefaultString(Text text)
{
    Text ignored;
    if (!ValidateString(text, ignored)) throw std::invalid_argument("not a valid string for ff bit string");
    m_defaultString = std::move(text);
}

bool CStringBitStringParameter::ValidateString(std::u16string_view text, Text& error) const
{
    if (text.size() != GetStringLength()) {
        error = GetLengthErrorText();
        return false;
    }
    if (text.find_first_not_of(u"01") == text.npos) return true;
    error = GetLanguageText(u"EDMERROR_INVALID_BIT_STRING_FORMAT");
    return false;
}
