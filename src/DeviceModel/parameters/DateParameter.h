// A date, shown and entered in the format "2024-02-29".
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

class CDateParameter final : public CPrimitiveParameter
{
public:
    CDateParameter(Text name, IVirtualMemory& store, std::uint32_t id);

    Text GetEngineeringValue() const override { return GetValueWrapper().GetString(); }
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override; // Sets the date to 1 January 2000.
};
