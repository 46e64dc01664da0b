// Selects the network that IEthernetComms uses: BindLocalAddress() binds its socket to the address of a local network
// interface.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEthernetConfig : IDispatch
{
    static constexpr GUID iid = u"4D733FEA-656A-4D7A-92CC-7330E32561BC"_guid;

    virtual HRESULT BindLocalAddress(BSTR address, VARIANT_BOOL* result) = 0;

protected:
    ~IEthernetConfig() = default;
};
