// A text of capitals, digits and signs, four characters in three bytes, as HART sends tags and messages.
#pragma once

#include "DeviceModel/parameters/StringParameter.h"

class CStringPackedAsciiParameter final : public CStringParameter
{
public:
    // The length must be a multiple of 4, or std::range_error is thrown.
    CStringPackedAsciiParameter(Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id);

    // Small letters become capitals.
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetDefaultString(Text text) override;

private:
    bool Check(std::u16string_view text, Text& error) const override;
};
