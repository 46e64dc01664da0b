// Builds connect requests for instruments behind the multiplexer. These instruments all have the same short address, so
// the requests contain the long address.
#pragma once

#include "core/HartLongAddress.h"
#include "framework/communication/HartXMLBuilder.h"

class CHartXMLBuilderEx final : public CHartXMLBuilder
{
public:
    Text BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                             const HartLongAddress& address) const;
};
