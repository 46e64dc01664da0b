#include "framework/communication/CommunicationProvider.h"

#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/channels/IJobHandlerBase.h"
#include "framework/communication/CommunicationError.h"

namespace {

DTMState GetDTMState(ProviderState state)
{
    switch (state) {
    case ProviderState::Connecting:
        return DTMState::GoingOnline;
    case ProviderState::Connected:
        return DTMState::Online;
    case ProviderState::Disconnecting:
        return DTMState::GoingOffline;
    default:
        return DTMState::CommunicationSet;
    }
}

} // namespace

bool CCommunicationProvider::IsOnline() const { return IsActive() && GetDtmStatus().GetState() == DTMState::Online; }

void CCommunicationProvider::VerifyCondition(DTMCondition condition) const
{
    GetDtmStatus().VerifyCondition(condition);
}

void CCommunicationProvider::OnStateChanging(ProviderState state)
{
    IDTMStatus& status = GetDtmStatus();
    const DTMState wanted = GetDTMState(state);
    const DTMState oldState = status.GetState();
    if (oldState == wanted) return;
    // Do not return to CommunicationSet after ReleaseCommunication(), because the parent DTM can no longer be used.
    if (wanted == DTMState::CommunicationSet && !IsCommunicationState(oldState)) return;
    status.ChangeState(wanted);
    const std::scoped_lock lock(m_stateChangesMutex);
    m_unreportedStateChanges.push_back({oldState, wanted, state == ProviderState::Aborted});
}

void CCommunicationProvider::ReportStateChanges() noexcept
{
    std::unique_lock lock(m_stateChangesMutex);
    // If another call to this function is already notifying the observers, it will report the new changes too. Do not
    // wait for the other call, because an observer may be waiting for the frame application.
    if (m_isReportingStateChanges) return;
    m_isReportingStateChanges = true;
    while (!m_unreportedStateChanges.empty()) {
        const StateChange change = m_unreportedStateChanges.front();
        m_unreportedStateChanges.pop_front();
        lock.unlock();
        try {
            Text reason;
            if (change.isCausedByAbort)
                reason = BuildCommunicationErrorXML(FdtCommunicationError::Abort, GetDtmStatus().GetTag());
            GetDtmStatus().NotifyStateChange(change.from, change.to, reason);
        } catch (...) {
            LogException({});
        }
        lock.lock();
    }
    m_isReportingStateChanges = false;
}

void CCommunicationProvider::OnConnectionAborted()
{
    if (IJobHandlerBase* observer = m_connectionObserver) observer->CloseAllConnections(true);
}
