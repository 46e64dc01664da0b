// A communication DTM uses this interface to close the socket of IEthernetComms. The object can be used again
// afterwards.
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
