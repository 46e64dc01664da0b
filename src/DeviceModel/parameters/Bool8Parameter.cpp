#include "DeviceModel/parameters/Bool8Parameter.h"

#include "DeviceModel/parameters/NumberValueWrappers.h"
#include "framework/base/LanguageSupport.h"

#include <array>

namespace {
constexpr std::uint8_t ToByte(bool value) { return value ? 0xFF : 0x00; }
} // namespace

CBool8Parameter::CBool8Parameter(Text name, IVirtualMemory& store, std::uint32_t id)
    : CPrimitiveParameter(ValueType::EBoolean, std::move(name), store, id,
                          std::make_unique<CUInt8ValueWrapper>(store, id))
{
}

void CBool8Parameter::SetTransmitData(std::span<const std::uint8_t> bytes)
{
    if (bytes.empty()) return CPrimitiveParameter::SetTransmitData(bytes);
    CPrimitiveParameter::SetTransmitData(std::array{ToByte(bytes.front() != 0)});
}

Text CBool8Parameter::GetEngineeringValue() const { return GetValueWrapper().GetUInt8() != 0 ? u"true" : u"false"; }

bool CBool8Parameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    const Text word = ToLower(text);
    const bool value = word == u"true" || word == u"1";
    if (!value && word != u"false" && word != u"0") {
        error = GetLanguageText(u"EDMERROR_INVALID_NUMBER_FORMAT");
        return false;
    }
    GetValueWrapper().SetUInt8(ToByte(value));
    return true;
}

void CBool8Parameter::SetToDefaultValue() { GetValueWrapper().SetUInt8(ToByte(m_defaultValue)); }
