// A truth value in one byte: 0x00 or 0xFF. The multiplexer has none.
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

class CBool8Parameter final : public CPrimitiveParameter
{
public:
    CBool8Parameter(Text name, IVirtualMemory& store, std::uint32_t id);

    void SetTransmitData(std::span<const std::uint8_t> bytes) override; // Any byte but 0 is true.

    Text GetEngineeringValue() const override; // "true" or "false"; "1" and "0" may be entered, too.
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override;
    void SetDefaultValue(bool value) { m_default = value; }

private:
    bool m_default = false;
};
