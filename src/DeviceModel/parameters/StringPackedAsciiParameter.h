// A packed ASCII string: four characters in three bytes, without lowercase letters.
#pragma once

#include "DeviceModel/parameters/StringParameter.h"

class CStringPackedAsciiParameter final : public CStringParameter
{
public:
    // Throws std::range_error if the length is not a multiple of 4.
    CStringPackedAsciiParameter(Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id);

    // Accepts lowercase letters and converts them to uppercase.
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetDefaultString(Text text) override;

private:
    bool ValidateString(std::u16string_view text, Text& error) const override;
};
