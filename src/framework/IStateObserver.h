// Implement this interface to be notified when the state of a DTM changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Called after the state has changed, possibly on another thread. The state may already have changed again.
    // `reason` is the XML document that describes the communication error that caused the change, or empty.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
