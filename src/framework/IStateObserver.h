// Implement this interface to be notified when the state of a DTM changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Called after the state has changed, on the thread that has changed it. By then, another thread may have changed
    // the state again. If a communication error caused the change, `reason` is the document that describes the error.
    // Otherwise `reason` is empty.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
