// What the parts of a DTM ask about it, and what they report of it.
#pragma once

#include "framework/DTMState.h"
#include "framework/FdtEnumerations.h"
#include "platform/Text.h"

class IDTMStatus
{
public:
    virtual void SetDataSetState(FdtDataSetState state) = 0;
    virtual DTMState GetState() const = 0;
    virtual FdtDataSetState GetDataSetState() const = 0;
    virtual Text GetTag() const = 0;              // Names the DTM in the log.
    virtual FdtVersion GetFdtVersion() const = 0; // That of the frame.

    // The device has changes that were not uploaded yet.
    virtual void SetIsModifiedInDevice(bool isModified) = 0;
    virtual bool IsModifiedInDevice() const = 0;

protected:
    ~IDTMStatus() = default;
};
