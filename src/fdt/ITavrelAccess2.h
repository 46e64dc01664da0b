// The controls of the multiplexer DTM use this interface to find out what the multiplexer supports.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct ITavrelAccess2 : IDispatch
{
    static constexpr GUID iid = u"27E33720-9765-445C-993B-5232994D3779"_guid;

    virtual HRESULT GetDeviceType(BSTR* deviceType) = 0;
    virtual HRESULT GetDTMShortAddressRange(std::int16_t* lowest, std::int16_t* highest) = 0;
    virtual HRESULT GetEventLogPageType(std::uint32_t* pageType) = 0; // 0 if there is no event log page.

protected:
    ~ITavrelAccess2() = default;
};
