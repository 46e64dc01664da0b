// Builds connect requests for instruments behind the multiplexer. Unlike the base class, adds the long address of the
// instrument, because all of these instruments have the same short address.
#pragma once

#include "core/HartLongAddress.h"
#include "framework/communication/HartXMLBuilder.h"

class CHartXMLBuilderEx final : public CHartXMLBuilder
{
public:
    Text BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                             const HartLongAddress& address) const;
};
