// What the parts of a DTM ask about it.
#pragma once

#include "framework/DTMState.h"
#include "platform/Text.h"

class IDTMStatus
{
public:
    virtual DTMState GetState() const = 0;
    virtual Text GetTag() const = 0; // Names the DTM in the log.

protected:
    ~IDTMStatus() = default;
};
