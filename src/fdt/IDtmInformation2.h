// Frame applications that support FDT 1.2.1 use this interface to find out which devices on the bus the DTM supports.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmInformation2 : IDispatch
{
    static constexpr GUID iid = u"C2934CC6-B72D-4611-890F-1C6531D1F8EB"_guid;

    virtual HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* information) = 0;

protected:
    ~IDtmInformation2() = default;
};
