// The status of a DTM, shared by all components of the DTM. Thread-safe.
#pragma once

#include "framework/DTMState.h"
#include "framework/base/FdtEnumerations.h"
#include "platform/Text.h"

class IDTMStatus
{
public:
    // Throws CBaseException if the transition is not allowed, unless `force` is true. `reason` must be empty or an XML
    // document with a <CommunicationError>.
    virtual void SetState(DTMState state, bool force = false, const Text& reason = {}) = 0;

    // SetState() changes the state and notifies the observers, which may block. If you hold a lock, call ChangeState()
    // instead, release the lock, and then call NotifyStateChange(). Unlike SetState(), ChangeState() throws if the DTM
    // is already in `state`.
    virtual void ChangeState(DTMState state) = 0;
    virtual void NotifyStateChange(DTMState oldState, DTMState state, const Text& reason) = 0;

    virtual void SetDataSetState(FdtDataSetState state) = 0;
    virtual void SetIsCommunicating(bool isCommunicating) = 0;
    virtual DTMState GetState() const = 0;
    virtual FdtDataSetState GetDataSetState() const = 0;

    // VerifyOutgoingCondition() and VerifyCondition() throw CBaseException (RejectedByStateMachine) if the COM call is
    // not allowed in the DTM's current state.
    virtual void VerifyOutgoingCondition(DTMOutgoingCondition outgoingCall) const = 0;
    virtual void VerifyCondition(DTMCondition incomingCall) const = 0;

    virtual bool IsBusy() const = 0; // A busy DTM refuses to be released or deleted.
    virtual void SetBusy(bool isBusy) = 0;

    virtual Text GetTag() const = 0;       // Shown to users and written to the log. Never throws.
    virtual Text GetSystemTag() const = 0; // The name by which the frame application identifies the DTM.
    virtual Text GetVersionInfo() const = 0;

    // Returns true if the frame application allows the DTM to open its own windows.
    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual void CanOpenPrivateDialog(bool isEnabled) = 0; // Sets the value that IsPrivateDialogEnabled() returns.

    virtual FdtVersion GetFdtVersion() const = 0; // The frame application's FDT version.
    virtual Text GetSystemGuiLabel() const = 0;
    virtual void SetSystemGuiLabel(std::u16string_view label) = 0;

    // Whether parameters were changed in the device but have not been uploaded to the data set yet.
    virtual void SetIsModifiedInDevice(bool isModified) = 0;
    virtual bool IsModifiedInDevice() const = 0;

    virtual Text GetLanguage() const = 0; // A Windows locale id, such as "1031".

protected:
    ~IDTMStatus() = default;
};
