// A Boolean value in one byte: 0x00 is false, 0xFF is true.
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

class CBool8Parameter final : public CPrimitiveParameter
{
public:
    CBool8Parameter(Text name, IVirtualMemory& store, std::uint32_t id);

    void SetTransmitData(std::span<const std::uint8_t> bytes) override; // Any nonzero byte means true.

    // Shown as "true" or "false". The user can also enter "1" or "0".
    Text GetEngineeringValue() const override;
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override;
    void SetDefaultValue(bool value) { m_defaultValue = value; }

private:
    bool m_defaultValue = false;
};
