// The status of a DTM, which its components share. Reports changes to the open user interfaces. Thread-safe.
#pragma once

#include "framework/DTMState.h"
#include "framework/base/FdtEnumerations.h"
#include "platform/Text.h"

class IDTMStatus
{
public:
    // Changes the state and notifies the observers. Does nothing if `state` is the current state. Throws CBaseException
    // (InvalidStateTransition) if the transition is not allowed, unless `force` is true. If a communication error
    // causes the change, `reason` is the document that describes the error.
    virtual void SetState(DTMState state, bool force = false, const Text& reason = {}) = 0;

    // These functions split SetState() into two steps, for callers that must change the state under a lock. Call
    // ChangeState() while you hold the lock, and NotifyStateChange() after you release it. Unlike SetState(),
    // ChangeState() throws if the DTM is already in `state`.
    virtual void ChangeState(DTMState state) = 0;
    virtual void NotifyStateChange(DTMState oldState, DTMState state, const Text& reason) = 0;

    virtual void SetDataSetState(FdtDataSetState state) = 0;
    virtual void SetIsCommunicating(bool isCommunicating) = 0;
    virtual DTMState GetState() const = 0;
    virtual FdtDataSetState GetDataSetState() const = 0;

    // These functions throw CBaseException (RejectedByStateMachine) if the DTM's current state does not allow a call.
    // VerifyOutgoingCondition() checks calls to the frame, and VerifyCondition() checks calls that the DTM receives.
    virtual void VerifyOutgoingCondition(DTMOutgoingCondition condition) const = 0;
    virtual void VerifyCondition(DTMCondition condition) const = 0;

    virtual bool IsBusy() const = 0; // While true, the frame cannot release or delete the DTM.
    virtual void SetBusy(bool isBusy) = 0;

    virtual Text GetTag() const = 0;       // Shown to users and written to the log. Never throws.
    virtual Text GetSystemTag() const = 0; // The name by which the frame identifies the DTM.
    virtual Text GetVersionInfo() const = 0;

    // Whether the frame allows the DTM to open windows of its own. Despite its name, CanOpenPrivateDialog() sets this
    // flag.
    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual void CanOpenPrivateDialog(bool isEnabled) = 0;

    virtual FdtVersion GetFdtVersion() const = 0; // The frame's FDT version.
    virtual Text GetSystemGuiLabel() const = 0;
    virtual void SetSystemGuiLabel(std::u16string_view label) = 0;

    // Whether parameters were changed in the device but not yet uploaded to the data set.
    virtual void SetIsModifiedInDevice(bool isModified) = 0;
    virtual bool IsModifiedInDevice() const = 0;

    virtual Text GetLanguage() const = 0; // A Windows locale id, such as "1031".

protected:
    ~IDTMStatus() = default;
};
