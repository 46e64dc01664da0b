// A bit string, shown and entered as a string of "0" and "1". If the length is not a multiple of 8, the last bits are
// not stored.
#pragma once

#include "DeviceModel/parameters/StringParameter.h"

class CStringBitStringParameter final : public CStringParameter
{
public:
    CStringBitStringParameter(Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id);

    void SetDefaultString(Text text) override;

private:
    bool ValidateString(std::u16string_view text, Text& error) const override;
};
