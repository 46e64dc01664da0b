// What the parts of a DTM ask about it, and what they report of it. Any thread may call. Open user interfaces hear of
// each change.
#pragma once

#include "framework/DTMState.h"
#include "framework/base/FdtEnumerations.h"
#include "platform/Text.h"

class IDTMStatus
{
public:
    // Nothing happens if it is the current one. Throws CBaseException 518 for a change that is not allowed, unless it
    // is forced. `reason` is empty or the document of a communication error.
    virtual void SetState(DTMState state, bool force = false, const Text& reason = {}) = 0;

    // The same in two steps, for who changes something of its own with it, under a lock. The first calls nobody, the
    // second tells of the change.
    virtual void ChangeState(DTMState state) = 0;
    virtual void TellStateChange(DTMState oldState, DTMState state, const Text& reason) = 0;

    virtual void SetDataSetState(FdtDataSetState state) = 0;
    virtual void SetIsCommunicating(bool isCommunicating) = 0;
    virtual DTMState GetState() const = 0;
    virtual FdtDataSetState GetDataSetState() const = 0;

    // Throw CBaseException 525 if the state does not allow the call: to the frame, and from it.
    virtual void VerifyOutgoingCondition(DTMOutgoingCondition condition) const = 0;
    virtual void VerifyCondition(DTMCondition condition) const = 0;

    virtual bool IsBusy() const = 0; // The frame may not release or delete the DTM now.
    virtual void SetBusy(bool isBusy) = 0;

    virtual Text GetTag() const = 0;       // Names the DTM for its users and in the log. Never throws.
    virtual Text GetSystemTag() const = 0; // Names it for the frame.
    virtual Text GetVersionInfo() const = 0;

    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual void CanOpenPrivateDialog(bool isEnabled) = 0;

    virtual FdtVersion GetFdtVersion() const = 0; // That of the frame.
    virtual Text GetSystemGuiLabel() const = 0;
    virtual void SetSystemGuiLabel(std::u16string_view label) = 0;

    // The device has changes that were not uploaded yet.
    virtual void SetIsModifiedInDevice(bool isModified) = 0;
    virtual bool IsModifiedInDevice() const = 0;

    virtual Text GetLanguage() const = 0; // A Windows locale id, such as "1031".

protected:
    ~IDTMStatus() = default;
};
