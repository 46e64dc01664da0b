// A string with one byte per character.
#pragma once

#include "DeviceModel/parameters/StringParameter.h"

class CStringAsciiParameter final : public CStringParameter
{
public:
    CStringAsciiParameter(Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id);

    void SetDefaultString(Text text) override { m_defaultString = std::move(text); }

private:
    bool ValidateString(std::u16string_view text, Text& error) const override;
};
