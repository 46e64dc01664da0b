// Receives a notification when the state of a DTM changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Called after the state has changed, possibly on another thread. By the time of the call, the state may have
    // changed again. `reason` is either empty or the document that describes the communication error that caused the
    // change.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
