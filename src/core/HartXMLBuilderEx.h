// Builds connect requests for instruments behind the multiplexer. The long address identifies the instrument.
#pragma once

#include "core/HartLongAddress.h"
#include "framework/communication/HartXMLBuilder.h"

class CHartXMLBuilderEx final : public CHartXMLBuilder
{
public:
    Text BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                             const HartLongAddress& address) const;
};
