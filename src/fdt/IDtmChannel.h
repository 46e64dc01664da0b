// The frame application uses this interface to get the channels of a DTM.
#pragma once

#include "fdt/IChannelDictionary.h"

#include "platform/Unknown.h"

struct IDtmChannel : IDispatch
{
    static constexpr GUID iid = u"036D1489-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChannels(IChannelDictionary** channels) = 0;

protected:
    ~IDtmChannel() = default;
};
