// A parameter that contains a date and time, a time of day or a duration. The value is stored as a number of days and a
// number of milliseconds.
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

enum class TimeFormat : std::int32_t
{
    DateAndTime, // "2024-02-29 13:05:00.250", stored as the time since 1 January 1984.
    TimeOfDay,   // "13:05:00.250"
    Duration,    // "3Days-13:05:00.250"
};

class CTimeParameter final : public CPrimitiveParameter
{
public:
    CTimeParameter(Text name, IVirtualMemory& store, std::uint32_t id, TimeFormat format);

    Text GetEngineeringValue() const override;
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override; // Sets 0 days and 0 milliseconds.

private:
    const TimeFormat m_format;
};
