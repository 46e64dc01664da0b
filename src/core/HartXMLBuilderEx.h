// Extends CHartXMLBuilder with connect requests that contain the long address of an instrument.
#pragma once

#include "core/HartLongAddress.h"
#include "framework/communication/HartXMLBuilder.h"

class CHartXMLBuilderEx final : public CHartXMLBuilder
{
public:
    Text BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                             const HartLongAddress& address) const;
};
