// The frame application uses this interface to read and write the parameters of a channel.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtChannel : IDispatch
{
    static constexpr GUID iid = u"036D1488-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChannelPath(BSTR* channelPath) = 0;
    virtual HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* parameters) = 0;
    virtual HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR parameters,
                                         VARIANT_BOOL* result) = 0;

protected:
    ~IFdtChannel() = default;
};
