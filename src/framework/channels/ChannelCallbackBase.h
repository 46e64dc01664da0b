// Hooks through which a DTM controls how its channels respond to the frame. All hooks are optional.
#pragma once

#include "platform/Text.h"

class CDTMProxy;
class CDtmDeviceList;

class CChannelCallbackBase
{
public:
    // Return the parameter document, or an empty string to use the channel's default document. To send the frame an
    // empty string, return "UNSUPPORTED".
    virtual Text Callback_GetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/) { return {}; }

    // Called when the frame writes a channel's parameters. Return false to reject them.
    virtual bool Callback_SetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/,
                                               const Text& /*parameters*/)
    {
        return true;
    }

    // Called before the frame adds or removes a child DTM. Return false to reject the change.
    virtual bool Callback_ValidateChild(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) { return true; }

    // Called after the frame has added or removed a child DTM.
    virtual void Callback_OnChildChanged(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) {}

    // Called when the frame requests bus addresses for the DTM's children. Write the addresses into the device list.
    virtual void Callback_SetChildrenAddresses(const Text& /*channelId*/, CDtmDeviceList&) {}

protected:
    ~CChannelCallbackBase() = default;
};
