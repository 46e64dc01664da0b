// Implement this interface to be notified when the state of a DTM changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Can be called on any thread, and `newState` may already be outdated. `reason` is the XML document that describes
    // a communication error, or empty.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
