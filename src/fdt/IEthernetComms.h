// A communication DTM uses this interface to send datagrams through Folvane, the UDP communication server.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEthernetComms : IDispatch
{
    static constexpr GUID iid = u"28DF21D2-2C70-4D06-9D40-3E9828089D77"_guid;

    virtual HRESULT SetDestination(BSTR host) = 0;
    virtual HRESULT Send(VARIANT data, VARIANT_BOOL broadcast) = 0;
    virtual HRESULT RegisterCallback(IUnknown* callback) = 0; // `callback` must implement IEthernetCommsCallback.

protected:
    ~IEthernetComms() = default;
};
