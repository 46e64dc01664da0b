// Implement this interface to be notified when the state of a DTM changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Called after the state has changed, possibly on another thread. By then, the state may have changed again. If a
    // communication error caused the change, `reason` is the document that describes the error. Otherwise `reason` is
    // empty.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
