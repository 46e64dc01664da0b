// A communication DTM uses this interface to choose the local address of its UDP socket.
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
