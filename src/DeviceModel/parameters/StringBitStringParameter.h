// Bits as a text of "0" and "1". Eight make a byte; a rest that fills none is not stored.
#pragma once

#include "DeviceModel/parameters/StringParameter.h"

class CStringBitStringParameter final : public CStringParameter
{
public:
    CStringBitStringParameter(Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id);

    void SetDefaultString(Text text) override;

private:
    bool Check(std::u16string_view text, Text& error) const override;
};
