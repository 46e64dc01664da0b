#include "DeviceModel/parameters/StringPackedAsciiParameter.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/TextValueWrapper.h"
#include "common/PackedASCII.h"

#include <algorithm>

namespace {
std::uint32_t PackedSize(std::uint32_t length)
{
    if (length % 4 != 0) ThrowLocalizedError<std::range_error>(u"EDMERROR_INVALID_PACKED_ASCII_STRING_LENGTH");
    return length / 4 * 3;
}

class CStringPackedAsciiValueWrapper final : public CTextValueWrapper
{
public:
    CStringPackedAsciiValueWrapper(IVirtualMemory& store, std::uint32_t length, std::uint32_t parameterId)
        : CTextValueWrapper(ValueType::EPackedAscii, PackedSize(length), store, parameterId)
    {
    }

private:
    Text Decode(std::span<const std::uint8_t> bytes) const override { return DecodeFromPackedASCII(bytes); }

    std::vector<std::uint8_t> Encode(std::u16string_view text) const override
    {
        Text characters(text);
        characters.resize(GetSize() / 3 * 4, u' ');
        return EncodeToPackedASCII(characters);
    }
};
} // namespace

CStringPackedAsciiParameter::CStringPackedAsciiParameter(Text name, IVirtualMemory& store, std::uint32_t length,
                                                         std::uint32_t id)
    : CStringParameter(ValueType::EPackedAscii, std::move(name), store, length, id,
                       std::make_unique<CStringPackedAsciiValueWrapper>(store, length, id))
{
}

bool CStringPackedAsciiParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    Text capitals(text);
    capitals.resize((text.size() + 3) / 4 * 4, u' ');
    for (char16_t& c : capitals)
        if (c >= u'a' && c <= u'z') c = static_cast<char16_t>(c - u'a' + u'A');
    return CStringParameter::SetFromEngineeringValue(capitals, error);
}

void CStringPackedAsciiParameter::SetDefaultString(Text text)
{
    Text ignored;
    if (!ValidateString(text, ignored)) throw std::invalid_argument("Not a valid packed ascii string");
    m_defaultString = std::move(text);
}

bool CStringPackedAsciiParameter::ValidateString(std::u16string_view text, Text& error) const
{
    if (text.size() > GetStringLength()) {
        error = GetLengthErrorText();
        return false;
    }
    if (std::ranges::all_of(text, [](char16_t c) { return c >= u' ' && c <= u'_'; })) return true;
    error = GetLanguageText(u"EDMERROR_INVALID_PACKED_ASCII_STRING");
    return false;
}
