// Wants to know when a DTM's state changes.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IStateObserver
{
public:
    // Runs on the thread that changed the state, which has its new value already. `reason` is empty, or the document of
    // the communication error that forced the change.
    virtual void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) = 0;

protected:
    ~IStateObserver() = default;
};
