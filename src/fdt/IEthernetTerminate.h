// Closes the socket of an IEthernetComms object. The next IEthernetComms::Send() reopens the socket.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEthernetTerminate : IDispatch
{
    static constexpr GUID iid = u"095037EA-EA58-4B45-92FE-26CD0FDDF35C"_guid;

    virtual HRESULT Terminate(VARIANT_BOOL* result) = 0;

protected:
    ~IEthernetTerminate() = default;
};
