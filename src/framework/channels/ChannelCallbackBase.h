// Callbacks with which a DTM customizes how its channels handle requests.
#pragma once

#include "platform/Text.h"

class CDTMProxy;
class CDtmDeviceList;

class CChannelCallbackBase
{
public:
    // Returns the document with the channel's parameters for a protocol. If the result is empty, the frame receives the
    // channel's default document. If the result is "UNSUPPORTED", the frame receives an empty string.
    virtual Text Callback_GetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/) { return {}; }

    // Returns false to reject the parameters.
    virtual bool Callback_SetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/,
                                               const Text& /*parameters*/)
    {
        return true;
    }

    // Called before the frame adds a child DTM to a channel or removes it. Returns false to reject the change.
    virtual bool Callback_ValidateChild(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) { return true; }

    // Called after the frame has added or removed a child DTM.
    virtual void Callback_OnChildChanged(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) {}

    // Sets the addresses of the devices in the list. The frame then receives the changed list.
    virtual void Callback_SetChildrenAddresses(const Text& /*channelId*/, CDtmDeviceList&) {}

protected:
    ~CChannelCallbackBase() = default;
};
