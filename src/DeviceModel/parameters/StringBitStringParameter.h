// A string of bits that the user enters as text, such as "01100001". The length must be a multiple of 8, or the last
// bits are lost.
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
