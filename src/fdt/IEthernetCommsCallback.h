// A communication DTM implements this interface to receive datagrams from Folvane, the UDP communication server.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEthernetCommsCallback : IDispatch
{
    static constexpr GUID iid = u"EA75C5C1-38A1-407B-B5E6-800BC847BD0B"_guid;

    virtual HRESULT Reserved7() { return E_NOTIMPL; }
    virtual HRESULT OnDataReceived(VARIANT data) = 0;

protected:
    ~IEthernetCommsCallback() = default;
};
