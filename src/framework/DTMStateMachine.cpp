#include "framework/DTMStateMachine.h"

#include "framework/base/BaseException.h"

DTMState CDTMStateMachine::ChangeState(DTMState state, bool force)
{
    const std::scoped_lock lock(m_mutex);
    if (!force && !IsTransitionAllowed(state)) {
        throw CBaseException(u"CDTMBase::SetState", BaseErrorCode::InvalidStateTransition,
                             StateToText(m_state) + u" -> " + StateToText(state));
    }
    return m_state.exchange(state);
}

void CDTMStateMachine::SetState(DTMState state, bool force, const Text& reason)
{
    const DTMState oldState = ChangeState(state, force);
    if (oldState != state) m_tracker.NotifyObservers(oldState, state, reason);
}
