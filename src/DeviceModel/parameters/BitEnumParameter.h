// A bit field, in which each bit has its own meaning and label. The user can select any combination of bits.
#pragma once

#include "DeviceModel/parameters/EnumeratedParameter.h"

enum class BitControlType : std::int32_t
{
    Default,
    Leds,
    CheckBoxes, // Looks like Default.
};

class CBitEnumParameter : public CEnumeratedParameter
{
public:
    using CEnumeratedParameter::GetValueAtIndex;
    std::uint32_t GetValueAtIndex(std::uint32_t index) const; // Throws std::runtime_error if the index is invalid.

    BitStatus GetStatusForValue(std::uint32_t value) const; // Returns BitStatus::Error if the bit is not defined.
    void SetStatusForValue(std::uint32_t value, BitStatus status);

    void SetControlType(BitControlType type) { m_controlType = type; }
    BitControlType GetControlType() const { return m_controlType; }

protected:
    using CEnumeratedParameter::CEnumeratedParameter;

private:
    bool IsAllowedValue(std::uint32_t) const override { return true; }
    std::optional<std::uint32_t> GetInitialValue() const override { return 0; }

    BitControlType m_controlType = BitControlType::Default;
};
