// What a particular DTM says to requests that concern one of its channels.
#pragma once

#include "platform/Text.h"

class CDTMProxy;
class CDtmDeviceList;

class CChannelCallbackBase
{
public:
    // Parameters for a protocol. Empty: the channel answers its own; "UNSUPPORTED": there are none.
    virtual Text Callback_GetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/) { return {}; }
    virtual bool Callback_SetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/,
                                               const Text& /*parameters*/)
    {
        return true;
    }

    // The children below a channel. The frame asks first and tells later.
    virtual bool Callback_ValidateChild(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) { return true; }
    virtual void Callback_OnChildChanged(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) {}
    virtual void Callback_SetChildrenAddresses(const Text& /*channelId*/, CDtmDeviceList&) {}

protected:
    ~CChannelCallbackBase() = default;
};
