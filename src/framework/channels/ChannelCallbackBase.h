// A DTM can override the functions of this class to change how its channels respond to the frame application.
#pragma once

#include "platform/Text.h"

class CDTMProxy;
class CDtmDeviceList;

class CChannelCallbackBase
{
public:
    // Return "" to use the default parameter document, or "UNSUPPORTED" if the channel has no parameters for this
    // protocol.
    virtual Text Callback_GetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/) { return {}; }

    // Return false to reject the parameters.
    virtual bool Callback_SetChannelParameters(const Text& /*channelId*/, const Text& /*protocolId*/,
                                               const Text& /*parameters*/)
    {
        return true;
    }

    // Called before the frame application adds or removes a child DTM. Return false to reject the change.
    virtual bool Callback_ValidateChild(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) { return true; }

    virtual void Callback_OnChildChanged(const Text& /*channelId*/, CDTMProxy&, bool /*isAdded*/) {}

    // Override this to write the child DTMs' bus addresses into the list.
    virtual void Callback_SetChildrenAddresses(const Text& /*channelId*/, CDtmDeviceList&) {}

protected:
    ~CChannelCallbackBase() = default;
};
