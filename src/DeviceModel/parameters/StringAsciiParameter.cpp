#include "DeviceModel/parameters/StringAsciiParameter.h"

#include "DeviceModel/parameters/TextValueWrapper.h"

#include <algorithm>

namespace {
class CStringAsciiValueWrapper final : public CTextValueWrapper
{
public:
    CStringAsciiValueWrapper(IVirtualMemory& store, std::uint32_t length, std::uint32_t parameterId)
        : CTextValueWrapper(ValueType::EAscii, length, store, parameterId)
    {
    }

private:
    // Removes all 0xFF bytes, because some devices use them to pad their strings. Keeps NUL characters.
    Text Decode(std::span<const std::uint8_t> bytes) const override
    {
        Text text(bytes.begin(), bytes.end());
        std::erase(text, u'\xFF');
        return text;
    }

    // Replaces characters that do not fit into one byte with "?".
    std::vector<std::uint8_t> Encode(std::u16string_view text) const override
    {
        std::vector<std::uint8_t> bytes(GetSize());
        std::ranges::transform(text.substr(0, bytes.size()), bytes.begin(),
                               [](char16_t c) { return static_cast<std::uint8_t>(c <= 0xFF ? c : u'?'); });
        return bytes;
    }
};
} // namespace

CStringAsciiParameter::CStringAsciiParameter(Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id)
    : CStringParameter(ValueType::EAscii, std::move(name), store, length, id,
                       std::make_unique<CStringAsciiValueWrapper>(store, length, id))
{
}

bool CStringAsciiParameter::ValidateString(std::u16string_view text, Text& error) const
{
    if (text.size() <= GetStringLength()) return true;
    error = GetLengthErrorText();
    return false;
}
