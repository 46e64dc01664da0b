// A bit string, shown and entered as text such as "01100001". Use a multiple of 8 as the length, because the bits of an
// incomplete last byte are not stored.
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
