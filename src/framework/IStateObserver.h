// Implement this interface to be notified when the state of a DTM changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Can run on any thread, and the DTM may already have left `newState`. `reason` is the XML document that describes
    // a communication error, or empty.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
