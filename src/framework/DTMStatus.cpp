#include "framework/DTMStatus.h"

#include "common/Conversions.h"
#include "fdt/DtmNotification.h"
#include "framework/IDTMBaseCallback.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/IUIManager.h"

void SendDTMInfoToUserInterfaces(IUIManager& userInterfaces, std::u16string_view attribute, std::u16string_view value)
{
    Text document = u"<DTMInfo ";
    document.append(attribute).append(u"='").append(value).append(u"' />");
    userInterfaces.NotifyAllControls(DtmNotification::DtmInfoChanged, document);
}

Text DTMStatus::ReadUnderLock(const Text& member) const
{
    const std::scoped_lock lock(m_mutex);
    return member;
}

void DTMStatus::StoreUnderLock(Text& member, std::u16string_view value)
{
    const std::scoped_lock lock(m_mutex);
    member = value;
}

// The strings below call this class CDTMBaseImpl. Keep that name, because people search the logs for it.
void DTMStatus::SetFdtVersion(FdtVersion version)
{
    if (version == GetFdtVersion()) return;
    constexpr auto here = u"CDTMBaseImpl::SetFdtVersion";
    if (version == FdtVersion::V1_2_1) {
        m_fdtVersionExtender = &m_extender_1_2_1;
    } else {
        if (version != FdtVersion::V1_2)
            GetLogger().Log(LogLevel::Warning, GetTag(), here, u"Unknown Fdt Version, fall back to 1.2");
        m_fdtVersionExtender = &m_extender_1_2;
    }
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), here, u"Running in " + FdtVersionToText(GetFdtVersion()));
}

bool DTMStatus::NotifyStatusChange(DTMStatusEvent event) const
{
    if (!IsStatusNotificationEnabled(event)) return false;
    m_callback.Callback_StatusChanged(event);
    return true;
}

void DTMStatus::SetState(DTMState state, bool force, const Text& reason)
try {
    if (state == GetState()) return;
    try {
        m_stateMachine.SetState(state, force, reason);
    } catch (const CBaseException&) {
        // Another thread may have set the same state first. That is not an error.
        if (state != GetState()) throw;
    }
    NotifyStatusChange(DTMStatusEvent::StateChanged);
} catch (...) {
    RethrowException(u"CDTMBaseImpl::SetState");
}

void DTMStatus::NotifyStateChange(DTMState oldState, DTMState state, const Text& reason)
{
    m_stateMachine.GetStateTracker().NotifyObservers(oldState, state, reason);
    NotifyStatusChange(DTMStatusEvent::StateChanged);
}

void DTMStatus::SetDataSetState(FdtDataSetState state)
try {
    // Store the state before notifying the user interfaces, because they may read it at once.
    if (m_dataSetState.exchange(state) == state) return;
    m_persistence.SetModified();
    SendDTMInfoToUserInterfaces(m_userInterfaces, u"dataSetState", DataSetStateToText(GetDataSetState()));
} catch (...) {
    RethrowException(u"CDTMBaseImpl::SetDataSetState");
}

void DTMStatus::SetIsCommunicating(bool isCommunicating)
try {
    if (m_isCommunicating.exchange(isCommunicating) == isCommunicating) return;
    SendDTMInfoToUserInterfaces(m_userInterfaces, u"isCommunicating", CConversions::bool_to_string(isCommunicating));
} catch (...) {
    RethrowException(u"CDTMBaseImpl::SetIsCommunicating");
}

void DTMStatus::CanOpenPrivateDialog(bool isEnabled)
try {
    if (m_isPrivateDialogEnabled.exchange(isEnabled) == isEnabled) return;
    SendDTMInfoToUserInterfaces(m_userInterfaces, u"isPrivateDialogEnabled", CConversions::bool_to_string(isEnabled));
    m_notification.SignalFunctionChanged();
} catch (...) {
    RethrowException(u"CDTMBaseImpl::CanOpenPrivateDialog");
}

void DTMStatus::SetIsModifiedInDevice(bool isModified)
try {
    if (m_isModifiedInDevice.exchange(isModified) == isModified) return;
    m_persistence.SetModified();
    SendDTMInfoToUserInterfaces(m_userInterfaces, u"modifiedInDevice", CConversions::bool_to_string(isModified));
} catch (...) {
    RethrowException(u"CDTMBaseImpl::SetIsModifiedInDevice");
}

void DTMStatus::VerifyCondition(DTMCondition incomingCall) const
{
    const DTMState state = GetState();
    if (IsAllowed(incomingCall, state)) return;
    throw CBaseException(u"CDTMBaseImpl::VerifyCondition", BaseErrorCode::RejectedByStateMachine,
                         ConditionToText(incomingCall) + u" [State:" + StateToText(state) + u"]");
}

void DTMStatus::VerifyOutgoingCondition(DTMOutgoingCondition outgoingCall) const
{
    if (GetFdtVersionExtender().VerifyOutgoingCondition(outgoingCall)) return;
    throw CBaseException(u"CDTMBaseImpl::VerifyCondition (outgoing)", BaseErrorCode::RejectedByStateMachine,
                         OutgoingConditionToText(outgoingCall) + u" [State:" + StateToText(GetState()) + u"]");
}

Text DTMStatus::GetTag() const
try {
    return m_callback.Callback_GetTag();
} catch (...) {
    // Return an empty tag instead of throwing, because the code that logs exceptions also calls GetTag().
    return {};
}

Text DTMStatus::GetVersionInfo() const { return m_callback.Callback_GetVersionInfo(); }

void DTMStatus::SetSystemGuiLabel(std::u16string_view label)
{
    StoreUnderLock(m_systemGuiLabel, label);
    NotifyStatusChange(DTMStatusEvent::SystemGuiLabelChanged);
}
