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

bool CCommunicationProvider::IsOnline() const { return IsActive() && Status().GetState() == DTMState::Online; }

void CCommunicationProvider::VerifyCondition(DTMCondition condition) const { Status().VerifyCondition(condition); }

void CCommunicationProvider::OnConnectionChanging(ProviderState state)
{
    IDTMStatus& status = Status();
    const DTMState wanted = GetDTMState(state);
    const DTMState oldState = status.GetState();
    if (oldState == wanted) return;
    if (wanted == DTMState::CommunicationSet && !IsCommunicationState(oldState)) return; // The frame has taken it back.
    status.ChangeState(wanted);
    const std::scoped_lock lock(m_tellingMutex);
    m_untold.push_back({oldState, wanted, state == ProviderState::Aborted});
}

// One thread at a time tells, in the order of the changes. Who comes meanwhile leaves his to it: it may be held up in a
// call of the frame, and nobody must wait for that.
void CCommunicationProvider::TellChanges() noexcept
{
    std::unique_lock lock(m_tellingMutex);
    if (m_isTelling) return;
    m_isTelling = true;
    while (!m_untold.empty()) {
        const Change change = m_untold.front();
        m_untold.pop_front();
        lock.unlock();
        try {
            Text reason;
            if (change.isAbort) reason = BuildCommunicationErrorXML(FdtCommunicationError::Abort, Status().GetTag());
            Status().TellStateChange(change.from, change.to, reason);
        } catch (...) {
            ReportException({});
        }
        lock.lock();
    }
    m_isTelling = false;
}

void CCommunicationProvider::OnConnectionAborted()
{
    if (IJobHandlerBase* observer = m_observer) observer->CloseAllConnections(true);
}
