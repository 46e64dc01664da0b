// Returns the information that a frame needs to identify a device on the bus. Used by frames that support FDT 1.2.1.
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
