// A string of bits, entered as text such as "01100001". The length must be a multiple of 8.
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
