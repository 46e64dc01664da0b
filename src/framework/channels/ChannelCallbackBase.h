// Base class for the callbacks of a DTM's channels. Override its functions to change how the channels respond to calls
// from the frame application.
#pragma once

#include "platform/Text.h"

class CDTMProxy;
class CDtmDeviceList;

class CChannelCallbackBase
{
public:
    // Called when the frame application reads a channel's parameters. Return the parameter document, or "" to use the
    // default document, or "UNSUPPORTED" if the channel has no parameters for this protocol.
    virtual Text Callback_GetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/) { return {}; }

    // Called when the frame application writes a channel's parameters. Return false to reject them.
    virtual bool Callback_SetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/,
                                               const Text& /*parameters*/)
    {
        return true;
    }

    // Called before the frame application adds or removes a child DTM. Return false to reject the change.
    virtual bool Callback_ValidateChild(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) { return true; }

    // Called after the frame application has added or removed a child DTM.
    virtual void Callback_OnChildChanged(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) {}

    // Called when the frame application requests bus addresses for the child DTMs. Write the addresses into the list.
    virtual void Callback_SetChildrenAddresses(const Text& /*channelId*/, CDtmDeviceList&) {}

protected:
    ~CChannelCallbackBase() = default;
};
