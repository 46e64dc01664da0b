// A bit field with a label for each bit. The user can select any combination of bits.
#pragma once

#include "DeviceModel/parameters/EnumeratedParameter.h"

enum class BitControlType : std::int32_t
{
    Default,
    Leds,
    CheckBoxes, // Looks the same as Default.
};

class CBitEnumParameter : public CEnumeratedParameter
{
public:
    using CEnumeratedParameter::GetValueAtIndex;
    std::uint32_t GetValueAtIndex(std::uint32_t index) const; // Throws std::runtime_error if there is no such index.

    BitStatus GetStatusForValue(std::uint32_t value) const; // Returns BitStatus::Error if no bit has this value.
    void SetStatusForValue(std::uint32_t value, BitStatus status);

    void SetControlType(BitControlType type) { m_controlType = type; }
    BitControlType GetControlType() const { return m_controlType; }

protected:
    using CEnumeratedParameter::CEnumeratedParameter;

private:
    bool IsAllowedValue(std::uint32_t) const override { return true; }
    std::optional<std::uint32_t> GetFallbackDefaultValue() const override { return 0; }

    BitControlType m_controlType = BitControlType::Default;
};
