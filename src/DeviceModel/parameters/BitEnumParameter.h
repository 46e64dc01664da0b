// A number whose bits have meanings. Any combination may be entered.
#pragma once

#include "DeviceModel/parameters/EnumeratedParameter.h"

enum class BitControlType : std::int32_t
{
    Default,
    Leds,
    CheckBoxes, // As the default.
};

class CBitEnumParameter : public CEnumeratedParameter
{
public:
    using CEnumeratedParameter::GetValueAtIndex;
    std::uint32_t GetValueAtIndex(std::uint32_t index) const; // Throws std::runtime_error from the last one on.

    BitStatus GetStatusForValue(std::uint32_t value) const; // Error for a bit that is not listed.
    void SetStatusForValue(std::uint32_t value, BitStatus status);

    void SetControlType(BitControlType type) { m_controlType = type; }
    BitControlType GetControlType() const { return m_controlType; }

protected:
    using CEnumeratedParameter::CEnumeratedParameter;

private:
    bool Allows(std::uint32_t) const override { return true; }
    std::optional<std::uint32_t> InitialValue() const override { return 0; }

    BitControlType m_controlType = BitControlType::Default;
};
