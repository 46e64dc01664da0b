// Stand-ins for the parts of a DTM that a test needs but does not check.
#pragma once

#include "framework/IDTMStatus.h"
#include "framework/frame/IContainerServices.h"
#include "framework/frame/IDTMNotification.h"

// Gives fixed answers and ignores each setter, so a test can build objects that require a status
// without preparing one. None of the three classes here has data members: what a caller sets,
// locks or creates cannot be read back, and calls may come in any order. Requests with a success
// flag mostly report success, while lookups return null or empty values that the calling code must
// be able to handle.
class StatusStandIn : public IDTMStatus
{
public:
    virtual ~StatusStandIn() = default;
    void SetState(DTMState, bool, const Text&) override {}
    void ChangeState(DTMState) override {}
    void NotifyStateChange(DTMState, DTMState, const Text&) override {}
    void SetDataSetState(FdtDataSetState) override {}
    void SetIsCommunicating(bool) override {}
    // Stays Running even after SetState() or ChangeState(), so a test cannot observe a state
    // change through this class.
    DTMState GetState() const override { return DTMState::Running; }
    FdtDataSetState GetDataSetState() const override { return FdtDataSetState::Default; }
    // Returns normally for each condition, so the code under test continues whatever it asks for.
    // The same holds for VerifyCondition().
    void VerifyOutgoingCondition(DTMOutgoingCondition) const override {}
    void VerifyCondition(DTMCondition) const override {}
    // Remains false after SetBusy(true).
    bool IsBusy() const override { return false; }
    void SetBusy(bool) override {}
    // Differs from the system tag "T1", so a result shows which of the two was used. A
    // TestJobHandler built on this status uses "TAG1" as its log name.
    Text GetTag() const override { return u"TAG1"; }
    Text GetSystemTag() const override { return u"T1"; }
    Text GetVersionInfo() const override { return {}; }
    bool IsPrivateDialogEnabled() const override { return false; }
    void CanOpenPrivateDialog(bool) override {}
    FdtVersion GetFdtVersion() const override { return FdtVersion::V1_2_1; }
    Text GetSystemGuiLabel() const override { return {}; }
    void SetSystemGuiLabel(std::u16string_view) override {}
    void SetIsModifiedInDevice(bool) override {}
    bool IsModifiedInDevice() const override { return false; }
    Text GetLanguage() const override { return u"1033"; }
};

// Drops all signals. The two that return a value, SignalSaveRequest() and
// SignalAuditTrailTransaction(), answer true, so the sender sees them as accepted.
class NotificationStandIn : public IDTMNotification
{
public:
    virtual ~NotificationStandIn() = default;
    void SignalParameterChanged() override {}
    bool SignalSaveRequest() override { return true; }
    void SignalFunctionChanged() override {}
    void SignalFunctionFinished(std::u16string_view, bool) override {}
    void SingalApplicationClosed(std::u16string_view) override {}
    void SignalPreparedToRelease() override {}
    void SignalScanResponse(std::u16string_view, std::u16string_view) override {}
    void SignalError(std::u16string_view) override {}
    void SignalOnlineStateChanged(bool) override {}
    void SignalPreparedToReleaseCommunication() override {}
    void SignalProgress(std::u16string_view, std::int16_t, bool) override {}
    void SignalUploadFinished(std::u16string_view, bool) override {}
    void SignalDownloadFinished(std::u16string_view, bool) override {}
    void SignalPrint(std::int32_t, bool) override {}
    bool SignalAuditTrailTransaction(bool) override { return true; }
    void SignalAuditTrailEvent(std::u16string_view) override {}
    void SignalExplorerEvent1(std::u16string_view, std::u16string_view) override {}
    void SignalExplorerEvent4(std::u16string_view, std::u16string_view) override {}
    void SignalExplorerEvent3(std::u16string_view, std::u16string_view) override {}
};

// Answers as a frame that agrees to requests but has no other DTMs, no dialogs and no container
// object.
class ContainerStandIn : public IContainerServices
{
public:
    virtual ~ContainerStandIn() = default;
    bool OpenActiveXRequest(std::u16string_view) override { return true; }
    bool CloseActiveXRequest(std::u16string_view, bool) override { return true; }
    // Locks are not counted: two calls in a row both succeed, and so does an unlock without a
    // lock.
    bool LockDataSet() override { return true; }
    bool UnlockDataSet() override { return true; }
    // Null for each tag, although ReleaseDTMForSystemTag() reports success for the same tag.
    ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view) override { return {}; }
    bool ReleaseDTMForSystemTag(std::u16string_view) override { return true; }
    bool IsProtocolRequired(std::u16string_view, std::u16string_view) override { return false; }
    // Adds nothing and does not clear the vector, so entries that the caller already had in it
    // remain. GetChildren() does the same.
    void GetLinkedDTMs(std::u16string_view, std::u16string_view, std::vector<Text>&) override {}
    Text UserDialog(std::u16string_view) override { return {}; }
    ComPtr<IFdtContainer> GetContainer() const override { return {}; }
    void GetChildren(std::u16string_view, std::vector<Text>&) override {}
    void DeleteChild(std::u16string_view, std::u16string_view) override {}
    // The empty result is the only effect: no child is recorded, and a later GetChildren() still
    // adds nothing.
    Text CreateChild(std::u16string_view, std::u16string_view) override { return {}; }
};
